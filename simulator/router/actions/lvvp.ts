/*
 * Reads and replaces the LVVP settings, taking only `isEnabled` from the request.
 */
import type { Family } from "../call";

export const lvvp: Family = {
  "/lvvp/GetLVVPSettings": ({ settings }) => settings.lvvp,
  "/lvvp/SetLVVPSettings": ({ settings }, { isEnabled }) => {
    settings.lvvp = { isEnabled };
  },
};
