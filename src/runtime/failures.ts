let reporter: ((error: Error) => void) | undefined;

/** The crash reporter gets the exceptions that are caught here and so never reach `window.onerror`. */
export function setCrashReporter(report: (error: Error) => void): void {
  reporter = report;
}

/**
 * Logs a failure that has no caller to report to, such as a listener that threw. The app log replaces the console
 * at start, so it ends up in the log that a user can send.
 */
export function reportFailure(what: string, error: unknown): void {
  console.error(what, error instanceof Error ? (error.stack ?? error.message) : error);
  if (error instanceof Error) reporter?.(error);
}

/** The text of a caught error, for the log. */
export const messageOf = (error: unknown): string => (error instanceof Error ? error.message : String(error));
