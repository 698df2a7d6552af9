import { isAlwaysAllowed, isSpecific, scheduleTypes } from "../../corvex-lib/corvex-util/week";
import { getDeviceInfoModel } from "../../extensions/models/coreModel";
import type { DeviceModel } from "../../extensions/models/devicelist/deviceModel";
import { ParentalRuleModel } from "../../extensions/models/parentalControls/rule";
import { ruleCollection } from "../../extensions/models/parentalControls/rules";
import { parentalControlSettings } from "../../extensions/models/parentalControls/settings";
import { create } from "../../runtime/create";
import { findSchedule, loadRulesDB } from "../dbManager";
import { convertEncodedBlockedDaysToSchedule } from "./keptWeek";
import { getProperty, hasFlag } from "./properties";

/** The addresses by which a rule belongs to the device */
export const ruleKeyOf = (device: DeviceModel): string[] =>
  device.get("knownMACAddresses").slice(0, parentalControlSettings.get("maxRuleMACAddresses"));

export const routerSerialNumber = (): string => getDeviceInfoModel.get("serialNumber") ?? "";

export const copyOfRule = (rule: ParentalRuleModel): ParentalRuleModel =>
  create(ParentalRuleModel, rule.attributes);

/** Rules as they were before the save that is running. Between its requests the router holds half of a change. */
export const rulesBeforeSave = new Map<DeviceModel, ParentalRuleModel>();

/**
 * A device's rule, or a new one that blocks nothing: a copy, which nobody else sees. It joins the router's rule, the
 * device's record and the phone's store, and where they disagree they count in that order.
 */
export function getRuleModel(device: DeviceModel, records = loadRulesDB()): ParentalRuleModel {
  const frozen = rulesBeforeSave.get(device);
  if (frozen) return copyOfRule(frozen);

  const macAddresses = ruleKeyOf(device);
  const rule = create(ParentalRuleModel, {
    ...ruleCollection.getRule(macAddresses)?.attributes,
    macAddresses,
  });
  const stored = findSchedule(records, macAddresses, routerSerialNumber());
  const isAllBlocked = rule.scheduleType === scheduleTypes.blocked;
  const blockAllManually = isAllBlocked && hasFlag(device, "blockAllManually");
  const disabledManually =
    hasFlag(device, "disabledManually") && (blockAllManually || isAlwaysAllowed(rule.get("wanSchedule")));
  const recorded = convertEncodedBlockedDaysToSchedule(getProperty(device, "actualWanSchedule"));
  // After a pause whose flag never reached the router, only the store has the week for the next pause to keep.
  const isSetAside = blockAllManually || disabledManually || (isAllBlocked && stored?.blockAllManually);
  rule.set({
    blockAllManually,
    disabledManually,
    blockSpecificManually: stored?.blockSpecificManually ?? false,
    actualWanSchedule: (isSetAside && (recorded ?? stored?.actualWanSchedule)) || {},
  });
  return rule;
}

/** The schedules are switched off, and there is none to switch on again. */
export const isScheduleFixRequired = (rule: ParentalRuleModel): boolean =>
  rule.isDisabledManually() && !isSpecific(rule.get("actualWanSchedule"));
