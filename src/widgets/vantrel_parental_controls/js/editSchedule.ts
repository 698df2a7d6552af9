/*
 * Edits one weekly pause, as a set of days with a start and an end counted in half hours from
 * midnight. The range under edit lives in session.edit, not in the page: the getter fills it with
 * a suggestion on first use, and the day buttons and both wheels replace it through #change, which
 * redraws. Saving hands the range to saveRanges, unless a conflict has to be asked about first.
 * Deleting works on session.edit.oldRange, whose presence is also what makes this an edit and not
 * an addition.
 */
import history from "icon:history";
import { html, nothing } from "lit-html";
import type { ScheduleRange } from "../../../corvex-lib/corvex-util/schedule";
import { daySlots, isAlwaysAllowed, type WeekDay, weekDays } from "../../../corvex-lib/corvex-util/week";
import { isSameRange, type RangeTimes, rangeOf, timesOf } from "../../../corvex-lib/corvex-util/weekRanges";
import { pickFromWheel } from "../../../extensions/ui/sliding/wheelPicker";
import { row } from "../../../partials/row";
import { navigate } from "../../../runtime/navigate";
import { t, text } from "../../../runtime/text/translate";
import { addTemplate, loadTemplates } from "../../../shared/dbManager";
import { halfHourText, weekDayStrings } from "../../../shared/sharedFunctions/schedule";
import { parseTimeStr } from "../../../shared/timeZone/routerTime";
import { RangePage } from "./rangePage";
import { ClockWatch, routerNow } from "./routerClock";
import { deleteRange } from "./ruleEdits";
import { session } from "./session";

const path = "vantrel_parental_controls/editSchedule";
const wheel = { confirmsOutside: true, classes: { main: "vantrel_parental_controls" } };
/**
 * Sunday comes first. The position must match weekDays and weekDayStrings, as content() uses one
 * index for all three.
 */
const dayLetters = [text("Su"), text("M"), text("T"), text("W"), text("Th"), text("F"), text("Sa")];

/** Adds, changes or deletes one range of the week. */
export class EditSchedule extends RangePage {
  override viewName = "editSchedule";
  override isEditable = true;
  override events = {
    "tap .save": () => this.#save(),
    "tap .cancel": () => this.backButtonCallback(),
    "tap .day": (_: Event, { dataset }: HTMLElement) => this.#toggleDay(dataset["id"]),
    "tap .startTime": () => this.#pickStart(),
    "tap .endTime": () => this.#pickEnd(),
    "tap .previous": () => navigate("vantrel_parental_controls/previousSchedules"),
    "tap .editRouterTime": () => navigate("vantrel_router_admin/timeZoneSettings", { backButtonPath: path }),
    "tap .deleteSchedule": () => this.#delete(),
  };

  readonly #clock = new ClockWatch(() => this.update());
  /** As of the opening: the range that is being saved joins them, and must not push the screen down under the tap. */
  #hasPrevious = false;

  get #range(): ScheduleRange {
    // Stored at once, so the suggestion is made a single time and does not change under the user
    // with the redraw of every second.
    session.edit.range ??= this.#suggestion();
    return session.edit.range;
  }

  protected override get canSave(): boolean {
    // Comes before #range is touched, since reading it may make a suggestion, and that needs the
    // rule.
    if (!session.device) return false;
    const { oldRange } = session.edit;
    // A new range can be saved as suggested, while an existing one must differ from what it was.
    // Without a day nothing can be saved.
    return this.#range.days.length > 0 && !(oldRange && isSameRange(oldRange, this.#range));
  }

  override beforeRender(): void {
    this.#hasPrevious = loadTemplates().length > 0;
  }

  override afterOpen(): void {
    session.edit.selectedTemplates = [];
    // Keeps the router time on the screen current. It must be cleared on closing, or it would go
    // on updating a closed page.
    const ticking = setInterval(() => this.update(), 1000);
    this.whenClosed(() => {
      clearInterval(ticking);
      this.#clock.stop();
    });
  }

  protected override async read(): Promise<void> {
    // Not awaited, so a slow clock does not hold up the reading of the rule.
    void this.#clock.start();
    await super.read();
  }

  override backButtonCallback(): void {
    // Saving and deleting come through here too, so the target depends on whether the rule has
    // schedules at that moment.
    if (session.device && this.rule.hasSchedules()) this.showRanges();
    else super.backButtonCallback();
  }

  override content() {
    const { days } = this.#range;
    const { start, end } = timesOf(this.#range);
    const isEdit = session.edit.oldRange !== undefined;
    const dayButton = (day: WeekDay, number: number) => html`
      <button class="day" data-id=${day} aria-label="${t(dayLetters[number] ?? "")} (${t(weekDayStrings[number] ?? "")})" aria-pressed=${days.includes(day)}>
        ${t(dayLetters[number] ?? "")}
      </button>
    `;
    // An end of exactly midnight already counts as the next day.
    const endTime = html`${halfHourText(end)} ${end >= daySlots ? html`<span class="nextDay">${t("Next day")}</span>` : nothing}`;
    return html`
      <div class="deviceTop"><h2 class="caption">${isEdit ? t("EDIT SCHEDULED PAUSE") : t("SCHEDULE A PAUSE")}</h2></div>
      ${
        this.#hasPrevious
          ? html`<div class="card">${row({ drawing: history, title: t("Select from previous schedules"), class: "previous", arrow: true })}</div>`
          : nothing
      }
      <h2 class="sectionTitle">${t("On these days")}</h2>
      <div class="card days" role="group" aria-label=${t("On these days")}>${weekDays.map(dayButton)}</div>
      <div class="card times">
        ${row({ title: t("Pause at:"), value: halfHourText(start), class: "startTime" })}
        ${row({ title: t("Resume at:"), value: endTime, class: "endTime" })}
      </div>
      ${isEdit ? html`<button class="button danger deleteSchedule">${t("Delete this Schedule")}</button>` : nothing}
      <p class="subline routerTime">
        ${t("Router time:")} <bdi>${routerTimeText()}</bdi>
        <button class="button plain editRouterTime">${t("Edit")}</button>
      </p>
    `;
  }

  /** School nights for a device that nothing blocks yet, else most of today. */
  #suggestion(): ScheduleRange {
    // Sunday to Thursday, from 40 (20:00) to 60, which is 12 half hours past midnight, so 06:00
    // the next day.
    if (isAlwaysAllowed(this.rule.get("wanSchedule")))
      return rangeOf(weekDays.slice(0, 5), { start: 40, end: 60 });
    // routerNow() carries the router's local time in its UTC fields, so the UTC getter is the
    // right one. Until that time is known, the phone's own day serves.
    const today = routerNow()?.getUTCDay() ?? new Date().getDay();
    // From 01:00 to 23:00. The slice gives a list with one day.
    return rangeOf(weekDays.slice(today, today + 1), { start: 2, end: 46 });
  }

  #change(times: Partial<RangeTimes>, days = this.#range.days): void {
    // Times that are not passed keep their value: { end } alone leaves the start as it was.
    session.edit.range = rangeOf(days, { ...timesOf(this.#range), ...times });
    this.update();
  }

  #toggleDay(tapped: string | undefined): void {
    const { days } = this.#range;
    // Keeps a day if it was chosen or was tapped, but not both. With Monday and Tuesday chosen, a
    // tap on Tuesday leaves Monday, and a tap on Friday adds it. Filtering weekDays keeps the
    // order of the week, whatever the order of taps.
    this.#change(
      {},
      weekDays.filter((day) => days.includes(day) !== (day === tapped)),
    );
  }

  async #pickStart(): Promise<void> {
    const { start: value, end } = timesOf(this.#range);
    // A start equal to the end would leave a pause of no length.
    const entries = halfHours(0, daySlots).map((entry) => ({ ...entry, isDisabled: entry.value === end }));
    const start = await pickFromWheel({ ...wheel, title: t("Start Time"), entries, value });
    if (start === undefined) return;
    // The wheel for the end offers each time once, so that nobody takes the next day's by mistake.
    const isTooLate = end > start + daySlots;
    // With an end of 60, a new start of 4 is more than a day before it, so the end becomes 12 on
    // the same day. With an end of 30, a new start of 35 moves it to 36, the shortest pause.
    this.#change({ start, end: isTooLate ? end - daySlots : Math.max(end, start + 1) });
  }

  async #pickEnd(): Promise<void> {
    const { start, end: value } = timesOf(this.#range);
    // Runs from half an hour to a full day after the start: a start of 40 offers 41 to 88. A
    // current end beyond that lengthens the wheel, so that its value is among the entries.
    const entries = halfHours(start + 1, Math.max(start + daySlots, value) + 1);
    const end = await pickFromWheel({ ...wheel, title: t("End Time"), entries, value });
    if (end !== undefined) this.#change({ end });
  }

  async #save(): Promise<void> {
    if (this.isSaving || !this.canSave) return;
    const ranges = [this.#range];
    // Added before the conflict question and the request, so the template is there however these
    // turn out.
    addTemplate(this.#range);
    if (this.asksAboutConflict(ranges, path)) return;
    // The user may have left during the request, and then must not be taken back a screen.
    if ((await this.saveRanges(ranges)) && this.isOpen) this.backButtonCallback();
  }

  async #delete(): Promise<void> {
    const { oldRange } = session.edit;
    // Without an old range no request is made and the page stays open.
    const isDeleted = oldRange && (await this.save(deleteRange(oldRange), t("Deleting schedule...")));
    if (isDeleted && this.isOpen) this.backButtonCallback();
  }
}

/** A wheel's entries, up to but without `to` */
const halfHours = (from: number, to: number) =>
  Array.from({ length: to - from }, (_, index) => {
    const value = from + index;
    return {
      value,
      label: value < daySlots ? halfHourText(value) : `${halfHourText(value)} ${t("Next day")}`,
    };
  });

function routerTimeText(): string {
  // Empty until the router's time is known.
  const now = routerNow();
  // On a fixed day, since today the phone's own clocks may skip this hour.
  return now ? parseTimeStr(new Date(2001, 0, 15, now.getUTCHours(), now.getUTCMinutes())) : "";
}
