import { deviceManager } from "../../../corvex-lib/device-manager";
import { uiInterface } from "../../../extensions/uiInterface";
import { networkInterface } from "../../../plugins/network-interface";

const addressAt = (ip: string): string | undefined =>
  deviceManager.devices
    .flatMap(({ connections }) => connections)
    .findLast(({ ipAddress }) => ipAddress === ip)
    ?.macAddress.toUpperCase();

/** The phone's MAC address, which only the router can tell. Call it while the phone is on the router's network. */
export async function getDeviceMacAddress(): Promise<string | undefined> {
  const { ip } = await networkInterface.getWiFiIPAddress().catch(() => ({ ip: "" }));
  if (!ip) return undefined;
  if (!addressAt(ip)) await uiInterface.during("", () => deviceManager.getDevices()).catch(() => {});
  return addressAt(ip);
}
