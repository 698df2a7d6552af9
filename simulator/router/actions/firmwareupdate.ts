import type { Family } from "../call";

export const firmwareupdate: Family = {
  "/firmwareupdate/GetFirmwareUpdateSettings": ({ settings }) => settings.firmwareUpdate,
  "/firmwareupdate/SetFirmwareUpdateSettings": ({ settings }, request) => {
    settings.firmwareUpdate = request;
  },
};
