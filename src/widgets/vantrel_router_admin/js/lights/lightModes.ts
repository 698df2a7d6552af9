import type { LedNightMode } from "../../../../corvex-lib/corvex-vrex/actions/routerleds";
import { text } from "../../../../runtime/text/translate";

const night = text("On 8AM - 8PM (Night mode)");

/** The router stores the hours during which the lights are off. */
export const lightModes = {
  alwayson: { label: text("Always on"), summary: text("On"), values: { Enable: false } },
  night: { label: night, summary: night, values: { Enable: true, StartingTime: 20, EndingTime: 8 } },
  alwaysoff: {
    label: text("Always off"),
    summary: text("Off"),
    values: { Enable: true, StartingTime: 0, EndingTime: 24 },
  },
};

export function lightModeOf({ Enable, StartingTime, EndingTime }: LedNightMode): keyof typeof lightModes {
  if (!Enable) return "alwayson";
  return Number(StartingTime) === 20 && Number(EndingTime) === 8 ? "night" : "alwaysoff";
}
