import { html } from "lit-html";
import type { ScheduleModel } from "../../../../shared/sharedMotion/schedule";
import {
  getMotionScheduleDaysHtml,
  getMotionScheduleTileTime,
} from "../../../../shared/sharedMotion/scheduleTexts";

/** A schedule's days and times, for a row */
export const scheduleSummary = ({ date, startTime, endTime }: ScheduleModel) => html`
  <span class="scheduleSummary">
    <span class="summaryDays">${getMotionScheduleDaysHtml(date)}</span>
    <span class="summaryTimes">${getMotionScheduleTileTime(startTime)} – ${getMotionScheduleTileTime(endTime)}</span>
  </span>
`;
