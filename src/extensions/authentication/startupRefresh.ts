import { vrex } from "../../corvex-lib/corvex-vrex";
import { reportFailure } from "../../runtime/failures";
import { globalEvent } from "../../runtime/globalEvent";
import { afterFirstScreen } from "../../runtime/idle";
import type { Sandbox } from "../../runtime/sandbox";
import { getDeviceInfoModel } from "../models/coreModel";
import { devicelist } from "../models/devicelist";
import { guestNetworksCollection } from "../models/guestNetwork";
import { WanSettings } from "../models/WANSettingsModel";
import { radioCollection } from "../models/wireless/radioCollection";
import { checkConnection } from "./connectionCheck";

/** The dashboard, as the refresh after a sign-in needs it */
export interface RefreshedDashboard {
  /** The iPhone's native host shows it, and keeps the router's answers current. */
  readonly hasNativeDashboard: boolean;
  /** The sign-in that opened the dashboard has just read the router. Cleared by the refresh. */
  notCached: boolean;
  /** What is shown is the router's own word, not that of an earlier run. Set by the refresh. */
  updatedFromRouter: boolean;
  /** The devices are up to date. */
  afterSync(): void;
  /** Looks for new firmware, once for a dashboard. */
  startFWUpdate(): void;
}

const cacheRenewalDelay = 5000;

/** Refreshes the dashboard once the user is signed in. */
export async function canUpdateStartupData(sandbox: Sandbox, dashboard: RefreshedDashboard): Promise<void> {
  if (!sandbox.connectivity.loggedIn)
    await new Promise<void>((resolve) => globalEvent.once("login", () => resolve()));
  await updateStartupData(sandbox, dashboard);
}

/**
 * Reads the router's main data once, unless the sign-in has just done so. Resolves when everything is read and the
 * look for firmware has begun, whatever went wrong on the way.
 */
export async function updateStartupData(sandbox: Sandbox, dashboard: RefreshedDashboard): Promise<void> {
  const isFresh = dashboard.notCached && !dashboard.hasNativeDashboard;
  dashboard.notCached = false;
  if (dashboard.hasNativeDashboard) {
    vrex.setOptions({ appCaching: "forceCache" });
    await settled(devicelist.deviceCollection.init("cachedStartup"));
    dashboard.afterSync();
  } else if (isFresh) {
    console.log("Homescreen: no cached data");
    dashboard.updatedFromRouter = true;
    dashboard.afterSync();
    await fixMasterMode(sandbox);
  } else {
    const isRead = await readRouter(sandbox, dashboard);
    checkConnection(sandbox);
    if (isRead) await fixMasterMode(sandbox);
    setTimeout(() => renewCachedRouter(sandbox), cacheRenewalDelay);
  }
  dashboard.startFWUpdate();
}

/** False when a part could not be read; the models tell the user. */
async function readRouter({ connectivity }: Sandbox, dashboard: RefreshedDashboard): Promise<boolean> {
  // What was kept from an earlier run is on the screen by now. From here on only fresh answers count.
  vrex.setOptions({ appCaching: false });
  // A screen that was opened before the sign-in had no route to the router: it reads again.
  if (!connectivity.inErrorState) globalEvent.emit("connectivity:clear");
  // Until it is there, what was kept says which services the router has.
  const info = getDeviceInfoModel
    .fetch({ isQuiet: true })
    .then((answer) => connectivity.setVrexCache(answer as Parameters<typeof connectivity.setVrexCache>[0]));

  // The devices come with the start-up transaction, and that with the WAN settings.
  const list = devicelist.init();
  const devices = devicelist.deviceCollection.init();
  const wan = devices.then(() => WanSettings.fetch());
  const isRead = settled(Promise.all([list, guestNetworksCollection.init(), wan]));
  await Promise.all([settled(info), settled(devices)]);
  dashboard.updatedFromRouter = true;
  dashboard.afterSync();
  // The answers are drawn before the checks that follow begin to load.
  await new Promise<void>(afterFirstScreen);
  return isRead;
}

const settled = (work: Promise<unknown>): Promise<boolean> =>
  work.then(
    () => true,
    () => false,
  );

/** A mesh whose parent takes itself for a child is put right. */
const fixMasterMode = ({ connectivity }: Sandbox): Promise<boolean> =>
  settled(connectivity.fixMasterMode("homescreen"));

function renewCachedRouter({ discoveredRouters }: Sandbox): void {
  discoveredRouters
    .updateCachedDevice()
    .catch((error) => reportFailure("a known router was not renewed", error));
}

/**
 * To be called after every read of the radios: a router that replaces this one gets the same Wi-Fi. The record
 * holds passwords, so it lives where the storage service keeps secrets, and names the router that they belong to.
 */
export function keepRadioSettings({ connectivity, storage }: Sandbox): void {
  const { serialNumber } = connectivity.getCredentials();
  if (!serialNumber) return;
  if (connectivity.isNodesRouter) radioCollection.setDoSplitNodesRadios();
  const radios = radioCollection.map((radio) => ({
    radioID: radio.get("radioID"),
    settings: radio.get("settings"),
  }));
  storage.set("wifi", { serialNumber, radios });
}
