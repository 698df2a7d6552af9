/*
 * Reads and writes the LED night mode. Routers without RouterLEDs4 show just Enable, and the
 * second setter merges whatever fields it is given.
 */
import type { Family } from "../call";

export const routerleds: Family = {
  "/routerleds/GetLedNightModeSetting": ({ settings, services }) =>
    services.offers("/routerleds/RouterLEDs4") ? settings.leds : { Enable: settings.leds.Enable },
  "/routerleds/SetLedNightModeSetting": ({ settings }, { Enable }) => {
    settings.leds.Enable = Enable;
  },
  "/routerleds/SetLedNightModeSetting2": ({ settings }, request) => {
    settings.leds = { ...settings.leds, ...request };
  },
};
