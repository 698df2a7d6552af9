/*
 * Turns a day's or a week's motion pieces into one SVG chart with its labels and finds where its
 * viewport should start. The constructor builds the time axis, then draws: the pieces are sorted
 * into rows, each row becomes a track and a single path, and the hour labels lie beneath. Rows
 * share their index with their place in the chart, and in a week that index is also the weekday,
 * Sunday being 0, which the buttons beside the chart rely on. Nothing is redrawn later, so new
 * data needs a new chart.
 */
import { html, nothing, svg } from "lit-html";
import { styleMap } from "lit-html/directives/style-map.js";
import type { DateTime } from "luxon";
import { t } from "../../../../runtime/text/translate";
import { getColorCodeByDeviceId, OverallHistoryColor } from "../../../../shared/sharedMotion/colors";
import { weekDayShortStrings, weekDayStrings } from "../../../../shared/sharedMotion/scheduleTexts";
import { uses24Hours } from "../../../../shared/timeZone/routerTime";
import {
  type Band,
  combinedBand,
  deviceBand,
  plotHeight,
  plotTop,
  surfaceHeight,
  TimeAxis,
  weekdayBand,
  weekMargin,
} from "./geometry";
import type { MotionTimelineEvent } from "./pieces";

export interface ChartOptions {
  /** Ordered by their ends */
  tasks: readonly MotionTimelineEvent[];
  isWeek: boolean;
  /** The location ids of a day that has one row for each device */
  deviceIDs: readonly string[] | undefined;
  /** The location ids of all motion devices, which decide the colours */
  colorsID: readonly (string | null)[];
  /** The first day of the range */
  startDate: DateTime;
  /**
   * Called without its object, so a method that uses `this` must be wrapped or bound before it is
   * passed.
   */
  setReferenceDate(date: DateTime): void;
  chartContainerWidth: number;
}

interface Row extends Band {
  color: string;
  pieces: readonly MotionTimelineEvent[];
}

const roundness = 4;

/** A day under a fixed marker, or a week in seven rows. Time runs from left to right in every language. */
export class GanttChart {
  readonly axis: TimeAxis;
  readonly #options: ChartOptions;
  /** Drawn once, because the screen redraws at every change of the engine */
  readonly template: unknown;

  constructor(options: ChartOptions) {
    this.#options = options;
    // Must come before the drawing, which reads the axis for every position.
    this.axis = new TimeAxis(options.chartContainerWidth);
    this.template = this.#draw();
  }

  /** The viewport's first offset: now, or the end of the last motion. Undefined if it is to stay at `position`. */
  scrollOffset(position: number): number | undefined {
    // The order of the tasks matters here: the last one is the one that ended last. A week without
    // motion falls through to the day rules, and a past range without motion gives the axis width.
    const { tasks, isWeek, startDate } = this.#options;
    const last = tasks.at(-1);
    const now = new Date();
    if (isWeek && last) return this.axis.weekOffset(position, tasks);
    if (startDate.toJSDate().toDateString() === now.toDateString()) return this.axis.x(now);
    return last ? this.axis.x(last.start) + this.axis.calculateDataWidth(last.duration) : this.axis.width;
  }

  #draw() {
    const { isWeek, tasks } = this.#options;
    const { width, buffer } = this.axis;
    const rows = this.#rows();
    const beyond = (x: number, length: number) =>
      svg`<rect class="buffer" x=${x} width=${length} height=${plotHeight} />`;
    // A day leaves a buffer on both sides, so that the centre marker can reach the first and the
    // last hour; a week needs just its margin. The halves are shifted by the same amount as the
    // drawing.
    const left = isWeek ? weekMargin : buffer;
    const halves = html`
      <div class="halves ${isWeek ? "ofWeek" : ""}" style=${styleMap({ marginLeft: `${left}px`, width: `${width}px` })}>
        <div><span>${t("am")}</span></div>
        <div><span>${t("pm")}</span></div>
      </div>
    `;
    return html`
      <div class="chartHistory" tabindex="0" role="img" aria-label=${t("Timeline. Motion events: {count}", { count: tasks.length })}>
        <svg width=${isWeek ? width + 2 * weekMargin : 1.5 * width + 20} height=${surfaceHeight}>
          <g transform="translate(${left} ${plotTop})">
            ${isWeek ? nothing : [beyond(-buffer, buffer), beyond(width, buffer + 20)]}
            ${rows.map((row) => this.#row(row))} ${this.#hours()}
          </g>
        </svg>
        ${uses24Hours() ? nothing : halves}
      </div>
      ${isWeek ? this.#weekdays(rows) : html`<div class="centerLine"></div>`}
    `;
  }

  #rows(): Row[] {
    const { tasks, isWeek, deviceIDs, colorsID } = this.#options;
    if (isWeek) {
      // The index is compared with `getDay()`, so the names must begin with Sunday, whatever day
      // the week begins on.
      return weekDayStrings.map((_, weekday) => ({
        ...weekdayBand(weekday),
        color: OverallHistoryColor,
        pieces: tasks.filter(({ start }) => start.getDay() === weekday),
      }));
    }
    // Undefined means one combined row, while an empty list gives no rows at all.
    if (!deviceIDs) return [{ ...combinedBand, color: OverallHistoryColor, pieces: tasks }];
    return deviceIDs.map((id, index) => ({
      ...deviceBand(index, deviceIDs.length),
      color: getColorCodeByDeviceId(id, colorsID),
      pieces: tasks.filter(({ deviceId }) => deviceId === id.toLowerCase()),
    }));
  }

  /** One path for all bars of a row: thousands of elements would block the page. */
  #row({ y, height, color, pieces }: Row) {
    // A row without pieces gives an empty path, and its track is still drawn.
    const bars = pieces.map(({ start, duration }) =>
      roundedBar(this.axis.x(start), y, this.axis.calculateDataWidth(duration), height),
    );
    return svg`
      <g fill="#${color}">
        <rect class="track" y=${y + 0.5} width=${this.axis.width} height=${height - 1} rx=${roundness} />
        <path class="bars" d=${bars.join("")} />
      </g>
    `;
  }

  #hours() {
    const { hours, hourWidth } = this.axis;
    const is24Hour = uses24Hours();
    // On a 12-hour clock, 0 and 12 both become 12 and 13 becomes 01; on a 24-hour clock, midnight
    // is 00.
    const label = (hour: number) => String(is24Hour ? hour : hour % 12 || 12).padStart(2, "0");
    return hours.map(
      (hour, index) => svg`
          ${index % 2 ? svg`<rect class="hourBand" x=${index * hourWidth} width=${hourWidth} height=${plotHeight} />` : nothing}
          <text x=${index * hourWidth} y=${plotHeight + 18}>${label(hour.getHours())}</text>
        `,
    );
  }

  #weekdays(rows: readonly Row[]) {
    const { startDate, setReferenceDate } = this.#options;
    // The added 7 keeps the remainder from going negative. If the week starts on Monday (1),
    // Sunday gives (0 - 1 + 7) % 7 = 6 days later; if it starts on Sunday (7), it gives 0.
    const name = ({ pieces }: Row, weekday: number) => {
      // Luxon counts Sunday as 7.
      const date = startDate.plus({ days: (weekday - startDate.weekday + 7) % 7 });
      return html`
        <button
          aria-label=${t("{day}. Motion events: {count}", { day: t(weekDayStrings[weekday] ?? ""), count: pieces.length })}
          ?disabled=${date.toMillis() > Date.now()}
          @click=${() => setReferenceDate(date)}
        >${t(weekDayShortStrings[weekday] ?? "")}</button>
      `;
    };
    return html`<div class="weekYAxis">${rows.map(name)}</div>`;
  }
}

/**
 * Runs clockwise from the top left corner in relative steps, rounded to tenths. A bar 20 wide and
 * 10 high gets r = 4, across = 12 and down = 2; one 2 wide gets r = 1 and across = 0, so just its
 * curves remain. The height must be at least twice the radius.
 */
function roundedBar(x: number, y: number, width: number, height: number): string {
  const round = (value: number) => Math.round(value * 10) / 10;
  const r = round(Math.min(roundness, width / 2));
  const across = round(width - 2 * r);
  const down = round(height - 2 * r);
  return (
    `M${round(x + r)} ${y}h${across}q${r} 0 ${r} ${r}v${down}q0 ${r} ${-r} ${r}` +
    `h${-across}q${-r} 0 ${-r} ${-r}v${-down}q0 ${-r} ${r} ${-r}z`
  );
}
