import { DateTime } from "luxon";
import { formatLocale } from "../../../../runtime/text/formats";

// The history runs on the phone's clock, and the app's language decides on which day its weeks begin.

export type Tab = "day" | "week";

/** From the first millisecond to the last */
export interface Range {
  start: DateTime;
  end: DateTime;
}

export interface RangeState {
  selection: Tab;
  day: DateTime;
  /** Any moment of the week */
  week: DateTime;
}

const keptDays = 60;
const localeWeeks = { useLocaleWeeks: true };

export const inAppLanguage = (date: DateTime): DateTime => date.reconfigure({ locale: formatLocale() });

/** The first moment of which the service still has history */
export const windowStart = (): DateTime =>
  DateTime.now()
    .startOf("day")
    .minus({ days: keptDays - 1 });

function rangeOf(tab: Tab, date: DateTime): Range {
  const local = inAppLanguage(date);
  return { start: local.startOf(tab, localeWeeks), end: local.endOf(tab, localeWeeks) };
}

const holds = ({ start, end }: Range, date: DateTime): boolean => start <= date && date <= end;

/** The day and the week that the history shows, kept in step and within the days that the service keeps. */
export class HistoricalDataCalendar {
  /** Replaced at every move, so that a caller can keep it and put it back. */
  state: RangeState = { selection: "day", day: DateTime.now(), week: DateTime.now() };
  /** The calendar has chosen a day, which the history has yet to show. */
  dateReferenceSet = false;

  getSelection(): Tab {
    return this.state.selection;
  }

  setSelection(selection: Tab): void {
    this.state = { ...this.state, selection };
  }

  tab(): Range {
    return rangeOf(this.state.selection, this.state[this.state.selection]);
  }

  setReferenceDate(date: DateTime): void {
    this.state = { ...this.state, [this.state.selection]: date };
  }

  hasNext(): boolean {
    return this.tab().end < DateTime.now();
  }

  hasPrevious(): boolean {
    return this.tab().start > windowStart();
  }

  next(): void {
    if (this.hasNext()) this.#moveTo(this.tab().end.plus(1));
  }

  prev(): void {
    if (this.hasPrevious()) this.#moveTo(this.tab().start.minus(1));
  }

  /** Brings the other tab in step with the selected one. */
  updateTabReferenceDate(): void {
    const { selection, day } = this.state;
    if (selection === "day") {
      this.state = { ...this.state, week: day };
      return;
    }
    const now = DateTime.now();
    const week = this.tab();
    const inWeek = holds(week, day) ? day : week.start;
    this.state = { ...this.state, day: holds(week, now) ? now : DateTime.max(inWeek, windowStart()) };
  }

  getDefaultDate(): DateTime {
    return this.state.day.startOf("day");
  }

  #moveTo(date: DateTime): void {
    this.setReferenceDate(date);
    this.state = { ...this.state, day: this.tab().start };
  }
}

export const historyRange = new HistoricalDataCalendar();

/** The queries for the days with motion. A day on which the clocks change has another length, so it is asked alone. */
export function summaryQueries(): { start: number; end: number; interval?: number }[] {
  const first = windowStart();
  const last = DateTime.now().endOf("day");
  const span = (start: DateTime, end: DateTime) => ({
    start: start.toUnixInteger(),
    end: end.toUnixInteger(),
  });
  if (first.offset === last.offset) return [span(first, last)];

  let change = first;
  while (change.endOf("day").offset === first.offset) change = change.plus({ days: 1 }).startOf("day");
  const after = change.endOf("day").plus(1);
  return [
    { ...span(first, change.minus(1)), interval: 86_400 },
    { ...span(change, after.minus(1)), interval: after.diff(change).as("seconds") },
    { ...span(after, last), interval: 86_400 },
  ].filter(({ start, end }) => start < end);
}

/** The service writes ISO 8601, which is local time without an offset, or milliseconds. */
export const readInstant = (instant: string | number): DateTime =>
  typeof instant === "number" ? DateTime.fromMillis(instant) : DateTime.fromISO(instant);
