import { clearLogKey, getLogKey, setup } from "../../corvex-lib/corvex-util/logging";

/** What was logged and kept under a key, up to this very call, for a report of what went wrong. It is forgotten then. */
export function getCurrentTraces(logKey: string, extraFields: Record<string, unknown> = {}): string {
  setup(logKey, true)("warn", "Current Traces", { ...extraFields, stack: new Error().stack });
  const traces = getLogKey(logKey);
  clearLogKey(logKey);
  return traces;
}
