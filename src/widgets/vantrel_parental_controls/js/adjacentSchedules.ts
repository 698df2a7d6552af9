/*
 * Draws the proposed ranges beside the week that results from them, and saves them when the user
 * accepts. The ranges come from the session's current edit, where an earlier step has left them.
 */
import { html, nothing } from "lit-html";
import type { ScheduleRange } from "../../../corvex-lib/corvex-util/schedule";
import { getUniqueWeekRanges } from "../../../corvex-lib/corvex-util/weekRanges";
import { t } from "../../../runtime/text/translate";
import { areSettingsKnown } from "../../../shared/parentalControls/read";
import { RangePage } from "./rangePage";
import { addRanges } from "./ruleEdits";
import { scheduleRangeLi } from "./scheduleRangeLi";
import { session } from "./session";

/** Shows how proposed ranges merge with the week, before anything is saved. */
export class AdjacentSchedules extends RangePage {
  override viewName = "adjacentSchedules";
  override headerText = "Schedule Conflict";
  override events = { "tap .accept": () => this.#accept() };

  override backButtonCallback(): void {
    this.sandbox.history.back(this.backButtonPath ?? this.parent);
  }

  override content() {
    const { proposedRanges = [], oldRange } = session.edit;
    const { rule } = this;
    // The edit is applied to the rule before the markup is built, because the second card reads
    // the merged week from that same rule. An oldRange is passed along for the case that a range
    // is being changed.
    addRanges(proposedRanges, oldRange)(rule);
    return html`
      <p class="explanation">${t("Due to overlap, your schedule was updated")}</p>
      <h2 class="sectionTitle">${t("Proposed schedule")}</h2>
      <div class="card proposed">${proposedRanges.map(rangeRow)}</div>
      <h2 class="sectionTitle">${t("NEW SCHEDULE")}</h2>
      <div class="card merged">${getUniqueWeekRanges(rule.getActiveScheduleAttribute()).map(rangeRow)}</div>
    `;
  }

  override footer() {
    if (!areSettingsKnown()) return nothing;
    return html`<footer><button class="button primary accept">${t("Save")}</button></footer>`;
  }

  async #accept(): Promise<void> {
    if (this.isSaving) return;
    // The screen moves on to the ranges only after a successful save; otherwise the user stays
    // here and can try again.
    if (await this.saveRanges(session.edit.proposedRanges ?? [])) this.showRanges();
  }
}

/** A whole day that was entered with times keeps them. */
const rangeRow = (range: ScheduleRange) =>
  html`<div class="row">${scheduleRangeLi(range, { showsTimes: range.endNextDay })}</div>`;
