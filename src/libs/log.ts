import * as v from "valibot";
import { messageOf } from "../runtime/failures";
import { session } from "../runtime/store";
import { entries, logKeeper, restoreLog, store, write } from "./log/entries";
import { obscureData } from "./log/mask";

export { setupHistory } from "./log/entries";
export { obscureData };

declare global {
  interface Console {
    restoreLog(entry: string): void;
    /** The web view's own console. */
    getOriginal(): Console;
  }
}

const carriedOver = "beforeRestartLog";
const isOff = () => window.keepLogAsObject ?? import.meta.env.DEV;

/**
 * From now on everything written to the console goes into the app's own log, which a user can send. Nobody reads a
 * phone's console. Developers keep theirs.
 */
export function init(): void {
  document.addEventListener("sendNativeLog", () => void sendToHost());
  if (isOff()) return;
  const original = window.console;
  const label = (text?: string) => store(String(text));
  window.console = Object.assign(Object.create(original) as Console, {
    ...{ log: write, warn: write, error: write, info: write, debug: write },
    ...{ time: label, timeEnd: label },
    restoreLog,
    getOriginal: () => original,
  });
  // Uncaught errors
  const note = (error: unknown) => console.error("APP EXCEPTION:", error);
  window.addEventListener("error", ({ error, message }) => note(error ?? message));
  window.addEventListener("unhandledrejection", ({ reason }) => note(reason));
}

/** The whole log as one text, fit to leave the app. `isForHost`: the iPhone's host has its own part already. */
export async function getAppLog(header: Record<string, unknown> = {}, isForHost = false): Promise<string> {
  try {
    return await (await import("./log/report")).writeReport(header, isForHost);
  } catch (error) {
    // The log is wanted most when nothing works.
    console.error("getAppLog: no header", error);
    return entries().map(obscureData).join("\n");
  }
}

async function sendToHost(): Promise<void> {
  logKeeper()?.receiveWebViewData({ type: "log", key: "set", data: await getAppLog({}, true) });
}

/** The next start of the page finds the log of this one. */
export function storeAppLogForRestart(): void {
  if (logKeeper()) return;
  console.log("getAppLog: collecting application logs before app restart");
  session.set(carriedOver, entries());
}

export function restoreAppLogFromRestartIfAvailable(): void {
  const kept = session.get(carriedOver);
  if (!kept || isOff()) return;
  session.remove(carriedOver);
  console.log("restoreAppLogFromRestartIfAvailable: restoring app logs before restart");
  try {
    for (const entry of v.parse(v.array(v.string()), JSON.parse(kept))) console.restoreLog(entry);
    console.log("restoreAppLogFromRestartIfAvailable: done");
  } catch (error) {
    const message = messageOf(error);
    console.error("restoreAppLogFromRestartIfAvailable: ERROR restoring restart logs", message);
  }
}
