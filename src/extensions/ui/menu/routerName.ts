import { vrex } from "../../../corvex-lib/corvex-vrex";
import type { DeviceAttributes } from "../../models/devicelist/deviceModel";

/**
 * The devices as they were shown last. Kept answers are there before any model has loaded, from this run or from the
 * last one.
 */
export function keptDevices(): readonly DeviceAttributes[] | undefined {
  return vrex.cache.data["/devicelist/allDevices"]?.output as readonly DeviceAttributes[] | undefined;
}

/** A mesh is known by its Wi-Fi, a single router by its own name. */
export function routerName(): string | undefined {
  const info = vrex.cache.data["/wirelessap/GetRadioInfo"]?.output as
    | { radios: readonly { settings: { ssid: string } }[] }
    | undefined;
  const ssid = vrex.isFeatureSupported("Node") && info?.radios[0]?.settings.ssid;
  return ssid || keptDevices()?.find(({ isAuthority }) => isAuthority)?.deviceName || undefined;
}
