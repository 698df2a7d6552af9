import calendarIcon from "icon:calendar_month";
import chevronLeft from "icon:chevron_left";
import chevronRight from "icon:chevron_right";
import chevronDown from "icon:keyboard_arrow_down";
import perDevice from "icon:table_rows";
import combined from "icon:view_week";
import { html, nothing } from "lit-html";
import { DateTime, Interval } from "luxon";
import { deviceManager, shownName } from "../../../../corvex-lib/device-manager";
import {
  deviceWithLocalizedId,
  locationIDFromUUID,
  motionDevices,
  motionLocationIDs,
} from "../../../../extensions/motion/devices";
import type { MotionHistoryFeed } from "../../../../extensions/motion/records";
import { HistoricalModelV2 } from "../../../../extensions/motion/serviceModels";
import { helpLink } from "../../../../extensions/ui/help";
import { pickFromWheel } from "../../../../extensions/ui/sliding/wheelPicker";
import { icon } from "../../../../partials/icon";
import { nextTask } from "../../../../runtime/idle";
import { navigate } from "../../../../runtime/navigate";
import type { OptionsOf } from "../../../../runtime/screenPaths";
import { markup, t } from "../../../../runtime/text/translate";
import { openArticle } from "../articles";
import { EnginePage } from "../motionPage";
import { loading, retryButton } from "../parts";
import { deviceBanner, engineOffBanner } from "./banner";
import { eventList } from "./eventList";
import { type MotionTimelineEvent, piecesOf } from "./pieces";
import { historyRange, type RangeState, type Tab } from "./range";
import { GanttChart } from "./timeline";
import "../../css/history.css";

/** Whose motion is asked for */
interface Choice {
  /** False for all devices */
  deviceId: string | false;
  /** The whole home in one row, instead of one row for each device */
  isCombined: boolean;
}

/** One answer as it is shown, with what was asked for it */
interface Drawing {
  range: RangeState;
  choice: Choice;
  title: string;
  chart: GanttChart;
  /** The list's pieces, newest first; none for a week */
  listed: readonly MotionTimelineEvent[];
  list: unknown;
}

/** With fewer devices the service cannot tell where something moved. */
const fewestToLocate = 3;
/** The chart's own scrolling after a drawing must not move the list. */
const settleTime = 200;
const followPause = 250;

const choiceOf = (deviceId: string | false): Choice => ({ deviceId, isCombined: !deviceId });

const locationsOf = ({ deviceId }: Choice): string[] =>
  (deviceId ? [locationIDFromUUID(deviceId)] : motionLocationIDs()).filter((id) => id !== null);

/** When something moved, a day or a week at a time. */
export class Historical extends EnginePage<OptionsOf<"vantrel_monitoring/historical">> {
  override viewName = "historical";
  override headerText = "Motion History";
  override shouldReinitialize = "always" as const;
  override events = {
    "tap .turnOn": () => this.turnMotionOn(),
    "tap .goToSensitivity": () => navigate("vantrel_monitoring/sensitivity"),
    "tap .deviceSelector": () => this.#pickDevice(),
    "tap .viewToggle": () => this.#choose({ ...this.#choice, isCombined: !this.#choice.isCombined }),
    "tap .previous": () => this.#move("prev"),
    "tap .next": () => this.#move("next"),
    "tap .retry": () => this.#fetch(),
  };

  #choice = choiceOf(false);
  #drawing: Drawing | undefined;
  #hasFailed = false;
  /** Only the newest request is drawn. */
  #requests = 0;
  #drawnAt = 0;
  #scrollingAnimation: ReturnType<typeof setTimeout> | undefined;

  override beforeRender(): void {
    // The option counts once: on a return the device from the picker stays chosen.
    const { historyDeviceId = this.#choice.deviceId, ...options } = this.options;
    this.options = options;
    this.#drawing = undefined;
    this.#hasFailed = false;
    if (historyRange.dateReferenceSet) historyRange.dateReferenceSet = false;
    else {
      this.#choice = choiceOf(historyDeviceId);
      historyRange.setSelection("day");
      historyRange.setReferenceDate(DateTime.now());
      historyRange.updateTabReferenceDate();
    }
  }

  protected override afterEngine(): void {
    void this.#fetch();
  }

  /** A long absence keeps the range and the device. What was the current day or week moves on to today's. */
  override onResume(): void {
    if (!this.#drawing) return;
    if (historyRange.tab().end.toMillis() >= this.#drawnAt) historyRange.setReferenceDate(DateTime.now());
    void this.#fetch();
  }

  override afterClose(): void {
    this.#requests++;
    clearTimeout(this.#scrollingAnimation);
  }

  override goToHelp(): void {
    openArticle("317807");
  }

  override content() {
    const { title, list, listed = [] } = this.#drawing ?? {};
    const [only, ...others] = locationsOf(this.#choice);
    const device = others.length === 0 ? deviceWithLocalizedId(only) : undefined;
    return html`
      ${this.engine.config.run ? deviceBanner(device) : engineOffBanner()}
      <p class="basis">${markup('Meaningful motion based on <button class="link goToSensitivity">sensitivity settings</button>')}</p>
      <div class="card timeline ${listed.length > 2 ? "pinned" : ""}">
        ${this.#deviceControls()}
        <div class="chart" @scroll=${this.#scrollListener}>${this.#chart()}</div>
        ${this.#rangeControls()}
      </div>
      <div class="dateTitle" aria-live="polite">${title ? html`<h2>${title}</h2>` : nothing}</div>
      ${listed.length > 0 ? list : nothing}
      ${helpLink(t("Learn more about motion history"))}
    `;
  }

  #chart() {
    if (this.#drawing) return this.#drawing.chart.template;
    // An empty chart would say that nothing has moved.
    return this.#hasFailed ? retryButton() : loading();
  }

  #deviceControls() {
    if (motionLocationIDs().length < fewestToLocate) return nothing;
    const { deviceId, isCombined } = this.#choice;
    const name = deviceId
      ? shownName(deviceManager.getDeviceByID(deviceId)?.deviceName ?? "")
      : t("All devices");
    const toggle = html`
      <button class="round viewToggle" aria-label=${isCombined ? t("Show each device") : t("Show the whole home")}>
        ${icon(isCombined ? perDevice : combined)}
      </button>
    `;
    return html`
      <div class="controls">
        <button class="deviceSelector" aria-haspopup="dialog"><bdi>${name}</bdi>${icon(chevronDown)}</button>
        ${!deviceId && historyRange.getSelection() === "day" ? toggle : nothing}
      </div>
    `;
  }

  #rangeControls() {
    const tab = (name: Tab, label: string) =>
      html`<button aria-pressed=${historyRange.getSelection() === name} @click=${() => this.#show(name)}>${label}</button>`;
    return html`
      <div class="controls">
        <button class="round previous" aria-label=${t("Previous")} ?disabled=${!historyRange.hasPrevious()}>${icon(chevronLeft, { directed: true })}</button>
        <button class="round next" aria-label=${t("Next")} ?disabled=${!historyRange.hasNext()}>${icon(chevronRight, { directed: true })}</button>
        <div class="ranges">${tab("day", t("Day"))}${tab("week", t("Week"))}</div>
        <button class="round navigate" data-view="calendar" aria-label=${t("Calendar")}>${icon(calendarIcon)}</button>
      </div>
    `;
  }

  #show(tab: Tab, date?: DateTime): void {
    historyRange.setSelection(tab);
    if (date) historyRange.setReferenceDate(date);
    void this.#fetch();
  }

  #move(step: "prev" | "next"): void {
    historyRange[step]();
    void this.showSpinner("", () => this.#fetch());
  }

  #choose(choice: Choice): void {
    this.#choice = choice;
    void this.showSpinner("", () => this.#fetch());
  }

  async #pickDevice(): Promise<void> {
    const devices = motionDevices();
    const names = [t("All devices"), ...devices.map(({ deviceName }) => shownName(deviceName))];
    const picked = await pickFromWheel({
      title: t("Devices"),
      loops: false,
      entries: names.map((label, value) => ({ label, value })),
      value: devices.findIndex(({ deviceID }) => deviceID === this.#choice.deviceId) + 1,
    });
    if (picked !== undefined && this.isShown) this.#choose(choiceOf(devices[picked - 1]?.deviceID ?? false));
  }

  async #fetch(): Promise<void> {
    const request = ++this.#requests;
    historyRange.updateTabReferenceDate();
    const { start, end } = historyRange.tab();
    this.#hasFailed = false;
    this.update();
    const feed = await new HistoricalModelV2({ id: this.engine.attributes.id })
      .fetch({
        start: start.toUnixInteger(),
        end: end.toUnixInteger(),
        deviceIds: locationsOf(this.#choice).map((id) => id.toUpperCase()),
      })
      .catch(() => undefined);
    // Reading a week of events is work enough for one task.
    await nextTask();
    if (request !== this.#requests) return;
    if (feed) return this.#draw(feed, request);

    // The controls go back to what the chart still shows.
    this.#hasFailed = true;
    if (this.#drawing) {
      historyRange.state = this.#drawing.range;
      this.#choice = this.#drawing.choice;
    }
    this.update();
  }

  async #draw({ activityLevels }: MotionHistoryFeed, request: number): Promise<void> {
    const choice = this.#choice;
    const { start, end } = historyRange.tab();
    const isWeek = historyRange.getSelection() === "week";
    const { isCombined } = choice;
    const tasks = piecesOf(activityLevels, {
      from: +start,
      to: end.toUnixInteger() * 1000,
      isCombined,
    });
    const colorsID = motionLocationIDs();
    const chart = new GanttChart({
      tasks,
      isWeek,
      deviceIDs: isCombined ? undefined : locationsOf(choice),
      colorsID,
      startDate: start,
      setReferenceDate: (date) => this.#show("day", date),
      chartContainerWidth: this.$(".chart")?.clientWidth ?? 0,
    });
    const listed = isWeek ? [] : [...tasks].sort((one, other) => +other.start - +one.start);
    const title = isWeek
      ? Interval.fromDateTimes(start, end).toLocaleString(DateTime.DATE_FULL)
      : start.toLocaleString(DateTime.DATE_FULL);
    await nextTask();
    if (request !== this.#requests) return;
    this.#drawing = {
      range: historyRange.state,
      choice,
      title,
      chart,
      listed,
      list: eventList(listed, colorsID),
    };
    this.#drawnAt = Date.now();
    clearTimeout(this.#scrollingAnimation);
    // Before the drawing, after which they would force a layout.
    this.$(".content")?.scrollTo?.({ top: 0 });
    const scrollOffset = chart.scrollOffset(this.$(".chartHistory")?.scrollLeft ?? 0);
    this.updateNow();

    const viewport = this.$(".chartHistory");
    if (viewport && scrollOffset !== undefined) viewport.scrollLeft = scrollOffset;
  }

  /** Scroll events do not bubble, so the viewport's are captured. */
  readonly #scrollListener = {
    capture: true,
    passive: true,
    handleEvent: ({ target }: Event) => {
      if (Date.now() - this.#drawnAt < settleTime) return;
      clearTimeout(this.#scrollingAnimation);
      this.#scrollingAnimation = setTimeout(() => this.#follow((target as Element).scrollLeft), followPause);
    },
  };

  /** Brings the row of the bar under the marker into sight. */
  #follow(position: number): void {
    if (!this.#drawing) return;
    const row =
      this.$$(".motionEvents .row")[this.#drawing.chart.axis.pieceAt(position, this.#drawing.listed)];
    const timeline = this.$(".timeline")?.getBoundingClientRect();
    const content = this.$(".content");
    if (!row || !timeline || !content) return;
    const { top, bottom } = row.getBoundingClientRect();
    const visible = content.getBoundingClientRect();
    if (top >= timeline.bottom && bottom <= visible.bottom) return;
    content.scrollBy({ top: top - visible.top - timeline.height });
  }
}
