import type { Family } from "../call";

export const homekit: Family = {
  "/homekit/GetHomeKitSettings": ({ settings }) => settings.homekit,
  "/homekit/SetHomeKitSettings": ({ settings }, { isEnabled }) => {
    settings.homekit.isEnabled = isEnabled;
  },
};
