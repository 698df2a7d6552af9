/*
 * Lists a device's weekly pauses, opens the editor for one of them or a new one, and switches them
 * all on or off. Rows and tap handler share the order of `#ranges`, so a row's index finds its
 * range again. A save on a range screen leaves the former week in the session; this screen
 * collects it before drawing and marks the rows that were not in it.
 */
import add from "icon:add";
import chevronRight from "icon:chevron_right";
import { html, nothing } from "lit-html";
import { live } from "lit-html/directives/live.js";
import type { ScheduleRange } from "../../../corvex-lib/corvex-util/schedule";
import { getUniqueWeekRanges, isSameRange } from "../../../corvex-lib/corvex-util/weekRanges";
import { icon } from "../../../partials/icon";
import { row } from "../../../partials/row";
import { navigate } from "../../../runtime/navigate";
import { t } from "../../../runtime/text/translate";
import { drawingOf } from "../../../shared/deviceIcons";
import { lacksRoom } from "../../../shared/parentalControls/rule";
import { goToCreateSchedule, isBackFromTimeZone } from "./newRange";
import { offMark } from "./offMark";
import { switchSchedules } from "./ruleEdits";
import { RulePage } from "./rulePage";
import { scheduleRangeLi } from "./scheduleRangeLi";
import { session } from "./session";

const path = "vantrel_parental_controls/scheduledPause";

/** A device's weekly pauses, and the switch for all of them. */
export class ScheduledPause extends RulePage {
  override viewName = "scheduledPause";
  override restart = true;
  override events = {
    "change .switch": () => this.#setBlockSpecific(),
    "tap .addSchedule": () => goToCreateSchedule(this, path),
    "tap .range": (_: Event, { dataset }: HTMLElement) => this.#edit(this.#ranges[Number(dataset["id"])]),
  };

  /** The ranges before the save that led here. All others are marked as saved. */
  #previousRanges: ScheduleRange[] | undefined;
  /** The switch's position while it is being saved */
  #choice: boolean | undefined;

  /**
   * Derived anew from the active week at each access, so that schedules which are switched off or
   * overridden by a pause still have rows.
   */
  get #ranges(): ScheduleRange[] {
    return getUniqueWeekRanges(this.rule.getActiveScheduleAttribute());
  }

  /**
   * Takes the week out of the session, so that the marks do not return at the next opening.
   */
  override beforeRender(): void {
    const week = session.previousWanSchedule;
    this.#previousRanges = week && getUniqueWeekRanges(week);
    session.previousWanSchedule = undefined;
  }

  override afterTransition(): void {
    if (session.device && isBackFromTimeZone()) void goToCreateSchedule(this, path);
  }

  override content() {
    return html`
      <div class="deviceTop"><span class="disc large">${icon(drawingOf(this.device.get("deviceIcon")))}</span>${offMark()}</div>
      ${this.rule.hasSchedules() ? this.#list() : nothing}
      <button class="button addSchedule">${icon(add)} ${t("Add internet schedule")}</button>
    `;
  }

  #list() {
    const { rule } = this;
    const isFull = lacksRoom(this.device);
    const isOn = this.#choice ?? !rule.isDisabledManually();
    const rangeRow = (range: ScheduleRange, index: number) => {
      // Without a former week nothing is marked. With A before and A, B now, only B is; an edited
      // range counts as new because it differs from its old form.
      const isJustSaved = isOn && this.#previousRanges?.every((other) => !isSameRange(other, range));
      return html`
        <button class="row range ${isJustSaved ? "selected" : ""}" data-id=${index} ?disabled=${isFull}>
          ${scheduleRangeLi(range)}
          ${isJustSaved ? html`<span class="savedMark">${t("SAVED")}</span>` : nothing}
          ${icon(chevronRight, { directed: true })}
        </button>
      `;
    };
    // A tap moves the checkbox without lit-html knowing. `live` compares with the element itself,
    // so a failed save puts the switch back.
    const control = html`<input class="switch" type="checkbox" role="switch" .checked=${live(isOn)} ?disabled=${isFull} />`;
    return html`
      <div class="card">${row({ title: t("SCHEDULED PAUSES"), class: "subHeader", control })}</div>
      <div class="card">${this.#ranges.map(rangeRow)}</div>
    `;
  }

  async #setBlockSpecific(): Promise<void> {
    if (this.isSaving) return this.update();
    // Disabled now means that the tap switches on. This is set before `save`, which redraws first
    // and would otherwise show the old position.
    this.#choice = this.rule.isDisabledManually();
    this.#previousRanges = undefined;
    await this.save(switchSchedules(this.#choice));
    this.#choice = undefined;
    this.update();
  }

  #edit(range: ScheduleRange | undefined): void {
    if (!range) return;
    // The new object also drops proposals and templates left from an earlier edit.
    session.edit = { oldRange: range, range };
    navigate("vantrel_parental_controls/editSchedule");
  }
}
