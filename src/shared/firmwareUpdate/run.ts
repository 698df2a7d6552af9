import { isUpdated, update } from "../../corvex-lib/corvex-util/firmwareEngine";
import { getLatestCombinedLogs } from "../../corvex-lib/corvex-util/firmwareUpdate";
import { connectivityMonitor } from "../../corvex-lib/corvex-util/monitors";
import { vrex } from "../../corvex-lib/corvex-vrex";
import { deviceManager } from "../../corvex-lib/device-manager";
import { globalEvent } from "../../runtime/globalEvent";
import type { Sandbox } from "../../runtime/sandbox";
import { sleep } from "../../runtime/sleep";
import { Failure, failureOf } from "../../vrex-js/failure";
import { checkAndPublish, setOffer } from "./check";
import type { ProgressPopup } from "./progressPopup";
import { log } from "./state";

/** `result` tells an update that was followed to its end from one that was found done afterwards. */
export interface Updated {
  result: "updated" | "checkRouterSucceeded";
  hasNewServices: boolean;
}

/** Time for connectivity to change the route, should the phone have changed networks */
const settleTime = 3000;
const rejoinDelay = 35_000;
const longestRecovery = 120_000;
const recoveryInterval = 5000;

/** Takes the router through its update and finds out how it ended. Rejects with the failure. */
export async function runUpdate(sandbox: Sandbox, popup: ProgressPopup): Promise<Updated> {
  const oldServices = vrex.cache.deviceInfo?.services;
  const result = await install(sandbox, popup).then(
    () => "updated" as const,
    (error) => handleFailure(sandbox, popup, failureOf(error)),
  );
  log("info", "Firmware update succeeded:", result);
  popup.showProgress(100);
  globalEvent.emit("dismissherald");
  setOffer({});
  globalEvent.emit("closeHeralds:fwUpdate");

  await sleep(settleTime);
  const info = await vrex
    .send("/core/GetDeviceInfo", {}, { noCaching: true, disablePause: true })
    .catch(() => undefined);
  if (info) sandbox.connectivity.setVrexCache(info);
  return { result, hasNewServices: differ(oldServices, info?.output.services) };
}

/** A list that is not known counts as unchanged. */
function differ(before: string[] | undefined, after: string[] | undefined): boolean {
  if (!before || !after) return false;
  return (
    before.some((service) => !after.includes(service)) || after.some((service) => !before.includes(service))
  );
}

/** The update itself, as an interruption of the whole app */
async function install({ connectivity, device }: Sandbox, popup: ProgressPopup): Promise<void> {
  const { loginType } = connectivity.getCredentials();
  // An Android phone may join another network while the router restarts.
  let needsRejoin = device.os === "android" && connectivity.isBehindRouter;
  globalEvent.emit("uiInterruptionStarted");
  // An account's route may change between the relay and the local network meanwhile.
  const stopListening = globalEvent.on("onResume", () => {
    if (loginType !== "local") connectivity.listenToWiFiChanges();
  });
  vrex.setOptions({ retry: 2, retryDelay: 2000 });
  const nodes = deviceManager.nodes
    .getAll()
    .map(({ deviceID, data }) => [deviceID, data.unit.firmwareVersion]);
  log("info", "Starting the firmware update:", { nodes, loginType, needsRejoin });
  try {
    await update((percent, phase) => {
      popup.showProgress(percent, phase);
      if (phase !== "Rebooting" || !needsRejoin) return;
      needsRejoin = false;
      setTimeout(() => connectivity.reconnectToWiFi().catch(() => {}), rejoinDelay);
    });
    await connectivityMonitor.waitForLine();
  } finally {
    vrex.setOptions({ retry: 0, retryDelay: 0 });
    stopListening();
    globalEvent.emit("uiInterruptionFinished");
  }
}

/** Resolves only if the router turns out to have its update after all. */
async function handleFailure(sandbox: Sandbox, popup: ProgressPopup, failure: Failure) {
  log("error", "Firmware update failed:", failure);
  log("error", "Current FW Update log:", getLatestCombinedLogs());
  if (failure.error === "ConnectivityFailure") {
    if (await checkRouter(sandbox, popup)) return "checkRouterSucceeded" as const;
    throw new Failure("lost", { error: "checkRouterFailed" });
  }
  if (failure.error !== "UpdateOrCheckInProgress") {
    await sleep(settleTime);
    // Some nodes may have their update by now.
    if (await connectivityMonitor.testRouterOnline()) await checkAndPublish();
  }
  throw failure;
}

/** Whether the lost router and its nodes turn up with their update in time. A child may tell of it last. */
function checkRouter({ connectivity, uiInterface }: Sandbox, popup: ProgressPopup): Promise<boolean> {
  const closePopup = () => setTimeout(() => popup.clear(), 2000);
  connectivity.listenToWiFiChangesFn().then(connectivity.onNetworkChange).then(closePopup, closePopup);

  return uiInterface.during("", async () => {
    const end = Date.now() + longestRecovery;
    for (;;) {
      const isLast = Date.now() >= end;
      if (await isUpdated().catch(() => false)) return true;
      if (isLast) return false;
      await sleep(recoveryInterval);
    }
  });
}
