import type { ScheduleRange } from "../../../corvex-lib/corvex-util/schedule";
import {
  isAddAdjacentOrOverlapping,
  isEditAdjacentOrOverlapping,
} from "../../../corvex-lib/corvex-util/weekRanges";
import { navigate } from "../../../runtime/navigate";
import type { ScreenPath } from "../../../runtime/screenPaths";
import { t } from "../../../runtime/text/translate";
import { addRanges } from "./ruleEdits";
import { RulePage } from "./rulePage";
import { session } from "./session";

/** A screen that puts ranges into the device's week, in place of the range that is being edited if there is one. */
export class RangePage extends RulePage {
  override restart = true;

  /** Whether the header offers Save and Cancel */
  protected get canSave(): boolean {
    return false;
  }

  override template(): unknown {
    this.isEditing = this.canSave;
    return super.template();
  }

  /** Opens the conflict screen if one of the ranges would merge with what the week holds already. */
  protected asksAboutConflict(ranges: readonly ScheduleRange[], backButtonPath: ScreenPath): boolean {
    const week = this.rule.getActiveScheduleAttribute();
    const { oldRange } = session.edit;
    const hasConflict = ranges.some((range) =>
      oldRange ? isEditAdjacentOrOverlapping(week, oldRange, range) : isAddAdjacentOrOverlapping(week, range),
    );
    if (!hasConflict) return false;
    session.edit.proposedRanges = ranges;
    navigate("vantrel_parental_controls/adjacentSchedules", { backButtonPath });
    return true;
  }

  protected async saveRanges(ranges: readonly ScheduleRange[]): Promise<boolean> {
    const before = this.rule.getActiveScheduleAttribute();
    const isSaved = await this.save(addRanges(ranges, session.edit.oldRange), t("Saving..."));
    if (isSaved) session.previousWanSchedule = before;
    return isSaved;
  }

  protected showRanges(): void {
    if (this.isOpen) this.sandbox.history.back("vantrel_parental_controls/scheduledPause");
  }
}
