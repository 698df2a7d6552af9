import apps from "icon:apps";
import type { SVGTemplateResult } from "lit-html";
import type { QosApplicationRule, QosDeviceRule } from "../../../corvex-lib/corvex-vrex/actions/qos";
import { deviceCollection } from "../../../extensions/models/devicelist/deviceCollection";
import type { DeviceModel } from "../../../extensions/models/devicelist/deviceModel";
import { qosSettingsModel } from "../../../extensions/models/qos";
import { cutToBytes } from "../../../extensions/ui/forms/byteLimits";
import { drawingOf } from "../../../shared/deviceIcons";
import { addressOfNamesake } from "../../../shared/listDevice";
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
  const { deviceID, deviceName, deviceIcon } = device.attributes;
  const address = addressOfNamesake(device);
  return { key: deviceID, name: deviceName, ...(address && { address }), drawing: drawingOf(deviceIcon) };
}

export const applicationEntry = (rule: QosApplicationRule): Entry => ({
  key: JSON.stringify([rule.description, rule.portRanges]),
  name: rule.description,
  drawing: apps,
});

/** The router's rules, without those of devices that it no longer lists */
export function prioritizedEntries(): Entry[] {
  const { deviceRules, applicationRules } = qosSettingsModel.attributes;
  const devices = new Set(
    deviceRules.flatMap(({ macAddress }) => deviceCollection.getByAddress(macAddress) ?? []),
  );
  return [...Array.from(devices, deviceEntry), ...applicationRules.map(applicationEntry)];
}

export function rulesWithout(key: string): RuleLists {
  const { deviceRules, applicationRules } = qosSettingsModel.attributes;
  return {
    deviceRules: deviceRules.filter(
      ({ macAddress }) => deviceCollection.getByAddress(macAddress)?.id !== key,
    ),
    applicationRules: applicationRules.filter((rule) => applicationEntry(rule).key !== key),
  };
}

/** One rule for each device, by the address in use: the router judges by that. One that is away keeps its address. */
export function withPresentAddresses(rules: readonly QosDeviceRule[]): QosDeviceRule[] {
  const present = rules.map((rule) => {
    const macAddress = deviceCollection.getByAddress(rule.macAddress)?.get("currentMacAddress");
    return macAddress ? { ...rule, macAddress } : rule;
  });
  return [...new Map(present.map((rule) => [rule.macAddress, rule])).values()];
}

/** The rules for a selection. Those of devices are written anew, with their present names. */
export function rulesFor(keys: readonly string[]): RuleLists {
  const rules = qosSettingsModel.attributes;
  const { maxDescriptionLength = Number.POSITIVE_INFINITY } = rules;
  const deviceRules = keys.flatMap((key): QosDeviceRule[] => {
    const device = deviceCollection.get(key);
    if (!device) return [];
    const { deviceName, knownMACAddresses } = device.attributes;
    const known = rules.deviceRules.find(({ macAddress }) => knownMACAddresses.includes(macAddress));
    return [
      {
        macAddress: (known ?? device.attributes).macAddress,
        description: cutToBytes(deviceName, maxDescriptionLength),
        priority: "High",
        trafficType: "Video",
      },
    ];
  });
  return {
    deviceRules,
    applicationRules: rules.applicationRules.filter((rule) => keys.includes(applicationEntry(rule).key)),
  };
}
