import { html, nothing } from "lit-html";
import { DateTime } from "luxon";
import type { MotionEngineConfig } from "../../extensions/motion/records";
import { formatLocale } from "../../runtime/text/formats";
import { t, text } from "../../runtime/text/translate";
import { lowerCaseAmPm, uses24Hours } from "../timeZone/routerTime";
import { ScheduleTimeStep, TotalMinutesOfDay, TotalMinutesOfWeek } from "./schedule";

export const weekDayShortStrings = [
  text("Sun"),
  text("Mon"),
  text("Tue"),
  text("Wed"),
  text("Thu"),
  text("Fri"),
  text("Sat"),
];
export const weekDayStrings = [
  text("Sunday"),
  text("Monday"),
  text("Tuesday"),
  text("Wednesday"),
  text("Thursday"),
  text("Friday"),
  text("Saturday"),
];

/** "18:30" or "6:30 pm", as the phone is set. Minutes past a day's end give the next day's time. */
export function getTimeTitleFromMinutes(minutes: number): string {
  const time = DateTime.fromMillis(minutes * 60_000, { zone: "utc", locale: formatLocale() });
  if (uses24Hours()) return time.toFormat("H:mm");
  return lowerCaseAmPm(time.toLocaleString({ ...DateTime.TIME_SIMPLE, hourCycle: "h12" }));
}

export const getMotionScheduleTileTime = (minutes: number) => html`
  <span class="scheduleTime">
    <span>${getTimeTitleFromMinutes(minutes)}</span>
    ${minutes >= TotalMinutesOfDay ? html`<span class="nextDay">${t("Next Day")}</span>` : nothing}
  </span>
`;

export function getMotionScheduleDaysHtml(date: readonly number[]) {
  const days = [...new Set(date)];
  if (days.length === 7) return html`<span class="scheduleDay everyday">${t("Everyday")}</span>`;
  return html`${days.map((day) => html`<span class="scheduleDay">${t(weekDayShortStrings[day] ?? "")}</span> `)}`;
}

/** The entries of a time picker. The end picker begins at `first` and runs on through the next day. */
export function getMotionScheduleTimeArr(
  kind: "start" | "end",
  first = 0,
): { display: string; value: number }[] {
  const entries = [];
  const limit = (kind === "start" ? 1 : 2) * TotalMinutesOfDay;
  for (let value = Math.min(first, TotalMinutesOfDay); value < limit; value += ScheduleTimeStep) {
    const time = getTimeTitleFromMinutes(value);
    entries.push({ display: value < TotalMinutesOfDay ? time : t("{time} (Next day)", { time }), value });
  }
  return entries;
}

/** Whether alerts are on, and until when. `now` is the router's minute of the week. */
export function getUntilTextMessage({ notification, until = -1 }: MotionEngineConfig, now: number): string {
  if (until < 0) return notification ? t("On all day, every day") : t("Off all day, every day");
  const minute = until % TotalMinutesOfWeek;
  const when = {
    day: t(weekDayStrings[Math.floor(minute / TotalMinutesOfDay)] ?? ""),
    time: getTimeTitleFromMinutes(minute),
  };
  if (notification) return t("On until: {time} {day}", when);
  return minute < now ? t("Off until: {time} next {day}", when) : t("Off until: {time} {day}", when);
}
