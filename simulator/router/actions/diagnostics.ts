import type { Family } from "../call";

export const diagnostics: Family = {
  "/diagnostics/GetScheduledRebootSettings": ({ settings }) => settings.scheduledReboot,
  "/diagnostics/SetScheduledRebootSettings": ({ settings }, request) => {
    settings.scheduledReboot = request;
  },
};
