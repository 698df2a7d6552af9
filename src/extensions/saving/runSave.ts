import { vrex } from "../../corvex-lib/corvex-vrex";
import { reportFailure } from "../../runtime/failures";
import { globalEvent } from "../../runtime/globalEvent";
import { sleep } from "../../runtime/sleep";
import { t } from "../../runtime/text/translate";
import { type Failure, isFailure } from "../../vrex-js/failure";
import { kindOf } from "../errorHandler/classify";
import { ErrorHandler } from "../errorHandler/errorHandler";
import { errorTexts } from "../errorHandler/errorTexts";
import { type RunningSave, runningSaves } from "../errorHandler/runningSaves";
import { isCutOff, isUnanswered } from "../models/requests";
import { services } from "../services";
import { uiInterface } from "../uiInterface";
import { readDevicesAfterRestart } from "./networkRestart";
import type { SaveSpinner } from "./saveSpinners";

/** A write, and the read that checks it. Every draft is one. */
export interface Saveable {
  save(): Promise<unknown>;
  /** Whether the router holds what was written. Rejects while the router cannot be reached. */
  readBack(): Promise<boolean>;
}

export interface SaveSettings {
  /** False: the caller shows something else, such as a progress popup, or nothing. */
  spinner?: SaveSpinner | false;
  /** Runs before each repeat of the read-back: a search for a router that may have moved. */
  findRouter?: (() => unknown) | undefined;
  /** Milliseconds for which the read-back is repeated */
  searchTime?: number | undefined;
}

export interface SaveResult {
  /** `unknown`: the answer was lost, and the router was not found again in time. */
  outcome: "saved" | "refused" | "unknown";
  /** The router accepted the write, but the phone has not got back to it. */
  isCutOff: boolean;
  failure?: Failure | undefined;
  /** What to tell the user of a failure, translated. Empty where the error handler has told it. */
  message: string;
}

const laterTitleDelay = 10_000;
const readBackPause = 3000;

/** Saves under a spinner, and settles a lost answer by reading back. Never rejects. */
export async function runSave(target: Saveable, settings: SaveSettings = {}): Promise<SaveResult> {
  const { spinner = {} } = settings;
  if (!spinner) return settle(target, settings);
  const { title = "", subtext, laterTitle, doneTitle, patience } = spinner;
  const { timeoutDelayWirelessCheck } = vrex.getOptions();
  if (patience) vrex.setOptions({ timeoutDelayWirelessCheck: patience });
  return uiInterface.during({ title: t(title), ...(subtext && { subtext: t(subtext) }) }, async (shown) => {
    const later = laterTitle ? setTimeout(() => shown.update(t(laterTitle)), laterTitleDelay) : undefined;
    const result = await settle(target, settings);
    clearTimeout(later);
    if (patience) vrex.setOptions({ timeoutDelayWirelessCheck });
    if (doneTitle && result.outcome === "saved") shown.finish(t(doneTitle), { autoClose: 5000 });
    return result;
  });
}

async function settle(target: Saveable, settings: SaveSettings): Promise<SaveResult> {
  let isInterrupted = false;
  const interrupt = () => {
    if (isInterrupted) return;
    isInterrupted = true;
    globalEvent.emit("uiInterruptionStarted");
    vrex.getOptions().connectToWiFiNetwork?.(["WirelessInterruption"]);
  };
  const running: RunningSave = { isReported: false, interrupt };
  let outcome: SaveResult["outcome"] = "saved";
  let failure: Failure | undefined;
  let restartsNetwork = false;
  const stopWatching = globalEvent.once("uiInterruptionStarted", () => {
    restartsNetwork = true;
  });
  runningSaves.add(running);
  try {
    await target.save();
  } catch (error) {
    if (isFailure(error)) failure = error;
    else reportFailure("a save failed", error);
    if (isUnanswered(error)) outcome = await readBack(target, settings, interrupt);
    else if (!isCutOff(error)) outcome = "refused";
  }
  runningSaves.delete(running);
  stopWatching();
  if (restartsNetwork && outcome === "saved") readDevicesAfterRestart();
  if (isInterrupted) globalEvent.emit("uiInterruptionFinished");
  const { connectivity } = services();
  // The cloud may have confirmed it to a phone that still needs the new name or password of its Wi-Fi.
  const isBack = outcome !== "unknown" && !isCutOff(failure) && connectivity?.isBehindRouter;
  if (isBack) connectivity.stopRejoining();
  // The connection check was held back during the save. And the read before a write is quiet, also when the router has
  // got another password meanwhile.
  if (outcome === "unknown" || needsSignIn(failure)) new ErrorHandler().receive(failure);
  const message = outcome === "saved" || running.isReported ? "" : messageFor(outcome);
  return { outcome, isCutOff: isCutOff(failure), failure, message };
}

/** The password or token has been refused, so that nothing can be saved before a new sign-in. */
export function needsSignIn(failure: Failure | undefined): boolean {
  const kind = failure && kindOf(errorTexts(failure), failure);
  return kind === "session" || kind === "authentication";
}

const messageFor = (outcome: "refused" | "unknown"): string =>
  outcome === "refused"
    ? t("Your data has not been saved. Please try again.")
    : t("We can't tell whether your changes were saved. Check them when your router is back.");

async function readBack(
  target: Saveable,
  { findRouter, searchTime = 90_000 }: SaveSettings,
  interrupt: () => void,
): Promise<SaveResult["outcome"]> {
  const deadline = Date.now() + searchTime;
  for (let isRepeat = false; Date.now() < deadline; isRepeat = true) {
    try {
      if (isRepeat) await findRouter?.();
      return (await target.readBack()) ? "saved" : "refused";
    } catch {
      interrupt();
      await sleep(readBackPause);
    }
  }
  return "unknown";
}
