import type { ScheduleRange } from "../../../corvex-lib/corvex-util/schedule";
import type { WanSchedule } from "../../../corvex-lib/corvex-vrex/actions/parentalcontrol";
import type { DeviceModel } from "../../../extensions/models/devicelist/deviceModel";
import type { FilterDraft } from "./filter/filterDraft";

/** The range editor's draft */
export interface RangeEdit {
  /** The range that is being changed; none for a new one */
  oldRange?: ScheduleRange;
  /** The user's choice. For a new range the editor suggests one when it opens. */
  range?: ScheduleRange;
  /** What the conflict screen offers to merge into the week */
  proposedRanges?: readonly ScheduleRange[];
  selectedTemplates?: readonly ScheduleRange[];
}

/**
 * What the screens of one device hand to each other. It is not in the navigation's options, because the time-zone
 * screen of another widget opens the editor without any.
 */
export const session: {
  device?: DeviceModel;
  edit: RangeEdit;
  /** The week before the last save of a range, until the list of ranges has marked what is new */
  previousWanSchedule?: WanSchedule | undefined;
  /** The content filter's draft, until the device's screen shows again */
  filter?: FilterDraft | undefined;
  /** What was saved from other devices' sites, until the websites screen has marked it as new */
  pickedSites?: readonly string[] | undefined;
} = { edit: {} };
