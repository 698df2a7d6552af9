import { networkInterface } from "../../../plugins/network-interface";
import { services } from "../../services";
import type { DeviceModel } from "./deviceModel";

/** The router knows little of the phone on which the app runs; the app tells it more. A node is never taken for it. */
export async function markOwnPhone(devices: readonly DeviceModel[]): Promise<void> {
  if (!services().connectivity?.isBehindRouter) return;
  const { ip } = await networkInterface.getWiFiIPAddress();
  if (!ip) return;
  const own = devices.find((device) => device.get("preferredConnection")?.ipAddress === ip);
  if (own?.get("nodeType") === "") await own.setExtraInfo().catch(() => {});
}
