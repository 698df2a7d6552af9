import { vrex } from "../../corvex-lib/corvex-vrex";
import type { DeviceInfo } from "../../corvex-lib/corvex-vrex/actions/core";
import type { WanStatus } from "../../corvex-lib/corvex-vrex/actions/router";
import type { KeptAnswer } from "../../corvex-lib/corvex-vrex/cache";
import { networkInformation } from "../../plugins/network-information";
import { hasNetworkManager, networkManager } from "../../plugins/network-manager";
import type { Application } from "../../runtime/application";
import { afterFirstScreen, whenIdle } from "../../runtime/idle";
import type { IceMachine } from "../../shared/machines/iceMachine";
import type { DiscoveredRouter, PhoneConnection } from "../discoveredRouters/discoveredRouters";
import { interruptSaves } from "../errorHandler/runningSaves";
import { network } from "../utils/shared";
import type { HostCredentials, UserCredentials } from "./credentials";
import { LazyOperations } from "./lazyOperations";
import { deferRestart, listenAlways, listenInFront } from "./listening";
import { checkConnectivity, loadIceMachine } from "./monitor";
import type { LastGood } from "./state";

declare module "../../runtime/sandbox" {
  interface Sandbox {
    connectivity: Connectivity;
  }
}

declare global {
  interface Window {
    testConnectivity?: Connectivity;
  }
}

const deviceInfo = "/core/GetDeviceInfo";

/**
 * How the app reaches its router, and whether it can.
 *
 * This class holds the sign-in (`credentials`), the route of requests (`routing`) and the connection's known state.
 * The internet-connection machine (`monitor`) diagnoses a lost connection. The rest loads lazily
 * (`lazyOperations`):
 *
 * - `tracker`: the local router, the phone's Wi-Fi, network changes and rejoining
 * - `overlays`: error overlays for what cannot be reached
 * - `leaving`: log-out and restart of the app
 * - `surroundings`, `nodes`: checks that a setup needs
 *
 * Operations are bound, so they can be passed as listeners.
 */
export class Connectivity extends LazyOperations {
  iceMachine: IceMachine | undefined;
  /** How the user is signed in. A setup sets plain `true`. */
  loggedIn: "local" | "cloud" | boolean = false;
  hasResumed = false;
  /** The device list is polled. */
  connectivityMonitorStarted = false;
  /** The cloud is of no use for now: menus offer nothing that needs it. */
  blockCloud = false;
  #hasStarted = false;
  #isWatching = false;
  #monitor: Promise<IceMachine> | undefined;
  #endDeferral: (() => void) | undefined;
  #stopListening: (() => void) | undefined;

  // Lifecycle

  /** Called once, after all services are installed. */
  readonly init = (): void => {
    vrex.setOptions({ callUUID: String(network.id) });
    listenAlways(this.state, this);
    // A quick refusal of the stored sign-in may come before the first screen.
    this.#endDeferral = deferRestart(this);
    this.hasResumed = true;
    void this.setNavigatorConnectionType();
  };

  get appHasStarted(): boolean {
    return this.#hasStarted;
  }
  set appHasStarted(hasStarted: boolean) {
    this.#hasStarted = hasStarted;
    this.startListeners();
  }

  /** Takes effect once, when the first screen is shown; earlier and later calls do nothing. */
  readonly startListeners = (): void => {
    if (!this.#hasStarted || this.#isWatching) return;
    this.#isWatching = true;
    this.startListening();
    const watch = () => {
      this.listenToWiFiChanges();
      whenIdle(() => void this.loadIceMachine());
    };
    afterFirstScreen(watch);
  };

  /** Loads the internet-connection machine, once. */
  readonly loadIceMachine = (): Promise<IceMachine> => {
    this.#monitor ??= loadIceMachine(this.state).then((machine) => {
      this.iceMachine = machine;
      return machine;
    });
    return this.#monitor;
  };

  /** Subscribes to the events that matter only while the app is in the foreground. */
  readonly startListening = (): void => {
    if (this.#stopListening) console.warn("Global events are on already");
    else this.#stopListening = listenInFront(this);
    this.#endDeferral?.();
    this.#endDeferral = undefined;
  };
  readonly stopListening = (): void => {
    if (!this.#stopListening) console.warn("Global events are off already");
    else this.#endDeferral = deferRestart(this);
    this.#stopListening?.();
    this.#stopListening = undefined;
  };
  get isListening(): boolean {
    return this.#stopListening !== undefined;
  }

  readonly onPause = (): void => {
    if (!this.isSetup) this.hasResumed = false;
    this.tracker.run((tracker) => tracker.pause());
  };
  readonly onResume = (options: { isEditing?: boolean } = {}): void =>
    this.tracker.run((tracker) => tracker.resume(options));

  get isSetup(): boolean {
    return this.state.isSetup;
  }

  // The sign-in

  readonly getCredentials = (): UserCredentials => this.state.credentials.record;
  readonly setCredentials = (fields?: UserCredentials): Promise<void> => this.state.credentials.merge(fields);
  readonly deleteCredential = (name: keyof UserCredentials): void => this.state.credentials.remove(name);
  readonly clearCredentials = (): void => this.state.credentials.clear();
  readonly replaceCredentials = (credentials: UserCredentials): Promise<void> =>
    this.state.credentials.replace(credentials);
  /** A setup sets the sign-in aside. Whoever leaves it gets that back; a newer sign-in drops it. */
  readonly setCredentialsAside = (): Promise<void> => this.state.credentials.setAside();
  readonly restoreCredentials = (): Promise<boolean> => this.state.credentials.restore();
  readonly dropOriginalCredentials = (): void => this.state.credentials.dropOriginal();
  readonly getExistingCredentials = (): Promise<UserCredentials | undefined> => this.state.credentials.load();
  readonly setCredentialsFromNative = (event: HostCredentials): void => {
    this.state.credentials.takeFromHost(event);
    this.routing.decide();
  };
  /** Rejects when there are no credentials to sign in with. */
  readonly checkConnectivity = (): Promise<void> => checkConnectivity(this.state);
  /** After a sign-in: starts polling the device list, and tracks what the models read. */
  readonly followModels = (): void => {
    this.startConnectivityListener();
    this.tracker.run((tracker) => tracker.followModels());
  };
  readonly startConnectivityListener = (): void => {
    this.connectivityMonitorStarted = true;
  };

  // Routing

  /** Decides the route again. */
  readonly checkIfBehindRouter = async (): Promise<void> => this.routing.decide();
  readonly setToLocal = async (): Promise<void> => this.routing.toRouter();
  readonly setCommunicationType = async (): Promise<void> => this.routing.report();
  get isLocal(): boolean | null {
    return this.state.isLocal;
  }
  /** Whether the signed-in router is on the phone's network. Side effect: it becomes the local router. */
  get isBehindRouter(): boolean {
    return this.checkRouterSerialNumber();
  }
  readonly checkRouterSerialNumber = (serialNumber = this.getCredentials().serialNumber): boolean =>
    this.routing.isBehind(serialNumber);
  /** The router on the phone's network */
  get local(): DiscoveredRouter | undefined {
    return this.sandbox.discoveredRouters.getLocal();
  }
  readonly getRouterSerialNumber = (): string | undefined => {
    const { credentials, serialNumber, nodesSetupSerialNumber } = this.state;
    this.sandbox.discoveredRouters.matchSerial(credentials.record.serialNumber);
    return this.sandbox.discoveredRouters.getLocalSerialNumber() ?? serialNumber ?? nodesSetupSerialNumber;
  };
  readonly setOwnedNetworkId = (networkId: string): void => {
    this.state.ownedNetworkId = networkId;
  };

  // What is known of the router

  get lastGood(): LastGood {
    return this.state.lastGood;
  }
  get isNodesRouter(): boolean {
    return this.isNode();
  }
  /** Whether the router is a mesh. Also marks the page with a class, on which no style depends. */
  readonly isNode = (): boolean => {
    const { isNodesRouter } = this.state;
    document.documentElement.classList.toggle("vantrelNode", isNodesRouter);
    document.documentElement.classList.toggle("vantrelRouter", !isNodesRouter);
    return isNodesRouter;
  };
  readonly setIsNodesRouter = (output = vrex.cache.deviceInfo): void => {
    this.state.isNodesRouter = output !== undefined && vrex.isFeatureSupported("Node", output);
  };
  /** Caches a router's device information. Its serial number enters the credentials only with a sign-in. */
  readonly setVrexCache = ({ output }: { output: DeviceInfo }): void => {
    vrex.cache.keep(deviceInfo, { result: "OK", output });
    this.setIsNodesRouter(output);
  };
  readonly getCachedDeviceInfo = (): KeptAnswer<DeviceInfo> | undefined => {
    const answer = vrex.cache.data[deviceInfo] as KeptAnswer<DeviceInfo> | undefined;
    if (answer?.output) {
      const { modelNumber, hardwareVersion, serialNumber } = answer.output;
      Object.assign(this.lastGood, { routerName: modelNumber, serialNumber });
      // A setup shows the node that it sets up.
      if (!this.isSetup) this.sandbox.productConfig.init(modelNumber, hardwareVersion);
    }
    return answer;
  };
  /** Loads a router's stored answers into the cache; false if there are none. */
  readonly loadVrexCache = async (serialNumber?: string): Promise<boolean> => {
    const credentials = this.getCredentials();
    if (credentials.loginType === "cloud" && !(credentials.networkId && credentials.serialNumber))
      return false;
    const router = serialNumber ?? credentials.serialNumber ?? this.state.serialNumber;
    return router ? vrex.cache.load(router) : false;
  };
  readonly clearCache = (): void => vrex.cache.clear();
  /** Deletes one router's cached answers, or those of all routers without a serial number. */
  readonly deleteRouterCache = (serialNumber?: string): void => {
    void vrex.cache.forget(serialNumber);
    this.sandbox.discoveredRouters.clearCache();
  };
  readonly isInBridgeMode = (): boolean =>
    /^(Bridge|WirelessBridge|WirelessRepeater)$/.test(this.#detectedWANType);
  readonly isPPPOE = (): boolean => this.#detectedWANType === "PPPoE";
  get #detectedWANType(): string {
    const status = vrex.cache.data["/router/GetWANStatus"]?.output as Partial<WanStatus> | undefined;
    return status?.detectedWANType ?? "";
  }

  // The phone's connection

  readonly getConnection = (): PhoneConnection => this.sandbox.discoveredRouters.getConnection();
  /** Reads the phone's connection type again. */
  readonly setNavigatorConnectionType = async (): Promise<void> => {
    this.sandbox.discoveredRouters.connectionType = await networkInformation.getInfo();
  };
  readonly isWifiOn = async (): Promise<boolean | undefined> =>
    hasNetworkManager() ? networkManager.isWiFiRadioOn() : undefined;
  readonly isWifiOnAndConnected = async (): Promise<boolean | undefined> =>
    hasNetworkManager() ? networkManager.isWiFiOnAndConnected() : undefined;
  /** Whether a router on the phone's network could be reached at all */
  readonly isLocalCallOnlyAvailable = async (): Promise<boolean> =>
    this.getConnection().wifi || (await this.isWifiOnAndConnected()) === true;
  readonly needsLocationServiceOn = (): boolean => this.state.needsLocationServiceOn;
  readonly needsLocationPermission = (): boolean => this.state.needsLocationPermission;

  /** Returns whether the phone has a connection, and emits `online` or `offline`. */
  readonly checkConnection = (): boolean => {
    const isOnline = !this.getConnection().none;
    if (isOnline) this.online();
    else this.offline();
    return isOnline;
  };
  readonly offline = (): void => this.#follow("offline", "FORCEOFFLINE");
  readonly online = (): void => this.#follow("online", "FORCEONLINE");

  #follow(status: "offline" | "online", force: "FORCEOFFLINE" | "FORCEONLINE"): void {
    this.sandbox.mintReport?.leaveBreadcrumb(`Device has changed to ${status}`);
    if (this.isSetup) return;
    if (status === "offline" && !this.state.isInterrupted) interruptSaves();
    this.sandbox.globalEvent.emit(status);
    this.clearOffline();
    if (this.iceMachine) this.iceMachine.service.send(force);
    else if (status === "offline") this.failOffline();
    else this.closeTroubleshooting();
  }

  // Error state

  /** Whether an error overlay is shown. */
  get inErrorState(): boolean {
    return this.state.isInErrorState;
  }

  /** The router restarts, updates its firmware or changes its Wi-Fi at the app's request. */
  get isInterrupted(): boolean {
    return this.state.isInterrupted;
  }
  set inErrorState(isInErrorState: boolean) {
    this.state.isInErrorState = isInErrorState;
  }
  readonly clearAlerts = (options: Record<string, unknown> = {}): void => {
    this.state.failedOnSideEffect = false;
    this.clearAlertUI();
    this.sandbox.globalEvent.emit("connectivity:online", options, this.lastGood);
  };
  /** The phone did not reconnect after a restart or a Wi-Fi change. */
  readonly sideEffectFailToReconnect = (): void => {
    this.state.failedOnSideEffect = true;
  };
  /** Only logs: the internet-connection machine, or a running setup, tells the user. */
  readonly failNetworkChanged = (): void => console.log("the router is not on the phone's network");
}

export const connectivity = {
  initialize({ sandbox }: Application): void {
    const manager = new Connectivity(sandbox);
    sandbox.connectivity = manager;
    // The push plugin calls an action of its notifications by this name.
    window.testConnectivity = manager;
    vrex.setOptions({
      isOnWifi: manager.isLocalCallOnlyAvailable,
      connectToWiFiNetwork: (sideEffects) =>
        manager
          .reconnectToWiFi({ sideEffects })
          .catch((reason) => console.log("the phone was not taken back to its Wi-Fi", reason)),
    });
  },
};
