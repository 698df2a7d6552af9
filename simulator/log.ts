import type { Clock } from "./clock";
import { masked } from "./secrets";

export interface LogEntry {
  /** ISO time */
  at: string;
  /** Who got it: "router", "cloud", "phone", "host", "mailbox" for mails and text messages, "reports" for usage */
  to: string;
  /** The action, path or plugin call */
  what: string;
  detail?: unknown;
  /** How it ended, once it has */
  result?: string;
}

/** What the home was asked, oldest first. Secrets are masked. */
export class RequestLog {
  readonly entries: LogEntry[] = [];
  readonly #clock: Clock;

  constructor(clock: Clock) {
    this.#clock = clock;
  }

  add(to: string, what: string, detail?: unknown): LogEntry {
    const entry: LogEntry = { at: new Date(this.#clock.now()).toISOString(), to, what };
    if (Object.keys(detail ?? {}).length > 0) entry.detail = masked(detail);
    this.entries.push(entry);
    if (this.entries.length > 5000) this.entries.splice(0, 1000);
    return entry;
  }

  count(what: string): number {
    return this.entries.filter((entry) => entry.what === what).length;
  }

  clear(): void {
    this.entries.length = 0;
  }
}
