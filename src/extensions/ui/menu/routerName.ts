import { vrex } from "../../../corvex-lib/corvex-vrex";
import type { DeviceAttributes } from "../../models/devicelist/deviceModel";
import { findGroup, type SharedModels } from "../../models/registry";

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
  const ssid = vrex.isFeatureSupported("Node") && (info?.radios[0]?.settings.ssid ?? savedName());
  return ssid || keptDevices()?.find(({ isAuthority }) => isAuthority)?.deviceName || undefined;
}

/** A save of the radios drops their kept answer. Until the next read their model knows the name. */
const savedName = (): string | undefined =>
  (findGroup("wireless") as SharedModels["wireless"] | undefined)?.radioCollection
    .at(0)
    ?.get("settings.ssid");
