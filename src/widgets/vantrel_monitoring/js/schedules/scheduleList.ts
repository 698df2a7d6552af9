import { html, nothing } from "lit-html";
import { live } from "lit-html/directives/live.js";
import picture from "../../../../assets/motion/alerts.svg";
import type { MotionSchedule } from "../../../../extensions/motion/records";
import { pickFromWheel } from "../../../../extensions/ui/sliding/wheelPicker";
import { row } from "../../../../partials/row";
import { globalEvent } from "../../../../runtime/globalEvent";
import { navigate } from "../../../../runtime/navigate";
import { isEqual } from "../../../../runtime/paths";
import { markup, t } from "../../../../runtime/text/translate";
import { getScheduleDateTimeFormat } from "../../../../shared/sharedMotion/schedule";
import { goToCreateSchedule } from "../createSchedule";
import { EnginePage } from "../motionPage";
import { lockedUnless } from "../parts";
import { checkMotionAlertDisabled, checkNotificationsDisabled } from "./alertChecks";
import { startDraft } from "./draft";
import { scheduleSummary } from "./summary";
import { indexOfSchedule, replacedAt, writeSchedules } from "./write";
import "../../css/settings.css";

/** Minutes */
const intervals = [1, 5, 10, 15, 20, 30, 40, 50, 60];

/** The alert schedules, how often an alert repeats, and what would keep alerts from this phone. */
export class ScheduleList extends EnginePage {
  override viewName = "scheduleList";
  override headerText = "Motion Alerts";
  override restart = true;
  override events = {
    "tap .interval": () => this.#pickInterval(),
    "tap .create": () => goToCreateSchedule(this),
    "tap .goToNotifications": () => navigate("vantrel_notifications"),
    "tap .goToAppSettings": () => this.sandbox.notifications.notificationFunctions.goToSettings(),
  };

  #isUnsubscribed = false;
  #isForbidden = false;
  // What is being written shows at once. The engine record changes only with the service's answer.
  #newInterval: number | undefined;
  #switched: { index: number; active: boolean } | undefined;

  override beforeRender(): void {
    this.#isUnsubscribed = false;
    this.#isForbidden = false;
  }

  protected override afterEngine(): void {
    this.listenTo(globalEvent, "onResume", this.#checkAlerts);
    this.#checkAlerts();
  }

  override content() {
    const { config, isSensing } = this.engine;
    const { schedules = [] } = config;
    if (schedules.length === 0) {
      return html`
        <img class="illustration" src=${picture} alt="" width="320" height="200" />
        <p class="subline">${t("Set schedules for when you want to be notified of motion.")}</p>
        ${this.#warnings()}
      `;
    }
    const groups = html`
      <div class="card">
        ${row({
          title: t("When motion occurs, an alert will be sent every:"),
          value: t("{numberOfMinutes} min", { numberOfMinutes: this.#minutes }),
          class: "interval",
        })}
      </div>
      <h2 class="sectionTitle">${t("Send motion alerts from:")}</h2>
      <div class="card">${schedules.map((schedule, index) => this.#row(schedule, index))}</div>
    `;
    return html`${this.#warnings()} ${lockedUnless(isSensing, groups)}`;
  }

  override footer() {
    if (!this.engine) return nothing;
    return html`
      <footer>
        <button class="button primary create" ?disabled=${!this.engine.isSensing}>${t("Create New Schedule")}</button>
      </footer>
    `;
  }

  #warnings() {
    const warning = (title: string, advice: unknown) =>
      html`<p class="motionWarning" role="status"><strong>${title}</strong> ${advice}</p>`;
    return [
      this.#isUnsubscribed
        ? warning(
            t("Motion alerts are OFF in the Vantrel app."),
            markup(
              'Go to the <button class="link goToNotifications">Notifications screen</button> and turn them ON to get alerts according to your schedule.',
            ),
          )
        : nothing,
      this.#isForbidden
        ? warning(
            t("Notifications from Vantrel are OFF in your phone's settings."),
            markup(
              'Go to your <button class="link goToAppSettings">phone\'s settings</button> and allow notifications from the Vantrel app to get alerts according to your schedule.',
            ),
          )
        : nothing,
    ];
  }

  #row(schedule: MotionSchedule, index: number) {
    const id = `${this.cid}-${index}`;
    const isOn = this.#switched?.index === index ? this.#switched.active : schedule.active;
    const edit = () => {
      startDraft("vantrel_monitoring/scheduleList", schedule);
      navigate("vantrel_monitoring/scheduleEdit");
    };
    return html`
      <div class="row">
        <button class="text" id=${id} @click=${edit}>${scheduleSummary(getScheduleDateTimeFormat(schedule))}</button>
        <input class="switch" type="checkbox" role="switch" aria-labelledby=${id} .checked=${live(isOn)} @change=${() => this.#activeToggle(schedule, index)} />
      </div>
    `;
  }

  get #minutes(): number {
    return Math.round((this.#newInterval ?? this.engine.config.notificationInterval ?? 0) / 60);
  }

  async #pickInterval(): Promise<void> {
    const minutes = await pickFromWheel({
      title: t("Minutes"),
      loops: false,
      value: this.#minutes,
      entries: intervals.map((value) => ({ value, label: String(value) })),
    });
    const { notificationInterval } = this.engine.config;
    if (minutes === undefined || minutes * 60 === notificationInterval) return;
    this.#newInterval = minutes * 60;
    this.update();
    await this.saveEngineConfig({ notificationInterval: minutes * 60 }, { notificationInterval });
    this.#newInterval = undefined;
    this.update();
  }

  async #activeToggle(schedule: MotionSchedule, index: number): Promise<void> {
    if (this.#switched) return this.update();
    const active = !schedule.active;
    this.#switched = { index, active };
    await this.write("", () =>
      writeSchedules(this.engine, (list) => {
        const place = isEqual(list[index], schedule) ? index : indexOfSchedule(list, schedule);
        return replacedAt(list, place, { ...schedule, active });
      }),
    );
    this.#switched = undefined;
    this.update();
  }

  #checkAlerts(): void {
    void checkNotificationsDisabled(this.sandbox).then((isDisabled) => {
      if (isDisabled === undefined || !this.isShown) return;
      if (isDisabled) this.sandbox.notifications.notificationFunctions.showNotificationPermissionsAlert(true);
      this.#isForbidden = isDisabled;
      this.update();
    });
    void checkMotionAlertDisabled(this.sandbox).then((isDisabled) => {
      this.#isUnsubscribed = isDisabled;
      this.update();
    });
  }
}
