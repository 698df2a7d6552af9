/*
 * Each function changes a rule in place and returns the state it leads to, if there is one to
 * name; `RulePage.save` hands it to `saveRule`. `wanSchedule` is the week in effect, and
 * `actualWanSchedule` keeps the user's week while a pause or the switch overrides it. Whatever
 * overwrites the first must have put the week in the second before.
 */
import type { ScheduleRange } from "../../../corvex-lib/corvex-util/schedule";
import {
  DAY_BLOCKED,
  DAY_UNBLOCKED,
  isAlwaysAllowed,
  isSpecific,
} from "../../../corvex-lib/corvex-util/week";
import type { RuleEdit } from "../../../shared/parentalControls/save";

// Each edit names the state that the user asked for, since another phone may have got there first.

export const pauseInternet: RuleEdit = (rule) => {
  const week = rule.get("wanSchedule");
  // Without the condition a second pause would replace the week kept by the first with an
  // all-blocked one.
  if (isSpecific(week)) rule.set("actualWanSchedule", week);
  rule.setWanSchedule(DAY_BLOCKED);
  rule.setIsManuallyBlocked(true);
  rule.set("isEnabled", true);
  return "on";
};

export const resumeInternet: RuleEdit = (rule) => {
  if (rule.isManuallyBlocked()) {
    // Schedules that were switched off stay off after the pause: the week is opened, and the kept
    // one waits for `switchSchedules`.
    rule.setWanSchedule(rule.isDisabledManually() ? DAY_UNBLOCKED : rule.getActiveScheduleAttribute());
    rule.setIsManuallyBlocked(false);
  }
  return isSpecific(rule.get("wanSchedule")) ? "on" : "off";
};

/** While the internet is paused only the flag changes. */
export const switchSchedules =
  (isOn: boolean): RuleEdit =>
  (rule) => {
    const week = rule.getActiveScheduleAttribute();
    rule.setIsDisabledManually(!isOn);
    if (rule.isManuallyBlocked()) return "on";
    rule.set("actualWanSchedule", week);
    rule.setWanSchedule(isOn ? week : DAY_UNBLOCKED);
    return isOn ? "on" : "off";
  };

/** Adds ranges, in place of `oldRange` if there is one. */
export const addRanges =
  (ranges: readonly ScheduleRange[], oldRange?: ScheduleRange): RuleEdit =>
  (rule) => {
    // Must be read before the ranges go in. An edit, or a range added beside others, names no
    // state.
    const isFirst = !oldRange && isAlwaysAllowed(rule.get("wanSchedule"));
    const week = rule.getActiveScheduleAttribute();
    if (oldRange) rule.editBlockedRangeArr(week, oldRange, ranges);
    else rule.addBlockedRangeArr(week, ranges);
    rule.set("blockSpecificManually", true);
    return isFirst ? "add" : undefined;
  };

export const deleteRange =
  (range: ScheduleRange): RuleEdit =>
  (rule) => {
    rule.removeBlockedRange(rule.getActiveScheduleAttribute(), range);
    rule.set("blockSpecificManually", false);
    return "off";
  };

export const removeAllBlockedWebsites: RuleEdit = (rule) => {
  rule.setBlockedURLs([]);
  return "remove";
};
