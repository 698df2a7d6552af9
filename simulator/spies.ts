import { vi } from "vitest";

/** Silences the console, and returns the list that collects its lines. */
export function recordConsole(): string[] {
  const log: string[] = [];
  for (const level of ["error", "warn", "info", "log"] as const) {
    vi.spyOn(console, level).mockImplementation((...what: unknown[]) => {
      log.push(what.map((part) => (typeof part === "string" ? part : JSON.stringify(part))).join(" "));
    });
  }
  return log;
}

/** Returns a function that removes every listener that is added to the document from now on. */
export function trackDocumentListeners(): () => void {
  const removals: (() => void)[] = [];
  const listen = document.addEventListener.bind(document);
  vi.spyOn(document, "addEventListener").mockImplementation(
    (type: string, listener: EventListenerOrEventListenerObject) => {
      listen(type, listener);
      removals.push(() => document.removeEventListener(type, listener));
    },
  );
  return () => {
    for (const remove of removals) remove();
  };
}
