import scheduleIcon from "icon:schedule";
import { html, nothing } from "lit-html";
import type { SchedulerEvent } from "../../corvex-lib/corvex-util/schedule";
import { scheduler } from "../../extensions/models/wireless/scheduler";
import { icon } from "../../partials/icon";
import { settings } from "../../runtime/settings";
import { t, text } from "../../runtime/text/translate";
import { getTodayScheduleText } from "../sharedFunctions/schedule";

const isOn = () => scheduler.isSupported() && scheduler.get("isWirelessSchedulerEnabled");

/** When the Wi-Fi goes off or comes on next. Nothing without a schedule, or when the router does not tell its time. */
export const readSchedule = async (): Promise<SchedulerEvent | undefined> =>
  isOn() ? scheduler.getNextSchedulerEvent().catch(() => undefined) : undefined;

/** The same as it was read last */
export const knownSchedule = (): SchedulerEvent | undefined => (isOn() ? scheduler.nextEvent : undefined);

/** With the day and without */
const offUntil = {
  page: [text("Off until {day} {time}"), text("Off until {time}")],
  tile: [text("Off by schedule until {day} {time}"), text("Off by schedule until {time}")],
} as const;

/** When the Wi-Fi goes off today, or comes on again; empty when there is nothing to tell. */
export function scheduleText(event: SchedulerEvent | undefined, place: keyof typeof offUntil): string {
  const today = event ? getTodayScheduleText(event) : "";
  if (typeof today === "string") return today;
  const [withDay, withoutDay] = offUntil[place];
  return today.time && t(today.day ? withDay : withoutDay, today);
}

/** What a page says of the schedule, and where it is changed. */
export function scheduleNotice(event: SchedulerEvent | undefined) {
  const schedule = scheduleText(event, "page");
  if (!schedule) return nothing;
  return html`
    <div class="notice ${event?.isCurrentlyBlocked ? "warning" : ""}">
      ${icon(scheduleIcon)}
      <div class="text">
        <p class="title">${t("Your Wi-Fi schedule: {schedule}", { schedule })}</p>
        <p>${t("To change it, go to {address} on a tablet or a computer.", { address: new URL(settings.website).host })}</p>
      </div>
    </div>
  `;
}
