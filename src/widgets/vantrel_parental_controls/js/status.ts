import { getNextSchedulerEvent, type SchedulerEvent } from "../../../corvex-lib/corvex-util/schedule";
import { DAY_BLOCKED, defaultSchedule, scheduleTypes, weekDays } from "../../../corvex-lib/corvex-util/week";
import type { WanSchedule } from "../../../corvex-lib/corvex-vrex/actions/parentalcontrol";
import type { ParentalRuleModel } from "../../../extensions/models/parentalControls/rule";
import { t } from "../../../runtime/text/translate";
import { getBlockString } from "../../../shared/sharedFunctions/schedule";
import { routerNow } from "./routerClock";

/** The rule screen has room for a sentence; the list and the tile word the same state a little differently. */
export type StatusPlace = "long" | "list" | "tile";

/** Nothing until the router's clock is known. */
function eventOf(week: WanSchedule): SchedulerEvent | undefined {
  const now = routerNow();
  return now && getNextSchedulerEvent(week, now.toISOString());
}

export const schedulerEventOf = (rule: ParentalRuleModel) => eventOf(rule.get("wanSchedule"));

/** By the rule alone: parental controls may be off as a whole. */
export const isBlockedNow = (rule: ParentalRuleModel): boolean =>
  rule.get("isEnabled") &&
  (rule.scheduleType === scheduleTypes.blocked || schedulerEventOf(rule)?.isCurrentlyBlocked === true);

/** The user has paused the internet, and the router applies the rule. */
export const isPaused = (rule: ParentalRuleModel): boolean =>
  rule.get("isEnabled") && rule.isManuallyBlocked();

/** What the rule does to the device's internet now or next. Empty when there is nothing to say. */
export function statusText(rule: ParentalRuleModel, place: StatusPlace): string {
  // Only another client can switch a single rule off.
  if (!rule.get("isEnabled")) return t("Controls are off for this device");
  if (rule.scheduleType === scheduleTypes.blocked)
    return rule.isManuallyBlocked() ? pausedText(place) : allDayText(place);
  if (rule.isDisabledManually()) return place === "long" ? "" : t("Schedule is Off");
  return scheduleText(rule.get("wanSchedule"), place);
}

/** Labels a device with what its switched-off schedule would do. Without one the label stays as it is. */
export function setDisabledScheduleTypeData(
  label: Element,
  rule: ParentalRuleModel,
  place: Exclude<StatusPlace, "long">,
): void {
  const week = rule.get("actualWanSchedule");
  if (Object.keys(week).length > 0) label.textContent = scheduleText({ ...defaultSchedule, ...week }, place);
}

const pausedText = (place: StatusPlace) => (place === "long" ? t("Internet paused") : t("Paused"));
const allDayText = (place: StatusPlace) =>
  place === "long" ? t("Internet paused all day") : t("Paused All Day");

function scheduleText(week: WanSchedule, place: StatusPlace): string {
  const isLong = place === "long";
  const event = eventOf(week);
  if (!event?.startBlock) return "";
  if (!event.isCurrentlyBlocked) return nextPauseText(getBlockString(event.startBlock), place);
  if (week[weekDays[event.currentDay] ?? "sunday"] === DAY_BLOCKED) return allDayText(place);
  if (!event.endBlock) return pausedText(place);
  const end = getBlockString(event.endBlock);
  if (end.day)
    return isLong ? t("Internet paused until {day} {time}", end) : t("Paused until {day} {time}", end);
  return isLong ? t("Internet paused until {time}", end) : t("Paused until {time}", end);
}

function nextPauseText({ day, time }: { day: string; time: string }, place: StatusPlace): string {
  if (place === "tile")
    return day ? t("Pauses on {day} {time}", { day, time }) : t("Pauses at {time}", { time });
  const start = { startDay: day, startTime: time };
  if (place === "list")
    return day ? t("Pauses on {startDay} {startTime}", start) : t("Pauses at {startTime}", start);
  return day
    ? t("Internet pauses on {startDay} {startTime}", start)
    : t("Internet pauses at {startTime}", start);
}
