import type { ScheduleRange } from "../../../corvex-lib/corvex-util/schedule";
import { create } from "../../../runtime/create";
import { Collection } from "../../../runtime/mvc/collection";
import { VantrelModel } from "../vantrelModel";

/** One blocked stretch of the week. `checked`: it is selected in a list. */
export class ScheduleRangeModel extends VantrelModel<ScheduleRange & { checked: boolean }> {
  override defaults = () => ({
    startHour: 22,
    startMinutes: 0,
    endHour: 6,
    endMinutes: 0,
    endNextDay: true,
    days: [],
    checked: false,
  });

  override toJSON(): ScheduleRange {
    const { checked: _checked, ...range } = this.attributes;
    return range;
  }

  toggle(): void {
    this.set("checked", !this.get("checked"));
  }
}

class ScheduleRangesCollection extends Collection<ScheduleRangeModel> {
  override model = ScheduleRangeModel;

  getChecked(): ScheduleRangeModel[] {
    return this.filter((range) => range.get("checked"));
  }
}

/** The ranges that are offered as templates */
export const templateRangesCollection = create(ScheduleRangesCollection);
/** The ranges of the week that is being edited */
export const scheduleRangesCollection = create(ScheduleRangesCollection);
