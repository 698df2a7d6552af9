import { host } from "../../runtime/device";
import { globalEvent } from "../../runtime/globalEvent";
import { drawAfresh, getActiveView } from "../../runtime/screens";
import { session } from "../../runtime/store";
import { markup, t } from "../../runtime/text/translate";
import { services } from "../services";
import { type ErrorKind, hostRecords, kindOf } from "./classify";
import type { ErrorHandler, FailureResponse } from "./errorHandler";
import { errorTexts, firstError, isFailedTransaction, isHarmless, isWrite } from "./errorTexts";
import { findMark, repairTransaction } from "./repair";
import { markReported } from "./runningSaves";

const isSetup = () => services().connectivity?.isSetup === true;

const report = (name: string, errors: readonly string[]) =>
  services().mintReport?.logEvent(`ErrorHandler: ${name}:${JSON.stringify(errors)}`);

/**
 * Reacts to a failure for which its source has no message of its own. Gives the repeated run when it
 * mended a transaction.
 */
export function handleError(handler: ErrorHandler): Promise<unknown> | undefined {
  const { errors, resp } = handler;
  for (const record of hostRecords(errors)) host()?.receiveWebViewData({ ...record });
  const kind = kindOf(errors, resp);
  if (!kind) return reactToRefusal(handler);
  if (kind !== "session") report(reportNames[kind], errors);
  reactions[kind]();
  return undefined;
}

const reportNames = {
  wan: "WanCommunication",
  cloud: "Cloud",
  authentication: "Authentication",
  reachability: "Reachability",
} as const;

const reactions: Readonly<Record<ErrorKind, () => void>> = {
  session: doubtSignIn,
  wan: checkConnection,
  cloud: checkConnection,
  authentication: doubtSignIn,
  reachability: () => {
    if (!isSetup()) services().connectivity?.failureToCommunicate?.();
  },
};

/** Finds out whether the router or the internet is offline, and shows it. */
function checkConnection(): void {
  // A request can fail before the machine is there.
  if (!isSetup())
    void services()
      .connectivity?.loadIceMachine?.()
      .then(({ service }) => service.send("START"));
}

const doubtPause = 50_000;
let doubtedAt = Number.NEGATIVE_INFINITY;

/** Many requests fail at once when a password has changed. */
function doubtSignIn(): void {
  if (Date.now() - doubtedAt < doubtPause) return;
  doubtedAt = Date.now();
  services().connectivity?.failUnknownSession();
}

function reactToRefusal(handler: ErrorHandler): Promise<unknown> | undefined {
  const { errors, resp, params } = handler;
  const isTransaction = isFailedTransaction(resp);
  const mark = findMark(errors, isTransaction);
  if (mark?.type === "unknownAction" && restartOnce()) return undefined;
  if (mark && isTransaction && params.run) return repairTransaction(mark, params.run);
  // A failed read does no harm yet; a failed save must be reported.
  const isSilent = mark !== undefined && !isWrite(params.method);
  if (!isSilent && !isSetup()) reactByName(handler);
  return undefined;
}

/** Whether members of a transaction were refused for a reason of their own, about which nothing can be done. */
export function isOwnRefusal(failure: FailureResponse): boolean {
  const errors = errorTexts(failure);
  const hasReaction = kindOf(errors, failure) ?? findMark(errors, true) ?? reactionTo(errors);
  return isFailedTransaction(failure) && !hasReaction;
}

/** Whether a refused read does no harm, so that the user need not hear of it. */
export const isHarmlessRead = (failure: FailureResponse): boolean =>
  isHarmless(failure) || findMark(errorTexts(failure), false) !== undefined;

const restartedKey = "restartedForUnknownAction";

/**
 * What is kept of the router's services may be out of date: forget it and start anew. A router that still does
 * not know the action after that will not learn it, so this happens once in a session.
 */
function restartOnce(): boolean {
  if (session.get(restartedKey)) return false;
  session.set(restartedKey, "true");
  // Where the mark cannot be stored, the app would restart for ever.
  if (!session.isLasting(restartedKey)) return false;
  const { connectivity } = services();
  connectivity?.clearCache?.();
  connectivity?.deleteRouterCache?.();
  globalEvent.emit("restartApp");
  return true;
}

function reactionTo(errors: readonly string[]): ((handler: ErrorHandler) => void) | undefined {
  const name = firstError(errors) ?? "";
  return byName[name.charAt(0).toUpperCase() + name.slice(1)];
}

function reactByName(handler: ErrorHandler): void {
  const react = reactionTo(handler.errors);
  if (react) report("General", handler.errors);
  (react ?? showUnexpected)(handler);
}

const byName: Readonly<Record<string, (handler: ErrorHandler) => void>> = {
  ErrorDeviceNotInMasterMode: () => {
    const drawAgain = () => {
      const screen = getActiveView()?.view;
      if (screen) drawAfresh(screen);
    };
    // When it can't be fixed, the service has said so.
    services()
      .connectivity?.fixMasterMode?.("errorHandler")
      .then(drawAgain, () => {});
  },
  ErrorReachability: reactions.reachability,
  Timeout: async (handler) => {
    const result = await services().connectivity?.checkEnvMismatch?.();
    if (!result || result.match) return;
    handler.openError(
      t("Environment mismatch"),
      markup("You are trying to connect to {0}, but your router is pointing to {1}.", [
        result.appEnv,
        result.gatewayEnvironment,
      ]),
    );
  },
};

function showUnexpected({ errors, params: { url, method, source } }: ErrorHandler): void {
  services().mintReport?.logEvent("ErrorHandler: Unexpected Error", { errors, url, method, source });
  // The banner of a form is enough, and a screen that repeats its reads tells of them itself.
  const screen = getActiveView()?.view as { tellsFailedSave?: boolean; repeatsReads?: boolean } | undefined;
  if (isWrite(method) ? screen?.tellsFailedSave : screen?.repeatsReads) return;
  if (isWrite(method)) markReported();
  const popup = isWrite(method) ? "unexpectedErrorPopup" : "failedReadPopup";
  services().connectivity?.openConnectivityPopup?.(popup);
}
