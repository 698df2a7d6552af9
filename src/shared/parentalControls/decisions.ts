import { scheduleTypes } from "../../corvex-lib/corvex-util/week";
import type { ParentalRuleModel, RuleRecord } from "../../extensions/models/parentalControls/rule";
import { isSameDevice } from "../../extensions/models/parentalControls/rules";

/** What the user did: switched a pause or schedule on or off, added a range or site, removed sites or the device. */
export type RuleAction = "on" | "off" | "add" | "remove";

/** The router's rules with one of them changed. A rule that holds nothing any more leaves the list. */
export function determineSetNewRule(
  rules: readonly RuleRecord[],
  rule: ParentalRuleModel,
  action?: RuleAction,
): readonly RuleRecord[] {
  const record = rule.toJSON();
  const found = rules.find(({ macAddresses }) => isSameDevice(macAddresses, record.macAddresses));
  if (!found) return action === "remove" ? rules : [...rules, record];
  const { blockSpecificManually, urlBlockedCategoryIDs } = rule.attributes;
  const isEmpty =
    rule.scheduleType === scheduleTypes.free && !blockSpecificManually && urlBlockedCategoryIDs.length === 0;
  return rules.flatMap((other) => (other !== found ? [other] : isEmpty ? [] : [record]));
}

/** Whether parental controls are on after a change: the first rule switches them on, the last device's removal off. */
export function determineChangePCstatus(
  isEnabled: boolean,
  change: { rules: readonly RuleRecord[]; action: RuleAction | undefined; removesLastDevice: boolean },
): boolean {
  const { rules, action, removesLastDevice } = change;
  if (isEnabled) return !(removesLastDevice && rules.length === 0);
  return (action === "on" || action === "add") && rules.length === 1;
}
