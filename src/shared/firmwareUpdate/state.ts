import { setup } from "../../corvex-lib/corvex-util/logging";

export const log = setup("[ app-firmware-update ] ");

/** One check or one update runs at a time in the whole app, whichever screen started it. */
export const state = { fwCheckInProgress: false, updating: false };

/** Logs a warning when it is. */
export function isBusy(): boolean {
  const { fwCheckInProgress, updating } = state;
  if (!fwCheckInProgress && !updating) return false;
  const message = "Firmware update check or installing is in progress (fwCheckInProgress, updating):";
  log("warn", message, fwCheckInProgress, updating);
  return true;
}
