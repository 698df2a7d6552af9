/*
 * Answers with the stored settings of the Wi-Fi scheduler.
 */
import type { Family } from "../call";

export const wirelessscheduler: Family = {
  "/wirelessscheduler/GetWirelessSchedulerSettings": ({ settings }) => settings.scheduler,
};
