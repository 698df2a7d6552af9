import { initialize } from "../../extensions/reports/reportFunctions";
import { log, services } from "./transport";

/** The seconds that each step of a child's onboarding has taken, for the usage reports */
export class Logger {
  readonly #marks = new Map<string, number>();
  #lastMark = Date.now();

  addMintLog(name: string, value: number): void {
    this.#marks.set(name, value);
  }

  /** Notes the time since the mark before, once for each name. */
  mark(name: string): void {
    if (this.#marks.has(name)) return;
    this.addMintLog(name, (Date.now() - this.#lastMark) / 1000);
    this.#lastMark = Date.now();
  }

  writeMint(parentKey: string, childKey?: string, extraData: object = {}): void {
    const marks = Object.fromEntries(this.#marks);
    services().mintReport.logEvent(parentKey, {
      ...(childKey ? { [childKey]: marks } : marks),
      ...extraData,
    });
  }

  /** Also uploads the log, under the event's name. */
  report(parentKey: string, childKey?: string, extraData?: object): void {
    this.writeMint(parentKey, childKey, extraData);
    initialize("APP_INITIATED")
      .sendReport(parentKey)
      .catch((failure: unknown) => log("warn", "The report was not sent", failure));
  }
}
