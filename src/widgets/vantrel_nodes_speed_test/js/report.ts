import { backhaulDevicesModel } from "../../../extensions/models/routerAdminModel";
import { mintReport } from "../../../extensions/reports/mintReport";
import { host } from "../../../runtime/device";
import { KbToMb } from "../../../shared/sharedFunctions/values";

interface Result {
  latency?: number | undefined;
  downloadBandwidth: number;
  uploadBandwidth: number;
}

/** For the report. If the read fails, the report holds what was known before. */
export function readBackhaul(): void {
  backhaulDevicesModel.fetch({ isQuiet: true }).catch(() => {});
}

/** Tells the native host and the usage reports of a completed check. */
export function reportResult(
  { latency, downloadBandwidth, uploadBandwidth }: Result,
  duration: number,
): void {
  const speeds = { uploadMbps: KbToMb(uploadBandwidth), downloadMbps: KbToMb(downloadBandwidth) };
  host()?.receiveWebViewData({ type: "speed", ...speeds });
  mintReport.logEvent("FR: Speed Test Complete", {
    speedTestResults: { ...speeds, pingMs: latency, durationSecs: duration / 1000 },
    backhaulDevices: backhaulDevicesModel
      .get("backhaulDevices")
      .map(({ deviceUUID, connectionType, speedMbps, wirelessConnectionInfo }) => ({
        deviceUUID,
        connectionType,
        ...(speedMbps !== undefined && { speedMbps }),
        ...(wirelessConnectionInfo && { RSSI: wirelessConnectionInfo.stationRSSI }),
      })),
  });
}
