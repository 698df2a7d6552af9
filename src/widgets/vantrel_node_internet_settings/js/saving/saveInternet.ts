import { vrex } from "../../../../corvex-lib/corvex-vrex";
import type { PortId } from "../../../../corvex-lib/corvex-vrex/actions/nodes/setup";
import type { WanType } from "../../../../corvex-lib/corvex-vrex/actions/router";
import { readPort, setPort } from "../../../../extensions/connectivity/nodes";
import { ErrorHandler } from "../../../../extensions/errorHandler/errorHandler";
import { holdPolling } from "../../../../extensions/models/devicelist/polling";
import { connectionTypeModel, lanSettingsModel } from "../../../../extensions/models/routerAdminModel";
import { WanSettings } from "../../../../extensions/models/WANSettingsModel";
import { findRouter } from "../../../../extensions/saving/findRouter";
import { needsSignIn, runSave, type SaveResult } from "../../../../extensions/saving/runSave";
import { globalEvent } from "../../../../runtime/globalEvent";
import { inTime } from "../../../../runtime/inTime";
import type { Sandbox } from "../../../../runtime/sandbox";
import { sleep } from "../../../../runtime/sleep";
import { session } from "../../../../runtime/store";
import { t } from "../../../../runtime/text/translate";
import {
  chooseService,
  safeBrowsingMachine,
  saveService,
} from "../../../../shared/machines/safeBrowsingMachine";
import { failureOf } from "../../../../vrex-js/failure";
import { ProgressPopup } from "./progressPopup";
import { rediscover } from "./rediscover";
import { sharedWanModels, type WanDrafts, WanWrite } from "./wanWrite";

const cableSeconds = 30;
const internetSeconds = 40;
const internetPause = 5000;
const settlingTime = 5000;
const longestReread = 15_000;
const fullBarTime = 3000;

const refused = (
  message = t("Your data has not been saved. Please try again."),
  failure?: SaveResult["failure"],
): SaveResult => ({
  outcome: "refused",
  isCutOff: false,
  failure,
  message,
});

/** The whole save, under its popup. A save that went through has a `message` when the router found no internet. */
export async function saveInternet(sandbox: Sandbox, drafts: WanDrafts): Promise<SaveResult> {
  const type = drafts.wan.get("wanType") as WanType;
  const write = new WanWrite(drafts);
  const popup = new ProgressPopup().open();
  const releasePolling = holdPolling();
  const endInterruption = beginInterruption();
  let unanswered: SaveResult["failure"];
  try {
    const isNewType = type !== WanSettings.get("wanType");
    const cableTrouble = isNewType ? await detectPort(sandbox, type) : undefined;
    if (needsSignIn(cableTrouble?.failure)) unanswered = cableTrouble?.failure;
    if (cableTrouble) return cableTrouble;
    const portBefore = isNewType ? undefined : await followModem(sandbox, type);

    const message = t(
      "Saving changes and restarting. Devices will temporarily disconnect (might be a few minutes)...",
    );
    popup.beginStage({ message, percent: 35 });
    const send = () => runSave(write, { spinner: false, findRouter });
    const result = await (type === "Bridge" && vrex.isFeatureSupported("Node")
      ? withoutFilter(send)
      : send());
    if (result.outcome === "unknown" || needsSignIn(result.failure)) unanswered = result.failure;
    if (result.outcome !== "saved") return result;

    write.commit();
    const warning = result.isCutOff ? "" : await checkInternet(sandbox, popup);
    // While a modem restarts, the only live cable may be a television's.
    if (warning && portBefore !== undefined) await setPort(portBefore).catch(() => {});
    await finish(sandbox, type);
    popup.complete();
    await sleep(fullBarTime);
    return { ...result, message: warning };
  } finally {
    popup.close();
    endInterruption();
    releasePolling();
    // The interruption has held back the connection check, without which nothing looks for the router again.
    if (unanswered) new ErrorHandler().receive(unanswered);
  }
}

/** No offline screen may open over the save, which outlasts the interruptions that its requests announce. */
function beginInterruption(): () => void {
  const begin = () => globalEvent.emit("uiInterruptionStarted");
  const stopRenewing = globalEvent.on("uiInterruptionFinished", begin);
  begin();
  return () => {
    stopRenewing();
    globalEvent.emit("uiInterruptionFinished");
  };
}

/** A Static or PPPoE line needs the node to know which port has the modem. */
const needsPort = (type: WanType): boolean => type === "Static" || type === "PPPoE";

/**
 * For a line whose type stays: the modem may have been moved to another port. A television's cable keeps nobody from
 * saving the provider's new password. Gives the port of before.
 */
async function followModem({ connectivity }: Sandbox, type: WanType): Promise<PortId | undefined> {
  if (!connectivity.isNodesRouter || !needsPort(type)) return undefined;
  const before = await readPort();
  await connectivity.detectAndSetNodesWanPort(0, true).catch(() => {});
  return before;
}

/** Finds the modem for a new type of line. Gives the failure, if there is one. */
async function detectPort({ connectivity }: Sandbox, type: WanType): Promise<SaveResult | undefined> {
  // A single router has one port for it.
  if (!connectivity.isNodesRouter) return undefined;
  try {
    const cables = await connectivity.detectAndSetNodesWanPort(cableSeconds, needsPort(type));
    if (cables === 0)
      return refused(
        t(
          "Make sure one end of the ethernet cable is securely plugged into your node and the other into your modem.",
        ),
      );
    if (cables === 2)
      return refused(
        t(
          "Check that your modem is the only thing connected to your node. Please remove other ethernet cables until we're done with setup.",
        ),
      );
    return undefined;
  } catch (failure) {
    console.log("The modem's port was not detected", failure);
    return refused(undefined, failureOf(failure));
  }
}

/** A bridge has no DNS filter. Both writes cut the connection, so the filter goes first, and back if `send` is refused. */
async function withoutFilter(send: () => Promise<SaveResult>): Promise<SaveResult> {
  try {
    await lanSettingsModel.reread();
  } catch (failure) {
    return refused(undefined, failureOf(failure));
  }
  safeBrowsingMachine.send("UPDATE", lanSettingsModel.draft());
  const { original } = safeBrowsingMachine.context;
  chooseService("off");
  const turnedOff = await saveService();
  if (turnedOff && turnedOff.outcome !== "saved") return turnedOff;

  const result = await send();
  if (result.outcome !== "refused" || !turnedOff) return result;
  chooseService(original);
  if ((await saveService())?.outcome === "saved") return result;
  return refused(
    t("Bridge mode was not turned on, and Safe Browsing may be off now. Please check it and try again."),
  );
}

/** Gives the warning for a router that stays without internet. */
async function checkInternet({ connectivity }: Sandbox, popup: ProgressPopup): Promise<string> {
  popup.beginStage(
    { message: t("Confirming your internet settings..."), percent: 65 },
    { message: t("Checking your internet connection..."), percent: 85, delay: 10_000 },
  );
  try {
    await findInternet(connectivity, internetSeconds);
    globalEvent.emit("connectivity:online", {}, connectivity.lastGood);
    return "";
  } catch {
    globalEvent.emit("connectivity:offline");
    return t("Your settings were saved successfully, but your router did not detect an internet connection.");
  }
}

/** Asks the router until it has internet, and fails when that takes longer. A new line takes a while to come up. */
export const findInternet = (connectivity: Sandbox["connectivity"], seconds: number): Promise<unknown> =>
  connectivity.isNodesRouter
    ? connectivity.pollCheckNodeInternet(seconds)
    : pollWanStatus(connectivity, seconds);

/** For a single router, which does not know the nodes' check */
async function pollWanStatus(connectivity: Sandbox["connectivity"], seconds: number): Promise<void> {
  const end = Date.now() + seconds * 1000;
  for (;;) {
    try {
      // On an iPhone the cache would answer at any age.
      connectionTypeModel.deleteCache();
      await connectivity.getWanStatus();
      return;
    } catch (failure) {
      if (Date.now() >= end) throw failure;
    }
    await sleep(internetPause);
  }
}

/** Finds the router again, and tells the rest of the app. */
async function finish(sandbox: Sandbox, type: WanType): Promise<void> {
  session.set("connectionTypeChange", Date.now());
  connectionTypeModel.set("detectedWANType", type);
  await sleep(settlingTime);
  await rediscover(sandbox, { searches: 5 });
  // The menu learns of bridge mode from the cached status, which the write has dropped.
  const reads = [connectionTypeModel, ...sharedWanModels].map((model) => model.reread());
  await inTime(Promise.all(reads), longestReread).catch((failure) =>
    console.log("The saved settings were not read", failure),
  );
  sandbox.nativeCommunicationsManager.sendToNative("updateInternetSettings");
}
