import { isPlugNPlayModel } from "../../../corvex-lib/corvex-util/nodes";
import { vrex } from "../../../corvex-lib/corvex-vrex";
import { patiently, startTime } from "../../../extensions/authentication/finish";
import { canUpdateStartupData, keepRadioSettings } from "../../../extensions/authentication/startupRefresh";
import { verdictOn } from "../../../extensions/authentication/verdict";
import { isHarmlessRead } from "../../../extensions/errorHandler/reactions";
import { getDeviceInfoModel, healthCheckModulesModel } from "../../../extensions/models/coreModel";
import { devicelist } from "../../../extensions/models/devicelist";
import { timeZoneModel } from "../../../extensions/models/routerAdminModel";
import { radioCollection } from "../../../extensions/models/wireless/radioCollection";
import { debugTimer } from "../../../libs/debugTimer";
import { reportFailure } from "../../../runtime/failures";
import { globalEvent } from "../../../runtime/globalEvent";
import { whenIdle } from "../../../runtime/idle";
import type { Sandbox } from "../../../runtime/sandbox";
import { local } from "../../../runtime/store";
import { decimalText } from "../../../runtime/text/formats";
import { postSetupMachine } from "../../../shared/machines/postSetupMachine";
import { checkSpeedCheckSupported } from "../../../shared/sharedFunctions/nodes";
import { isDSTSupported } from "../../../shared/sharedFunctions/values";
import type { DashboardTile } from "../../../shared/tile";
import { isFailure } from "../../../vrex-js/failure";
import type { Homescreen } from "./homescreen";
import { askForFeedbackIfDue, countLaunch } from "./launches";

/** Connects the dashboard, which is drawn by now, with the models, and has the router's data read once. */
export async function goLive(dashboard: Homescreen): Promise<void> {
  debugTimer("app: onDeviceReady to homescreen");
  debugTimer("app: timing start to dashboard");
  const { sandbox } = dashboard;
  const { connectivity, storage, util } = sandbox;
  const { loginType, networkId } = connectivity.getCredentials();
  sandbox.nativeCommunicationsManager.sendStatusToNative("dashboardLoaded");
  globalEvent.emit("preload", "vantrel_menu");
  storage.set("eula", { seen: true });
  countLaunch();
  util.keyboard.disableScroll();
  // A setup that replaces the router offers to remove its network. That of an earlier sign-in may be another home's.
  if (networkId) local.set("nid", networkId);
  else local.remove("nid");
  devicelist.deviceCollection.on("collectionSync", dashboard.afterSync);
  devicelist.deviceCollection.on("collectionSync", followNewChildren);
  followNewChildren();
  radioCollection.on("collectionSync", () => {
    if (radioCollection.isRead) keepRadioSettings(sandbox);
    dashboard.afterSync();
  });
  // Until the router has been read, the menu goes by what was kept of its speed check.
  const isKept = healthCheckModulesModel.readAction in vrex.cache.data;
  if (isKept && !healthCheckModulesModel.isRead) void healthCheckModulesModel.fetch();
  await canUpdateStartupData(sandbox, dashboard);
  dashboard.refresh();
  handleDeviceInfo();
  if (checkSpeedCheckSupported() !== "external") globalEvent.emit("preload", "vantrel_nodes_speed_test");
  // The first use of `Intl` takes a slow phone 100 ms: better now than while a screen with dates slides in.
  whenIdle(() => decimalText(0, 0));
  globalEvent.emit("afterTransactionFinish");
  if (loginType === "cloud") await Promise.all([checkAccount(sandbox), askForFeedbackIfDue(dashboard)]);
}

/** A router that has just started refuses some reads for a while. The user hears only of one that it goes on refusing. */
export async function readTile(dashboard: Homescreen, tile: DashboardTile): Promise<void> {
  const { authentication, connectivity } = dashboard.sandbox;
  const read = async () => {
    if (dashboard.isOpen) await tile.fetch?.();
  };
  try {
    await patiently(authentication, read, startTime);
  } catch (error) {
    if (!isFailure(error)) reportFailure("a tile could not be refreshed", error);
    else if (error.kind === "refused" && verdictOn(error) === "unknown" && !isHarmlessRead(error))
      connectivity.openConnectivityPopup("failedReadPopup");
  }
}

function followNewChildren(): void {
  if (devicelist.deviceCollection.length > 0) postSetupMachine.send("START");
}

/** A setup that replaces this router asks for its model. */
function handleDeviceInfo(): void {
  const modelNumber = getDeviceInfoModel.get("modelNumber");
  if (!modelNumber) return;
  local.set("mn", modelNumber);
  if (!isPlugNPlayModel(modelNumber)) return;
  // Nobody waits for the answer; the router is told again at the next start.
  vrex.send("/nodes/setup/SetUserAcknowledgedAutoConfiguration").catch(() => {});
}

/** An account whose address nobody has confirmed ends after two days. */
async function checkAccount({ connectivity }: Sandbox): Promise<void> {
  const { accountStatus } = await import("../../../extensions/models/account");
  const { username } = connectivity.getCredentials();
  if (!username) return;
  accountStatus.set("username", username);
  // The model tells the user of a failure.
  await accountStatus.fetch().catch(() => {});
  const isPending = () => accountStatus.get("account.status") === "ACTIVE_VERIFICATION_PENDING";
  if (!isPending()) return;
  globalEvent.emit("heralds:validateAccount");
  const lookAgain = async () => {
    await accountStatus.fetch({ isQuiet: true }).catch(() => {});
    if (isPending()) return;
    for (const stop of stops) stop();
    globalEvent.emit("closeHeralds:validateAccount");
  };
  // The mail may have been read elsewhere.
  const stops = (["onResume", "navigate:dashboard"] as const).map((event) =>
    globalEvent.on(event, lookAgain),
  );
}

/** On each arrival on the dashboard. A setup may have stopped the polling. */
export function keepFollowing(sandbox: Sandbox): void {
  devicelist.startPolling();
  logTimeZoneInfo(sandbox);
}

/** Schedules go by the router's clock; people whose phone has another one ask why. */
function logTimeZoneInfo({ mintReport }: Sandbox): void {
  const { timeZoneID, currentTime, supportedTimeZones, autoAdjustForDST } = timeZoneModel.attributes;
  const zone = supportedTimeZones.find((supported) => supported.timeZoneID === timeZoneID);
  const now = new Date();
  mintReport.logEvent("Time Zone Info:", {
    browserInfo: {
      // The name of the phone's zone would cost a slow phone a tenth of a second.
      browserDateAndTZ: `${now.toISOString()}, ${-now.getTimezoneOffset()} minutes ahead`,
      browserLocaleObservesDST: isDSTSupported(),
    },
    routerInfo: {
      currentTime,
      ...(zone && { timeZoneID, autoAdjustForDTS: autoAdjustForDST, location: zone.description }),
    },
  });
}
