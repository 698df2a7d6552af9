let reporter: ((error: Error) => void) | undefined;

/** The crash reporter gets the exceptions that are caught here and so never reach `window.onerror`. */
export function setCrashReporter(report: (error: Error) => void): void {
  reporter = report;
}

/**
 * Where failures go that nobody waits for: a listener that threw, a widget that did not load.
 * The app log takes the console over at start, so they end up in the log a user can send.
 */
export function reportFailure(what: string, error: unknown): void {
  console.error(what, error instanceof Error ? (error.stack ?? error.message) : error);
  if (error instanceof Error) reporter?.(error);
}
