import apps from "icon:apps";
import type { SVGTemplateResult } from "lit-html";
import type { QosApplicationRule, QosDeviceRule } from "../../../corvex-lib/corvex-vrex/actions/qos";
import { deviceCollection } from "../../../extensions/models/devicelist/deviceCollection";
import type { DeviceModel } from "../../../extensions/models/devicelist/deviceModel";
import { qosSettingsModel } from "../../../extensions/models/qos";
import { cutToBytes } from "../../../extensions/ui/forms/byteLimits";
import { drawingOf } from "../../../shared/deviceIcons";
import type { RuleLists } from "../screens";

/** How many devices and applications can be chosen, whatever the router would take */
export const limit = 3;

/** A device or an application that has priority, or could be given it */
export interface Entry {
  key: string;
  name: string;
  /** Of a device that shares its name with another */
  address?: string;
  drawing: SVGTemplateResult;
}

export function deviceEntry(device: DeviceModel): Entry {
  const { macAddress, deviceName, deviceIcon, ipAddress } = device.attributes;
  const sharesName = deviceCollection.models.some(
    (other) => other !== device && other.get("deviceName") === deviceName,
  );
  return {
    key: macAddress,
    name: deviceName,
    ...(sharesName && { address: ipAddress || macAddress }),
    drawing: drawingOf(deviceIcon),
  };
}

export const applicationEntry = (rule: QosApplicationRule): Entry => ({
  key: JSON.stringify([rule.description, rule.portRanges]),
  name: rule.description,
  drawing: apps,
});

const deviceAt = (macAddress: string) =>
  deviceCollection.models.find((device) => device.get("macAddress") === macAddress);

/** The router's rules, without those of devices that it no longer lists */
export function prioritizedEntries(): Entry[] {
  const { deviceRules, applicationRules } = qosSettingsModel.attributes;
  const devices = deviceRules.flatMap(({ macAddress, description }) => {
    const device = deviceAt(macAddress);
    return device ? [{ ...deviceEntry(device), name: device.get("deviceName") || description }] : [];
  });
  return [...devices, ...applicationRules.map(applicationEntry)];
}

export function rulesWithout(key: string): RuleLists {
  const { deviceRules, applicationRules } = qosSettingsModel.attributes;
  return {
    deviceRules: deviceRules.filter(({ macAddress }) => macAddress !== key),
    applicationRules: applicationRules.filter((rule) => applicationEntry(rule).key !== key),
  };
}

/** The rules for a selection. Those of devices are written anew, with their present names. */
export function rulesFor(keys: readonly string[]): RuleLists {
  const { applicationRules, maxDescriptionLength = Number.POSITIVE_INFINITY } = qosSettingsModel.attributes;
  const deviceRules = keys.flatMap((macAddress): QosDeviceRule[] => {
    const name = deviceAt(macAddress)?.get("deviceName");
    if (name === undefined) return [];
    return [
      {
        macAddress,
        description: cutToBytes(name, maxDescriptionLength),
        priority: "High",
        trafficType: "Video",
      },
    ];
  });
  return {
    deviceRules,
    applicationRules: applicationRules.filter((rule) => keys.includes(applicationEntry(rule).key)),
  };
}
