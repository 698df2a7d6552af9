/*
 * Lists the stored schedule ranges with checkboxes and hands the ticked ones to the inherited
 * saveRanges(). The selection lives in session.edit rather than in the page, so a redraw reads it
 * from there. content() and #toggle() both use loadTemplates(), whose order links a checkbox's
 * data-id to its range.
 */
import { html } from "lit-html";
import type { ScheduleRange } from "../../../corvex-lib/corvex-util/schedule";
import { isSameRange } from "../../../corvex-lib/corvex-util/weekRanges";
import type { ScreenPath } from "../../../runtime/screenPaths";
import { t } from "../../../runtime/text/translate";
import { loadTemplates } from "../../../shared/dbManager";
import { RangePage } from "./rangePage";
import { scheduleRangeLi } from "./scheduleRangeLi";
import { session } from "./session";

const isSelected = (range: ScheduleRange): boolean =>
  session.edit.selectedTemplates?.some((other) => isSameRange(other, range)) ?? false;

/** Applies ranges that were entered before, for this device or another. */
export class PreviousSchedules extends RangePage {
  override viewName = "previousSchedules";
  override headerText = "Previous Schedules";
  override isEditable = true;
  protected override parent: ScreenPath = "vantrel_parental_controls/editSchedule";
  override events = {
    "tap .save": () => this.#save(),
    "tap .cancel": () => this.backButtonCallback(),
    "change .template": (_: Event, { dataset }: HTMLElement) => this.#toggle(Number(dataset["id"])),
  };

  protected override get canSave(): boolean {
    return Boolean(session.edit.selectedTemplates?.length);
  }

  override content() {
    const templateRow = (range: ScheduleRange, index: number) => html`
      <label class="row">
        ${scheduleRangeLi(range)}
        <input class="template" type="checkbox" data-id=${index} .checked=${isSelected(range)} />
      </label>
    `;
    return html`
      <h2 class="sectionTitle">${t("Choose from previous schedules")}</h2>
      <div class="card">${loadTemplates().map(templateRow)}</div>
    `;
  }

  /**
   * Keeps a range when exactly one of two things holds: it was selected, or it was tapped. With
   * the first of three selected and index 1 tapped, the first two stay; tapping index 1 again
   * drops the second.
   */
  #toggle(tapped: number): void {
    session.edit.selectedTemplates = loadTemplates().filter(
      (range, index) => isSelected(range) !== (index === tapped),
    );
    this.update();
  }

  /**
   * Stops while another save runs or when a conflict has to be settled first. The ranges are shown
   * only after saveRanges() has reported success.
   */
  async #save(): Promise<void> {
    const ranges = session.edit.selectedTemplates ?? [];
    if (this.isSaving || this.asksAboutConflict(ranges, "vantrel_parental_controls/previousSchedules"))
      return;
    if (await this.saveRanges(ranges)) this.showRanges();
  }
}
