/** Fields of an event; they can be nested, but hold no null. */
type ReportFields = Readonly<Record<string, unknown>>;

/** The shell's kit for usage and crash reports. It sends in the background, by itself. */
export interface MintPlugin {
  /** `collector`: the address to which reports go */
  startSession(collector: string, token: string): void;
  setUserIdentifier(id: string): void;
  logEvent(name: string, fields: ReportFields): void;
  logView(name: string, fields: ReportFields): void;
  /** Goes along with the next crash report. */
  leaveBreadcrumb(text: string): void;
  /** A field of crash reports */
  addExtraData(name: string, value: string): void;
  /** Sends what waits. */
  flush(): void;
}
