export interface LogEntry {
  /** ISO time */
  at: string;
  /** Who got it: "router", "cloud", "phone" or "host" */
  to: string;
  /** The action, path or plugin call */
  what: string;
  detail?: unknown;
}

/** What the home was asked, oldest first. */
export class RequestLog {
  readonly entries: LogEntry[] = [];

  add(to: string, what: string, detail?: unknown): void {
    this.entries.push({
      at: new Date().toISOString(),
      to,
      what,
      ...(detail === undefined ? {} : { detail }),
    });
    if (this.entries.length > 5000) this.entries.splice(0, 1000);
  }

  count(what: string): number {
    return this.entries.filter((entry) => entry.what === what).length;
  }

  clear(): void {
    this.entries.length = 0;
  }
}
