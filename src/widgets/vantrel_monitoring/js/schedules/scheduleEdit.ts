import { html, nothing } from "lit-html";
import { getLocalTime } from "../../../../extensions/models/localeModel";
import type { MotionSchedule } from "../../../../extensions/motion/records";
import { pickFromWheel } from "../../../../extensions/ui/sliding/wheelPicker";
import { row } from "../../../../partials/row";
import { globalEvent } from "../../../../runtime/globalEvent";
import { navigate } from "../../../../runtime/navigate";
import { isEqual } from "../../../../runtime/paths";
import { getLastView } from "../../../../runtime/screens";
import { t } from "../../../../runtime/text/translate";
import {
  getScheduleDateTimeFormat,
  getScheduleTimeInstant,
  type ScheduleModel,
  ScheduleTimeStep,
  TotalMinutesOfDay,
} from "../../../../shared/sharedMotion/schedule";
import {
  getMotionScheduleTimeArr,
  getTimeTitleFromMinutes,
  weekDayStrings,
} from "../../../../shared/sharedMotion/scheduleTexts";
import { parseTimeStr, routerTimeToLocalShiftedDate } from "../../../../shared/timeZone/routerTime";
import { EnginePage } from "../motionPage";
import { dayLetters } from "./dayLetters";
import { currentDraft, endDraft, type ScheduleDraft } from "./draft";
import { indexOfSchedule, replacedAt, writeSchedules } from "./write";
import "../../css/settings.css";

const timeZoneScreen = "vantrel_router_admin/timeZoneSettings";
const minute = 60_000;

/** Creates, changes or deletes one alert schedule: the one of the current draft. */
export class ScheduleEdit extends EnginePage {
  override viewName = "scheduleEdit";
  override restart = true;
  override events = {
    "tap .save": () => this.#save(),
    "tap .delete": () => this.#delete(),
    "tap .startTime": () => this.#pickStart(),
    "tap .endTime": () => this.#pickEnd(),
    "tap .routerTime": () => navigate(timeZoneScreen, { backButtonPath: "vantrel_monitoring/scheduleEdit" }),
  };

  #draft!: ScheduleDraft;
  #isWriting = false;
  /** Milliseconds by which the router's wall clock is ahead of the phone's */
  #clockOffset: number | undefined;
  #tick: ReturnType<typeof setTimeout> | undefined;

  override beforeRender(): void {
    this.#draft = currentDraft();
    this.#clockOffset = undefined;
  }

  protected override afterEngine(): void {
    void this.#getRouterTime();
    const changes = getLastView()?.sandbox.unsavedChanges;
    if (!changes?.timezoneChanged) return;
    changes.timezoneChanged = false;
    void this.showSpinner(t("Please wait..."), () => this.startCheckOriginServiceRunning());
  }

  override listen(): void {
    this.listenTo(globalEvent, "onPause", () => clearTimeout(this.#tick));
    this.listenTo(globalEvent, "onResume", this.#getRouterTime);
  }

  /** After a long absence the screen is not built anew, which would lose the draft. */
  override onResume(): void {}

  override afterClose(): void {
    clearTimeout(this.#tick);
  }

  override backButtonCallback(): void {
    endDraft();
    this.sandbox.history.back(this.#draft.backButtonPath);
  }

  override title() {
    return this.#draft.stored ? t("Edit Schedule") : t("Create New Schedule");
  }

  override headerAction() {
    const { form, stored } = this.#draft;
    if (form.date.length === 0 || (stored && isEqual(form, getScheduleDateTimeFormat(stored))))
      return nothing;
    return html`<button class="save" ?disabled=${!this.#isRunning}>${t("Save")}</button>`;
  }

  override content() {
    const { form, stored } = this.#draft;
    const day = (letter: string, index: number) => html`
      <button aria-label="${t(letter)} (${t(weekDayStrings[index] ?? "")})" aria-pressed=${form.date.includes(index)} @click=${() => this.#toggleDay(index)}>
        ${t(letter)}
      </button>
    `;
    const nextDay = form.endNextDay ? html` <small>${t("Next day")}</small>` : nothing;
    const clock =
      this.#clockOffset === undefined ? "" : parseTimeStr(new Date(Date.now() + this.#clockOffset));
    return html`
      <h2 class="sectionTitle">${t("On these days")}</h2>
      <div class="card days">${dayLetters.map(day)}</div>
      <div class="card alertTimes">
        ${row({ title: t("Start motion alerts at:"), value: getTimeTitleFromMinutes(form.startTime), class: "startTime" })}
        ${row({ title: t("Stop motion alerts at:"), value: html`${getTimeTitleFromMinutes(form.endTime)}${nextDay}`, class: "endTime" })}
      </div>
      ${stored ? html`<button class="button danger delete" ?disabled=${!this.#isRunning}>${t("Delete this Schedule")}</button>` : nothing}
      <p class="routerClock">${t("Router time:")} <bdi>${clock}</bdi> <button class="link routerTime">${t("Edit")}</button></p>
    `;
  }

  get #isRunning(): boolean {
    return this.engine?.config.running === true;
  }

  #change(change: Partial<ScheduleModel>): void {
    const form = { ...this.#draft.form, ...change };
    this.#draft.form = { ...form, endNextDay: form.endTime >= TotalMinutesOfDay };
    this.update();
  }

  #toggleDay(toggled: number): void {
    const { date } = this.#draft.form;
    this.#change({ date: [...dayLetters.keys()].filter((day) => date.includes(day) !== (day === toggled)) });
  }

  async #pickStart(): Promise<void> {
    const { form } = this.#draft;
    const startTime = await pickFromWheel({
      title: t("Start Time"),
      confirmLabel: t("Next"),
      value: form.startTime,
      entries: getMotionScheduleTimeArr("start").map(({ display, value }) => ({
        label: display,
        value,
        isDisabled: value === form.endTime,
      })),
    });
    if (startTime === undefined || !this.isShown) return;
    this.#change({ startTime, endTime: Math.max(form.endTime, startTime + ScheduleTimeStep) });
    await this.#pickEnd();
  }

  async #pickEnd(): Promise<void> {
    const { form } = this.#draft;
    const times = getMotionScheduleTimeArr("end", form.startTime + ScheduleTimeStep);
    const endTime = await pickFromWheel({
      title: t("End Time"),
      value: form.endTime,
      entries: times.map(({ display, value }) => ({ label: display, value })),
    });
    if (endTime !== undefined && this.isShown) this.#change({ endTime });
  }

  #save(): Promise<void> {
    const draft = this.#draft;
    const schedule = { timeInstant: getScheduleTimeInstant(draft.form), active: true };
    return this.#write(t("Saving..."), (list) => {
      const changed = replacedAt(list, placeOf(draft, list), schedule);
      draft.sent.push({ schedule, countBefore: countOf(list, schedule) });
      return changed ?? (draft.stored ? undefined : [schedule, ...list]);
    });
  }

  #delete(): Promise<void> {
    const draft = this.#draft;
    return this.#write(t("Deleting..."), (list) => {
      const place = isEqual(list, draft.remaining) ? -1 : placeOf(draft, list);
      draft.remaining = list.filter((_, index) => index !== place);
      return draft.remaining;
    });
  }

  async #write(title: string, change: Parameters<typeof writeSchedules>[1]): Promise<void> {
    if (this.#isWriting) return;
    const draft = this.#draft;
    this.#isWriting = true;
    let isSaved = false;
    await this.write(title, async () => {
      isSaved = await writeSchedules(this.engine, change);
    });
    this.#isWriting = false;
    if (isSaved && this.isShown && draft === this.#draft) this.backButtonCallback();
  }

  async #getRouterTime(): Promise<void> {
    try {
      await getLocalTime.reread();
    } catch {
      // No clock is better than one that stands still.
      this.#clockOffset = undefined;
      return this.update();
    }
    const time = routerTimeToLocalShiftedDate(getLocalTime.get("currentTime"));
    if (!time) return;
    this.#clockOffset = time.getTime() - Date.now();
    this.#refreshRouterTime(this.#clockOffset);
  }

  /** Redraws now, and whenever the router's minute changes. */
  #refreshRouterTime(offset: number): void {
    clearTimeout(this.#tick);
    if (!this.isShown) return;
    this.update();
    this.#tick = setTimeout(() => this.#refreshRouterTime(offset), minute - ((Date.now() + offset) % minute));
  }
}

/** Where the edited schedule stands now: as it was opened, or as an earlier save has left it. */
function placeOf({ stored, sent }: ScheduleDraft, list: readonly MotionSchedule[]): number {
  const arrived = sent.find(({ schedule, countBefore }) => countOf(list, schedule) > countBefore);
  return indexOfSchedule(list, arrived?.schedule ?? stored);
}

const countOf = (list: readonly MotionSchedule[], wanted: MotionSchedule): number =>
  list.filter(({ timeInstant }) => isEqual(timeInstant, wanted.timeInstant)).length;
