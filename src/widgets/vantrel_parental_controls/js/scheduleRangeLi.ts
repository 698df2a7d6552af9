/*
 * Turns a range into a line of times and a line of days, working with half-hour slots counted from
 * midnight of the day on which the pause starts.
 */
import { html, nothing } from "lit-html";
import type { ScheduleRange } from "../../../corvex-lib/corvex-util/schedule";
import { daySlots, type WeekDay, weekDays } from "../../../corvex-lib/corvex-util/week";
import { timesOf } from "../../../corvex-lib/corvex-util/weekRanges";
import { listText } from "../../../runtime/text/formats";
import { t } from "../../../runtime/text/translate";
import { halfHourText, weekDayStrings } from "../../../shared/sharedFunctions/schedule";

const getTileDaysStr = (days: readonly WeekDay[]): string =>
  days.length === weekDays.length
    ? t("Everyday")
    : listText(days.map((day) => t(weekDayStrings[weekDays.indexOf(day)] ?? "")));

/** The text of a range's row: its times above its days. */
export function scheduleRangeLi(range: ScheduleRange, { showsTimes = false } = {}) {
  const { start, end } = timesOf(range);
  // An end on the following day counts on past 48: 8:00 pm to 6:00 am is 40 to 60. Midnight
  // itself, 48, is marked too.
  const nextDay = end >= daySlots ? html` <span class="nextDay">${t("Next Day")}</span>` : nothing;
  // Only 0 to 48 reads as All Day, and not if the caller insists on times.
  const times =
    start === 0 && end === daySlots && !showsTimes
      ? t("All Day")
      : html`<bdi>${halfHourText(start)}</bdi> – <bdi>${halfHourText(end)}</bdi>${nextDay}`;
  return html`
    <span class="text"><span class="title">${times}</span> <span class="subtitle">${getTileDaysStr(range.days)}</span></span>
  `;
}
