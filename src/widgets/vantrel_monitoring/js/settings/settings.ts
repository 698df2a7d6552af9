/*
 * Shows the switch for motion sensing and, below it, the ways to sensitivity and alerts, which are
 * locked while the engine is not sensing. The switch follows the engine's configuration except
 * during a write, when #wanted overrides it. The toggle sets #wanted, waits for the engine to stop
 * or start, then clears it and redraws.
 */
import alerts from "icon:notifications";
import tune from "icon:tune";
import { html, nothing } from "lit-html";
import { live } from "lit-html/directives/live.js";
import { helpLink } from "../../../../extensions/ui/help";
import { row } from "../../../../partials/row";
import { sleep } from "../../../../runtime/sleep";
import { local } from "../../../../runtime/store";
import { t } from "../../../../runtime/text/translate";
import { setVantrelVigilService } from "../../../../shared/sharedMotion/engineConfig";
import { getCurrentMinutesOfWeek } from "../../../../shared/sharedMotion/routerClock";
import { getScheduleStatus } from "../../../../shared/sharedMotion/schedule";
import { openArticle } from "../articles";
import { EnginePage } from "../motionPage";
import { lockedUnless } from "../parts";
import { scheduleSummary } from "../schedules/summary";
import "../../css/settings.css";

/** The engine needs this long to stop. */
const stopTime = 5000;

/** The switch of motion sensing, and the ways to its sensitivity and its alerts. */
export class Settings extends EnginePage {
  override viewName = "motionSettings";
  override headerText = "Settings";
  override restart = true;
  override events = { "change .switch": () => this.#motionSensingToggle() };

  /** The switch's position while it is being written */
  #wanted: boolean | undefined;

  override goToHelp(): void {
    openArticle("317806");
  }

  override content() {
    // A redraw during the write must not throw the switch back, so #wanted comes first. A
    // configuration without run counts as off.
    const isOn = this.#wanted ?? this.engine.config.run === true;
    const entries = html`
      <div class="card">
        ${row({
          drawing: tune,
          title: t("Motion Sensitivity"),
          subtitle: t("Adjust the threshold for motion detection in your home."),
          view: "vantrel_monitoring/sensitivity",
        })}
        ${row({
          drawing: alerts,
          title: t("Motion Alerts"),
          subtitle: html`${t("Create schedules for motion alerts and choose how often you get them.")} ${this.#scheduleStatus()}`,
          view: "vantrel_monitoring/scheduleList",
        })}
      </div>
    `;
    // The tap has already flipped the checkbox by itself. live compares with its real state
    // instead of the last drawn value, so a redraw can put it back.
    return html`
      <div class="card">
        ${row({
          title: t("Vantrel Vigil"),
          control: html`<input class="switch" type="checkbox" role="switch" .checked=${live(isOn)} />`,
        })}
      </div>
      ${lockedUnless(this.engine.isSensing, entries)}
      ${helpLink(t("Learn more about Vantrel Vigil"))}
    `;
  }

  #scheduleStatus() {
    const { schedules = [], notification } = this.engine.config;
    const status = getScheduleStatus(schedules, getCurrentMinutesOfWeek());
    // With notification off, a running schedule is passed over. At minute 2000, a schedule from
    // 1920 to 2520 is current if notification is on; otherwise the row shows the next one, or
    // nothing if there is none.
    const current = notification && status?.currentSchedule;
    const schedule = current || status?.nextSchedule;
    if (!schedule) return nothing;
    return html`
      <span class="scheduleStatus">
        <b>${current ? t("Current Schedule:") : t("Next Schedule:")}</b> ${scheduleSummary(schedule)}
      </span>
    `;
  }

  async #motionSensingToggle(): Promise<void> {
    // A second tap during a write starts nothing and only redraws the switch in the position being
    // written.
    if (this.#wanted !== undefined) return this.update();
    this.#wanted = !this.engine.config.run;
    if (!this.#wanted) await this.write(t("Please wait..."), () => this.#turnOff());
    else if (await this.turnMotionOn()) local.set("motionSensingRestartedSource", "settings");
    // From here the configuration decides again, so after a write that changed nothing the switch
    // returns to its old position.
    this.#wanted = undefined;
    this.update();
  }

  async #turnOff(): Promise<void> {
    await setVantrelVigilService(this.engine, false);
    // Keeps the waiting state up until the engine has had time to stop.
    await sleep(stopTime);
  }
}
