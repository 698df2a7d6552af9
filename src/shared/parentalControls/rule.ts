import { isAlwaysAllowed, isBlocking, scheduleTypes } from "../../corvex-lib/corvex-util/week";
import { deviceManager } from "../../corvex-lib/device-manager";
import type { DeviceModel } from "../../extensions/models/devicelist/deviceModel";
import { ParentalRuleModel, type RuleRecord } from "../../extensions/models/parentalControls/rule";
import { ruleCollection } from "../../extensions/models/parentalControls/rules";
import { parentalControlSettings } from "../../extensions/models/parentalControls/settings";
import { currentRouter } from "../../extensions/models/requests";
import { create } from "../../runtime/create";
import { editDBSchedule, findSchedule, loadRulesDB } from "../dbManager";
import { convertEncodedBlockedDaysToSchedule } from "./keptWeek";
import { getProperty, hasFlag } from "./properties";

/** The addresses by which a rule belongs to the device */
export const ruleKeyOf = (device: DeviceModel): string[] =>
  device.get("knownMACAddresses").slice(0, parentalControlSettings.get("maxRuleMACAddresses"));

export const copyOfRule = (rule: ParentalRuleModel): ParentalRuleModel =>
  create(ParentalRuleModel, rule.attributes);

/** Rules as they were before the save that is running. Between its requests the router holds half of a change. */
export const rulesBeforeSave = new Map<DeviceModel, ParentalRuleModel>();

/**
 * A device's rule, or a new one that blocks nothing: a copy, which nobody else sees. It joins the router's rule, the
 * device's record and the phone's store, and where they disagree they count in that order. After a save that
 * was cut off between the first two, the store stands in for the record.
 */
export function getRuleModel(device: DeviceModel, records = loadRulesDB()): ParentalRuleModel {
  const frozen = rulesBeforeSave.get(device);
  if (frozen) return copyOfRule(frozen);

  const macAddresses = ruleKeyOf(device);
  const rule = create(ParentalRuleModel, {
    ...ruleCollection.getRule(macAddresses)?.attributes,
    macAddresses,
  });
  const stored = findSchedule(records, macAddresses, currentRouter());
  const isSet = (flag: "blockAllManually" | "disabledManually") =>
    hasFlag(device, flag) || (stored?.isUnfinished === true && stored[flag] === true);
  // A flag counts only while the router's week bears it out.
  const blockAllManually = rule.scheduleType === scheduleTypes.blocked && isSet("blockAllManually");
  const disabledManually =
    isSet("disabledManually") && (blockAllManually || isAlwaysAllowed(rule.get("wanSchedule")));
  const recorded = convertEncodedBlockedDaysToSchedule(getProperty(device, "actualWanSchedule"));
  const isSetAside = blockAllManually || disabledManually;
  rule.set({
    blockAllManually,
    disabledManually,
    blockSpecificManually: stored?.blockSpecificManually ?? false,
    actualWanSchedule: (isSetAside && (recorded ?? stored?.actualWanSchedule)) || {},
  });
  return rule;
}

/** For a device whose record the router has deleted: the store stands in for it, should the device come again. */
export function keepSetAside(device: DeviceModel): void {
  const rule = getRuleModel(device);
  if (rule.isManuallyBlocked() || rule.isDisabledManually())
    editDBSchedule(currentRouter(), rule, { isUnfinished: true });
}

/** The rules of devices that are no longer listed stay on the router, and block nobody. */
export const isOwned = ({ macAddresses }: RuleRecord): boolean =>
  macAddresses.some((macAddress) => deviceManager.getDeviceByMACAddress(macAddress));

/** The router's list of rules is full: each of them belongs to a device. */
export const isFull = (): boolean => {
  const { rules, maxRules } = parentalControlSettings.attributes;
  return rules.filter(isOwned).length >= maxRules;
};

export const lacksRoom = (device: DeviceModel): boolean =>
  isFull() && !ruleCollection.getRule(ruleKeyOf(device));

/** The rules of devices that are no longer listed give way to a new one, but not before it needs the room. */
export function withinLimit(rules: readonly RuleRecord[]): RuleRecord[] {
  const excess = Math.max(rules.length - parentalControlSettings.get("maxRules"), 0);
  const leaving = rules.filter((rule) => !isOwned(rule)).slice(0, excess);
  return rules.filter((rule) => !leaving.includes(rule));
}

/** The schedules are switched off, and there is none to switch on again. */
export const isScheduleFixRequired = (rule: ParentalRuleModel): boolean =>
  rule.isDisabledManually() && !isBlocking(rule.get("actualWanSchedule"));
