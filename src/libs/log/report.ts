import {
  getLastOpPerformed,
  getLatestCombinedLogs,
  getOpInProgress,
  isLastOpFailed,
} from "../../corvex-lib/corvex-util/firmwareUpdate";
import { appVersion } from "../../plugins/app-version";
import { appGitCommitInfo } from "../../plugins/custom-configuration";
import { device } from "../../runtime/device";
import { getActiveView, getLastView } from "../../runtime/screens";
import { local, session } from "../../runtime/store";
import { currentLanguage } from "../../runtime/text/languages";
import { entries, logKeeper, mintLogs, setupHistory } from "./entries";
import { maskField, obscureData, obscureField } from "./mask";

const hostLimit = 5000;

/** The header's fields are added to the given record. */
export async function writeReport(header: Record<string, unknown>, isForHost: boolean): Promise<string> {
  const gitCommitInfo = await appGitCommitInfo();
  const firmwareOperation = getOpInProgress();
  if (firmwareOperation) {
    console.warn(`[FW ${firmwareOperation} still in progress]:\n\n${getLatestCombinedLogs()}`);
  }
  console.log("getAppLog: collecting application logs");
  const kept = entries();

  const fields = {
    mintLogs,
    setupHistory,
    ...phone(gitCommitInfo),
    sessionStorage: session.entries(),
    localStorageFromSetup: Object.fromEntries(
      Object.entries(local.entries()).filter(([key]) => key.includes("setup")),
    ),
    fwUpdateStatus: firmwareStatus(),
  };
  // The caller may send the returned record elsewhere.
  Object.assign(header, JSON.parse(JSON.stringify(fields, maskField)));
  const head = JSON.stringify(header, obscureField, 2);
  console.log("getAppLog: header data", head);

  const report = `${head}\n${kept.map(obscureData).join("\n")}`;
  const native = isForHost ? [] : await nativeLog();
  return report + native.map(obscureData).join("\n\n");
}

/** Of the phone's own record these say nothing to whoever reads the log. */
const untold = new Set(["uuid", "isVirtual", "available", "serial", "os", "uiInterface", "getInfo"]);

function phone(gitCommitInfo: string) {
  const size = (points: number) =>
    devicePixelRatio === 1 ? points : `${points} (${points * devicePixelRatio}px)`;
  const record = Object.entries({ ...window.device, ...device }).filter(([field]) => !untold.has(field));
  return {
    userIdentifier: window.device?.uuid,
    width: size(screen.width),
    height: size(screen.height),
    appVersion: appVersion.text(),
    gitCommitInfo,
    userAgent: navigator.userAgent,
    language: currentLanguage(),
    connectionType: (navigator as { connection?: { type?: string } }).connection?.type,
    lastView: getLastView()?.path ?? "--",
    currentView: getActiveView()?.path ?? "--",
    ...Object.fromEntries(record),
  };
}

function firmwareStatus(): string {
  const operation = getLastOpPerformed();
  if (isLastOpFailed()) return `[FW ${operation} Failure reported]`;
  if (getOpInProgress()) return `[FW ${operation} still in progress]`;
  return operation ? `[FW ${operation} Successful]` : "[No FW Op performed]";
}

/** What the iPhone's host has kept. Without an answer in time the log goes without it. */
function nativeLog(): Promise<string[]> {
  const keeper = logKeeper();
  if (!keeper) return Promise.resolve([]);
  return new Promise((resolve) => {
    const finish = (event?: Event & { logInfo?: string[] }) => {
      clearTimeout(timer);
      document.removeEventListener("getNativeLog", finish);
      resolve(event?.logInfo ?? []);
    };
    const timer = setTimeout(finish, hostLimit);
    document.addEventListener("getNativeLog", finish);
    keeper.receiveWebViewData({ type: "log", key: "get" });
  });
}
