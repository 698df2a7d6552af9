import cloudOff from "icon:cloud_off";
import errorIcon from "icon:error";
import { html, nothing } from "lit-html";
import { deviceManager } from "../../../corvex-lib/device-manager";
import { deviceCollection } from "../../../extensions/models/devicelist/deviceCollection";
import { mintReport } from "../../../extensions/reports/mintReport";
import { inTime } from "../../../runtime/inTime";
import { t } from "../../../runtime/text/translate";
import { type DisplayErrorCode, DisplayErrorCodes } from "../../../shared/sharedMotion/codes";
import { Failure } from "../../../vrex-js/failure";
import { errorCodeLink, notice } from "./live/notice";
import { reportErrorToSplunk } from "./live/reports";

// The steps by which the main screen gets to its engine, and what it shows when they fail.

const deviceListLimit = 30_000;

const codes: Readonly<Record<number, DisplayErrorCode>> = {
  403: DisplayErrorCodes.ErrorVantreCloudAuthenticationFailed,
  404: DisplayErrorCodes.ErrorDeviceIsNotRegistered,
};

export const hasDeviceList = (): boolean => deviceManager.devices.length > 0;

/** Without the devices every network would look like a lone router. Rejects without a `status`. */
export async function awaitDeviceList(): Promise<void> {
  if (!hasDeviceList()) await inTime(deviceCollection.init(), deviceListLimit).catch(() => {});
  if (!hasDeviceList()) throw new Failure("lost", { error: "The device list was not read" });
}

export function reportLookUpFailure({ status }: Failure): void {
  const code = codes[status ?? 0];
  if (code) reportErrorToSplunk(code);
  mintReport.logEvent("MOTION: Failed to fetch engine", { errorCode: status });
}

export function lookUpFailureNotice({ status = 0, kind }: Failure) {
  if (status >= 500)
    return notice(cloudOff, t("Sorry, we can't reach the server right now. Check back in a bit."));
  const code = codes[status];
  const hint =
    kind === "missing"
      ? html`<p>${t("Log in with your Vantrel account to use Vantrel Vigil.")}</p>`
      : nothing;
  return notice(errorIcon, t("Oops, something went wrong."), code ? errorCodeLink(code) : hint);
}
