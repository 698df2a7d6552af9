import * as v from "valibot";
import { vrex } from "../../../../corvex-lib/corvex-vrex";
import type { UserCredentials } from "../../../../extensions/connectivity/credentials";
import { nodeSettings } from "../../../../extensions/models/wireless/nodeSettings";
import { radioCollection } from "../../../../extensions/models/wireless/radioCollection";
import { generateUUID } from "../../../../extensions/utils/shared";
import { globalEvent } from "../../../../runtime/globalEvent";
import { inTime } from "../../../../runtime/inTime";
import type { Parts } from "../../../../runtime/machine";
import { navigate } from "../../../../runtime/navigate";
import { shown } from "../../../../runtime/screens";
import { local } from "../../../../runtime/store";
import { t } from "../../../../runtime/text/translate";
import { isFailure } from "../../../../vrex-js/failure";
import { closeBluetoothConnection } from "../../bluetoothSendMachine";
import { setupMachine } from "../../setupMachine";
import { splunkMachineLogging } from "../../splunkMachineLogging";
import { readAccountNetworks } from "../accountNetworks";
import type { SetupContext } from "../context";
import { freshSetupContext, type StoredWifi } from "../context";
import type { SetupEvent } from "../events";
import { findOnWifi } from "../reach";
import { loadSetup } from "../saved";

const StoredRadios = v.object({
  serialNumber: v.string(),
  radios: v.array(v.object({ radioID: v.string(), settings: v.object({ ssid: v.string() }) })),
});
const longestSignIn = 40_000;

function setupTypeOf({ isAddingNodes, legacyRouterSetupOnly, upgradeNetwork }: SetupContext): string {
  if (isAddingNodes) return "Child";
  if (legacyRouterSetupOnly) return "Legacy";
  return upgradeNetwork ? "Upgrade" : "Parent";
}

/** What is kept of the Wi-Fi of the replaced router. The phone's last user may have left that of another home. */
async function replacedWifi({ nid }: SetupContext): Promise<StoredWifi | undefined> {
  const { connectivity, storage } = setupMachine.sandbox;
  const stored = await storage.get("wifi", StoredRadios).catch(() => undefined);
  let { networkId, serialNumber } = connectivity.getCredentials();
  if (nid && nid !== networkId) {
    const networks = await readAccountNetworks().catch(() => []);
    serialNumber = networks.find((network) => network.networkId === nid)?.routerSerialNumber;
  }
  return stored?.serialNumber === serialNumber ? (stored as StoredWifi | undefined) : undefined;
}

async function enter(context: SetupContext): Promise<void> {
  const { sandbox } = setupMachine;
  globalEvent.emit("setupStarted");
  sandbox.sharedModels.devicelist?.stopPolling();
  splunkMachineLogging.startTimer();
  context.setupType ??= setupTypeOf(context);
  context.setupUUID ??= generateUUID();
  const { modelNumber, hardwareVersion } = sandbox.productConfig;
  context.productBefore = { modelNumber, hardwareVersion };

  if (context.isAddingNodes) {
    // The sign-in stays as it is: setup mode would delete the password of a local one.
    const { serialNumber, modelNumber, hardwareVersion, services } = vrex.cache.deviceInfo ?? {};
    const ssid = radioCollection.at(0)?.get("settings.ssid");
    context.parent ??= { serialNumber, modelNumber, hardwareVersion, services, ssid };
    context.device.fromDashboard = context.fromDashboard;
  } else {
    context.nid ??= sandbox.connectivity.getCredentials().networkId ?? local.get("nid") ?? undefined;
    if (context.upgradeNetwork) context.storedWifi = await replacedWifi(context);
    await sandbox.setupConnectivity.enterSetupMode(sandbox);
  }
  await sandbox.connectivity.checkIfBehindRouter();
}

/** The token may have expired while the app was closed. A failure shows when the parent is asked. */
async function signInAgain({ loginType, adminPassword }: UserCredentials): Promise<void> {
  const { authentication, connectivity } = setupMachine.sandbox;
  if (loginType === "local") authentication.setLoggedIn("local");
  if (loginType !== "cloud") return;
  await inTime(authentication.cloudLogin(connectivity.getCredentials(), true), longestSignIn).catch(() => {});
  // A sign-in to the account drops the node's password.
  await connectivity.setCredentials({ adminPassword });
}

/** The screens that start a setup clear nothing, so a cancelled upgrade must not make the next setup one. */
function exit(context: SetupContext): void {
  void closeBluetoothConnection();
  splunkMachineLogging.stopTimer();
  globalEvent.emit("setupFinished");
  globalEvent.emit("setupShowErrorMessages");
  globalEvent.emit("CONNECTEDTOSETUPROUTER");
  void setupMachine.sandbox.connectivity.checkIfBehindRouter();
  setupMachine.event.emit("exitSetup");
  const cleared = Object.fromEntries(Object.keys(context).map((name) => [name, undefined]));
  Object.assign(context, cleared, freshSetupContext());
}

export const entering = {
  actions: {
    takeScreens: () => setupMachine.event.emit("enterSetup"),
    /** The router widget then returns to the screen from which setup was entered. */
    markBackStep: () => globalEvent.emit("backButton"),
    exit,
    openSignIn: () => {
      if (setupMachine.sandbox.authentication.loggedIn) navigate("vantrel_homescreen", { replace: true });
      else if (!shown.path.startsWith("vantrel_login")) navigate("vantrel_login/login2", { replace: true });
    },
    dropSavedSetup: () => setupMachine.dropSavedSetup(),
    dropOriginalCredentials: () => setupMachine.sandbox.connectivity.dropOriginalCredentials(),
    quitResume: (context) => {
      setupMachine.dropSavedSetup();
      setupMachine.event.emit("QUITRESUME");
      exit(context);
    },
    tellParentUnreached: () =>
      void setupMachine.sandbox.dialog.alert({
        title: t("We can't reach your router"),
        message: t("Please try again."),
        buttonLabels: { cancel: t("OK") },
      }),
    restartApp: () => globalEvent.emit("restartApp"),
  },

  guards: {
    isRunning: (_context, _data, machine) => machine.currentState !== "idle",
    isBehindConfiguredDevice: () => setupMachine.guard("isBehindConfiguredDevice"),
    isLost: (_, error: unknown) => isFailure(error) && error.kind === "lost",
  },

  requests: {
    enter,

    restore: async (context) => {
      const credentials = await loadSetup(context);
      const { resumeAt, parent } = context;
      // Until the saved credentials are in place, a save would overwrite them.
      context.resumeAt = undefined;
      await enter(context);
      await setupMachine.sandbox.connectivity.replaceCredentials(credentials);
      await signInAgain(credentials);
      context.resumeAt = resumeAt;
      nodeSettings.set({ ssid: parent?.ssid ?? "", passphrase: parent?.passphrase ?? "" });
      const { productConfig, nativeCommunicationsManager } = setupMachine.sandbox;
      productConfig.init(parent?.modelNumber, parent?.hardwareVersion);
      nativeCommunicationsManager.sendStatusToNative("setupResumed");
    },

    /** Also gives back the texts and pictures of the router in use. Who adds a node has kept the sign-in all the time. */
    restoreCredentials: async ({ isAddingNodes, productBefore }) => {
      const { connectivity, productConfig } = setupMachine.sandbox;
      if (productBefore?.modelNumber)
        productConfig.init(productBefore.modelNumber, productBefore.hardwareVersion);
      return !isAddingNodes && connectivity.restoreCredentials();
    },

    /** False for one that heads a mesh, nothing without a router */
    findLegacyRouter: async () => {
      const router = await findOnWifi();
      return router && !router.info.isNodes;
    },
  },
} satisfies Parts<SetupContext, SetupEvent>;
