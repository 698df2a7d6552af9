/*
 * Links the web app with the iOS host in both directions. Document events raised by the host
 * become calls on the sandbox's services, and the outgoing methods pass short texts or objects to
 * the bridge that host() returns. Services are read from the sandbox when an event arrives, not
 * when the manager is built. The state kept here is how the next setup starts: launchSetup may set
 * it, and the first answer of the setup machine uses it up.
 */
import { debugTimer } from "../libs/debugTimer";
import { listenToHost } from "../plugins/hostEvents";
import type { Application } from "../runtime/application";
import { host } from "../runtime/device";
import { globalEvent } from "../runtime/globalEvent";
import type { HostBridge } from "../runtime/globals";
import { navigate } from "../runtime/navigate";
import type { Sandbox } from "../runtime/sandbox";
import { manager } from "../runtime/screens";
import { local } from "../runtime/store";
import { setupMachine } from "../shared/machines/setupMachine";
import type { UserCredentials } from "./connectivity/credentials";

declare module "../runtime/sandbox" {
  interface Sandbox {
    nativeCommunicationsManager: NativeCommunicationsManager;
  }
}

/** What the host sends with its events: fields of the event object itself. */
interface HostEvents {
  /**
   * The keys come from the same list that pick reads, so a field added to the list is demanded
   * here and copied there.
   */
  showCloudLoginDashboard: Record<(typeof cloudFields)[number], string>;
  showLocalLoginDashboard: Record<(typeof localFields)[number], string> & { ip?: string };
  Setup: object;
  LocalLogout: object;
  RestartNimbra: { networkId: string; serialNumber: string };
  TroubleShootNodes: object;
  troubleshootOfflineNetworks: { friendlyName: string; model: string; networkId: string };
}

const cloudFields = [
  ...(["username", "password", "clientId", "token", "refresh_token"] as const),
  ...(["serialNumber", "networkId"] as const),
];
const localFields = ["serialNumber", "adminPassword", "routerFriendlyName"] as const;

const setupWidget = "vantrel_nodes_setup";

/**
 * The web part's side of the iOS native host. Without a host every message to it is silent. Operations are bound,
 * so they can be handed out as listeners.
 */
class NativeCommunicationsManager {
  readonly #sandbox: Sandbox;
  /** How the host's setup begins, when none is to be resumed. */
  #setupStart: "START" | "LEGACY" = "START";

  constructor(sandbox: Sandbox) {
    this.#sandbox = sandbox;
  }

  listen(): void {
    // The mapped type demands a listener for each event in HostEvents, so an event added there
    // does not compile until it is handled here.
    const listeners: { [Name in keyof HostEvents]: (event: HostEvents[Name]) => void } = {
      showCloudLoginDashboard: this.cloudLogin,
      showLocalLoginDashboard: this.adminLogin,
      Setup: this.launchSetup,
      LocalLogout: this.localLogout,
      RestartNimbra: this.switchNetwork,
      TroubleShootNodes: this.openTroubleshooting,
      troubleshootOfflineNetworks: this.troubleshootNetwork,
    };
    for (const [name, listener] of Object.entries(listeners)) {
      // The cast is needed because the DOM's listener type knows nothing of the fields that the
      // host puts on the event object.
      document.addEventListener(name, listener as unknown as EventListener);
    }
  }

  /** The host's version as it says it, also "0"; false where there is no host. */
  readonly getVersion = (): string | false => (host() && local.get("nativeVersion")) || false;

  readonly sendToNative = (action: string): void => host()?.manageWebview(action);
  readonly showWebview = (): void => this.sendToNative("show");
  readonly hideWebview = (): void => this.sendToNative("hide");
  readonly sendStatusToNative = (status: string): void => host()?.webViewStatusListener(status);
  readonly sendInfoToNative = (message: Record<string, unknown>): void => host()?.receiveWebViewData(message);
  readonly navigateToNativeScreen = (navigation: Parameters<HostBridge["navigateNativeView"]>[0]): void =>
    host()?.navigateNativeView(navigation);
  readonly clearNativeCacheData = (): void => host()?.clearWebViewData("clearCache");
  readonly clearWebViewNavigation = (): void => host()?.clearWebViewData("clearNavigation");
  readonly clearAndHideWebview = (): void => host()?.clearWebViewData("clearWebViewPath");
  readonly clearCredentials = (): void => host()?.clearWebViewData("clearCredentials");

  readonly clearHeldSpinner = (): void => this.#sandbox.uiInterface.hideSpinner();

  readonly localLogout = (): void => void this.#sandbox.authentication.logout();

  readonly openTroubleshooting = (): void => this.#sandbox.connectivity.openTroubleshooting();

  /**
   * Does nothing until the machine has been loaded, whereas troubleshootNetwork loads it first.
   */
  readonly triggerInternetConnectionCheck = (): void =>
    this.#sandbox.connectivity.iceMachine?.service.send("START");

  readonly cloudLogin = (event: HostEvents["showCloudLoginDashboard"]): Promise<void> => {
    debugTimer("nativeStartupComplete");
    return this.#signIn({ ...pick(event, cloudFields), loginType: "cloud" });
  };

  readonly adminLogin = (event: HostEvents["showLocalLoginDashboard"]): Promise<void> =>
    this.#signIn({ ...pick(event, localFields), loginType: "local" }, event.ip);

  /** The host has begun a setup. It may say so again before the setup machine has answered. */
  readonly launchSetup = (): void => {
    this.clearNativeCacheData();
    globalEvent.emit("finishStartup");
    // The stored page is removed below, so it counts for one setup. If the host calls again before
    // the machine answers, the entry is gone but the field still says LEGACY, which is why no else
    // branch puts it back to START.
    if (local.get("nativeSetupPage") === "legacy") this.#setupStart = "LEGACY";
    local.remove("nativeSetupPage");
    setupMachine.event.once("SETUPCOMPLETE", this.#reportSetup);
    // Both answers have their listeners before DISCOVER is sent, so even one that is given at once
    // is heard.
    setupMachine.event.on("READY", this.#onReady);
    setupMachine.event.on("DEFAULT", this.#onDefault);
    setupMachine.send("DISCOVER");
  };

  readonly switchNetwork = async ({
    networkId,
    serialNumber,
  }: HostEvents["RestartNimbra"]): Promise<void> => {
    // The restart waits for the new credentials; if setting them fails, no restart is requested.
    await this.#sandbox.connectivity.setCredentials({ networkId, serialNumber });
    globalEvent.emit("restartApp");
  };

  /** The host may ask before the machine has loaded. */
  readonly troubleshootNetwork = async (event: HostEvents["troubleshootOfflineNetworks"]): Promise<void> => {
    const device = { routerName: event.friendlyName, modelNumber: event.model };
    const machine = await this.#sandbox.connectivity.loadIceMachine();
    machine.troubleshoot(event.networkId, device);
    this.showWebview();
  };

  /** Shows the screen on which the host's setup goes on in the web view. */
  readonly startNimbraSetup = async (methodToCall?: string): Promise<void> => {
    await this.#sandbox.connectivity.setCommunicationType();
    // Anything but the one known local name, undefined included, becomes startNimbra, so no other
    // text reaches the page.
    const method = methodToCall === "startLocalNimbraSetup" ? methodToCall : "startNimbra";
    if (!manager.has(setupWidget)) await loaded(setupWidget);
    this.showWebview();
    navigate("vantrel_login/nativeSetup", { methodToCall: method });
  };

  readonly #reportSetup = () => this.sendStatusToNative("setupCompleted");

  readonly #onReady = () => {
    this.#endWait();
    setTimeout(() => this.sendToNative("hideSetupSpinner"), 500);
  };

  /**
   * The argument is worked out before the call, so both listeners are already off when the machine
   * receives the start.
   */
  readonly #onDefault = () => setupMachine.send(this.#endWait());

  /** `READY` and `DEFAULT` answer one request: the first to come removes both listeners. */
  #endWait(): "START" | "LEGACY" {
    // Copied before the reset: with LEGACY set, the caller gets LEGACY and the next setup begins
    // from START again.
    const start = this.#setupStart;
    this.#setupStart = "START";
    setupMachine.event.off("READY", this.#onReady);
    setupMachine.event.off("DEFAULT", this.#onDefault);
    return start;
  }

  /** The host has checked these credentials. A search that fails does not keep the user out. */
  async #signIn(credentials: UserCredentials, ip?: string): Promise<void> {
    // Just the login type is logged, because the credentials may hold a password or tokens.
    console.log("the host hands over a sign-in:", credentials.loginType);
    const { connectivity, discoveredRouters, authentication } = this.#sandbox;
    connectivity.dropOriginalCredentials();
    // fromNative comes last, so no field of the credentials can override it. The search below
    // starts without waiting for this promise.
    void connectivity.setCredentials({ ...credentials, fromNative: true });
    await discoveredRouters.search().catch(() => {});
    // Cloud sign-ins pass no address. A given one is set once the search has ended, even if it
    // failed, and before authorize runs.
    if (ip) discoveredRouters.setLocal(ip);
    await authentication.authorize();
  }
}

/**
 * Copies just the listed fields, since a DOM event also carries properties of its own, such as its
 * type and target. A field the host left out still gets its key, with undefined as the value.
 */
function pick<Key extends string>(event: Record<Key, string>, keys: readonly Key[]): UserCredentials {
  return Object.fromEntries(keys.map((key) => [key, event[key]]));
}

function loaded(widget: string): Promise<void> {
  return new Promise((resolve) => {
    const stop = globalEvent.on("router:loaded", (one) => {
      // Other widgets report through the same event, so theirs are passed over. There is no time
      // limit: the caller waits until the event for this widget comes.
      if (one.widget !== widget) return;
      stop();
      resolve();
    });
    // Emitted after the listener is set, so a widget that loads at once is not missed.
    globalEvent.emit("preload", widget);
  });
}

export const nativeCommunicationsManager = {
  initialize(app: Application): void {
    app.sandbox.nativeCommunicationsManager = new NativeCommunicationsManager(app.sandbox);
    app.sandbox.nativeCommunicationsManager.listen();
    listenToHost();
    console.log("NativeCommunicationsManager is loaded");
  },
};
