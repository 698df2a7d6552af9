import { formatLocale } from "../../../../runtime/text/formats";
import "cally";
import close from "icon:close";
import { html, nothing } from "lit-html";
import { DateTime } from "luxon";
import { CalendarModel } from "../../../../extensions/motion/serviceModels";
import { icon } from "../../../../partials/icon";
import { pressBack } from "../../../../runtime/backButton";
import { t } from "../../../../runtime/text/translate";
import { EnginePage } from "../motionPage";
import { retryButton } from "../parts";
import { dayLetters } from "../schedules/dayLetters";
import { historyRange, inAppLanguage, readInstant, summaryQueries, windowStart } from "./range";
import "../../css/history.css";

/** The days that the service keeps, with a mark on those that had motion. */
export class Calendar extends EnginePage {
  override viewName = "calendar";
  override headerText = "We keep motion data for 60 days.";
  override restart = true;
  override pageTransition = true;
  override events = { "tap .retry": () => this.afterEngine() };

  /** ISO dates; undefined until all answers have come */
  #marked: Set<string | null> | undefined;
  #hasFailed = false;

  override hasBackButton(): boolean {
    return false;
  }

  override headerAction() {
    return html`<button class="backButton" aria-label=${t("Close")}>${icon(close)}</button>`;
  }

  override beforeRender(): void {
    this.#marked = undefined;
  }

  protected override afterEngine(): void {
    let isCurrent = true;
    this.whenClosed(() => {
      isCurrent = false;
    });
    this.#hasFailed = false;
    this.update();
    this.#readMarks().catch(() => {
      console.error("historical.fetch failed");
      if (!isCurrent) return;
      this.#hasFailed = true;
      this.update();
    });
  }

  override content() {
    if (!this.#marked) return this.#hasFailed ? retryButton() : nothing;
    const first = windowStart();
    const today = DateTime.now();
    return [2, 1, 0]
      .map((months) => today.startOf("month").minus({ months }))
      .filter((month) => month.endOf("month") >= first)
      .map((month) => this.#month(DateTime.max(month, first), DateTime.min(month.endOf("month"), today)));
  }

  #month(first: DateTime, last: DateTime) {
    const chosen = historyRange.getDefaultDate();
    const value = chosen.hasSame(first, "month") ? chosen.toISODate() : "";
    // The control's dates are UTC.
    const partsOf = (date: Date) => (this.#marked?.has(date.toISOString().slice(0, 10)) ? "marked" : "");
    return html`
      <section class="card month">
        <h2>${inAppLanguage(first).toLocaleString({ month: "long", year: "numeric" })}</h2>
        <div class="weekdays" aria-hidden="true">${dayLetters.map((letter) => html`<span>${t(letter)}</span>`)}</div>
        <calendar-date
          locale=${formatLocale()}
          first-day-of-week="7"
          min=${first.toISODate()}
          max=${last.toISODate()}
          value=${value}
          focused-date=${value || first.toISODate()}
          .getDayParts=${partsOf}
          @change=${({ target }: Event) => this.#selectDate((target as HTMLInputElement).value)}
        >
          <calendar-month></calendar-month>
        </calendar-date>
      </section>
    `;
  }

  async #readMarks(): Promise<void> {
    const model = new CalendarModel({ id: this.engine.attributes.id });
    const answers = await Promise.all(summaryQueries().map((query) => model.fetch(query)));
    this.#marked = new Set(
      answers.flatMap(({ summaries }) => summaries.map(([instant]) => readInstant(instant).toISODate())),
    );
    this.updateNow();
    // The control draws its days a moment after it was inserted.
    requestAnimationFrame(() => this.$(".month:last-child")?.scrollIntoView?.({ block: "end" }));
  }

  #selectDate(date: string): void {
    if (!this.isShown) return;
    console.log(`Selected date: ${date}`);
    historyRange.setSelection("day");
    historyRange.setReferenceDate(DateTime.fromISO(date));
    historyRange.dateReferenceSet = true;
    pressBack();
  }
}
