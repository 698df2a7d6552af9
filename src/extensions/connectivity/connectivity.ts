import { vrex } from "../../corvex-lib/corvex-vrex";
import type { DeviceInfo } from "../../corvex-lib/corvex-vrex/actions/core";
import type { WanStatus } from "../../corvex-lib/corvex-vrex/actions/router";
import { hasNetworkManager, networkManager } from "../../plugins/network-manager";
import type { Application } from "../../runtime/application";
import { whenIdle } from "../../runtime/idle";
import type { Sandbox } from "../../runtime/sandbox";
import { getActiveView, shown, type ViewEntry } from "../../runtime/screens";
import type { DiscoveredRouter } from "../discoveredRouters/discoveredRouters";
import { network } from "../utils/shared";
import { ConnectionRecord, getSecurityTypePassword } from "./connectionRecord";
import type { IceMachine } from "./contract";
import type { HostCredentials, UserCredentials } from "./credentials";
import { HomeRouter } from "./homeRouter";
import { LateFace } from "./lateFace";
import { listenAlways } from "./listening";
import { checkConnectivity, loadIceMachine } from "./monitor";
import { NetworkChange } from "./networkChange";
import type { NetworkChangeInfo } from "./networkReports";
import { needsLocationPermission, needsLocationServiceOn, Phone } from "./phone";
import { Presence } from "./presence";
import { restartApp } from "./restart";
import { Road } from "./road";
import { type LastGood, type NetworkModel, RouterInfo } from "./routerInfo";
import { Situation } from "./situation";

export type { IceMachine } from "./contract";
export type { UserCredentials } from "./credentials";
export type { NetworkChangeInfo } from "./networkReports";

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

/**
 * How the app reaches its router, and whether it does. This is the face: each concern has a file of its own. The
 * operations are bound, so they can be handed out as listeners.
 */
export class Connectivity extends LateFace {
  protected readonly situation: Situation;
  readonly #connection: ConnectionRecord;
  readonly #info: RouterInfo;
  readonly #phone: Phone;
  readonly #road: Road;
  readonly #router: HomeRouter;
  readonly #change: NetworkChange;
  readonly #presence: Presence;

  iceMachine: IceMachine | undefined;
  /** How the user is signed in. `true` comes from a setup, which knows no better. */
  loggedIn: "local" | "cloud" | boolean = false;
  hasResumed = false;
  /** The device list is polled. */
  connectivityMonitorStarted = false;
  #hasStarted = false;
  #isWatching = false;
  #lastSsid: string | null | undefined;
  #monitor: Promise<IceMachine> | undefined;

  constructor(sandbox: Sandbox) {
    super();
    this.situation = new Situation(sandbox);
    this.#connection = new ConnectionRecord(sandbox);
    this.#info = new RouterInfo(this.situation, this.#connection);
    this.#phone = new Phone(this.situation, this.#connection);
    this.#road = new Road(this.situation);
    this.#router = new HomeRouter(this.situation, this.#phone, this.#road, this.#info);
    this.#change = new NetworkChange(this.situation, this, this.#connection);
    this.#presence = new Presence(this.situation, this);
  }

  get communicationType(): string {
    return this.situation.sandbox.discoveredRouters.getCommunicationType();
  }
  get local(): DiscoveredRouter | undefined {
    return this.situation.sandbox.discoveredRouters.getLocal();
  }
  /** The router of the sign-in is on the phone's network. Asking makes it the one to talk to. */
  get isBehindRouter(): boolean {
    return this.checkRouterSerialNumber();
  }
  get isLocal(): boolean | null {
    return this.situation.isLocal;
  }
  get isSetup(): boolean {
    return this.situation.isSetup;
  }
  get isNodesRouter(): boolean {
    return this.isNode();
  }
  get lastGood(): LastGood {
    return this.#info.lastGood;
  }
  get isListening(): boolean {
    return this.#presence.isListening;
  }
  get isNative(): string | false {
    return this.situation.sandbox.nativeCommunicationsManager.getVersion();
  }

  // The life of the app

  /** Once, when all services are installed. */
  readonly init = (): void => {
    vrex.setOptions({ callUUID: String(network.id) });
    listenAlways(this.situation, this, this.#connection);
    this.hasResumed = true;
    void this.setNavigatorConnectionType();
    void this.getCachedConnectionInfo();
    void this.getSSID().then((ssid) => {
      this.#lastSsid = ssid;
    });
  };

  get appHasStarted(): boolean {
    return this.#hasStarted;
  }
  set appHasStarted(hasStarted: boolean) {
    const isFirst = hasStarted && !this.#hasStarted;
    this.#hasStarted = hasStarted;
    if (isFirst) this.startListeners();
  }

  /** Begins once the first screen is decided on; earlier and later calls do nothing. */
  readonly startListeners = (): void => {
    if (!this.#hasStarted || this.#isWatching) return;
    this.#isWatching = true;
    if (hasNetworkManager()) networkManager.registerNetworkCallback();
    this.startListening();
    this.listenToWiFiChanges();
    // Its engine would hold the first screen up.
    const watch = () => whenIdle(() => void this.startMonitor());
    if (shown.path) watch();
    else this.situation.sandbox.globalEvent.once("goTo:triggered", watch);
  };

  /** The internet-connection machine, as soon as it is there. */
  readonly startMonitor = (): Promise<IceMachine> => {
    this.#monitor ??= loadIceMachine(this.situation).then((machine) => {
      this.iceMachine = machine;
      return machine;
    });
    return this.#monitor;
  };

  readonly startListening = (): void => this.#presence.start();
  readonly stopListening = (): void => this.#presence.stop();
  readonly onPause = (): void => {
    if (!this.isSetup) this.hasResumed = false;
    this.#presence.pause();
  };
  readonly onResume = (options: { isEditing?: boolean } = {}): void => this.#presence.resume(options);

  /** The screen on display; without one, an empty record */
  readonly getActiveView = (): Partial<ViewEntry> => getActiveView() ?? {};

  // The sign-in

  readonly getCredentials = (): UserCredentials => this.situation.credentials.record;
  readonly setCredentials = (fields?: UserCredentials): Promise<void> =>
    this.situation.credentials.merge(fields);
  readonly deleteCredential = (name: keyof UserCredentials): void => this.situation.credentials.remove(name);
  readonly clearCredentials = (): void => this.situation.credentials.clear();
  readonly getExistingCredentials = (): Promise<UserCredentials | undefined> =>
    this.situation.credentials.load();
  readonly setCredentialsFromNative = (event: HostCredentials): void => {
    this.situation.credentials.takeFromHost(event);
    this.#road.decide();
  };
  /** Fails when there is nothing to sign in with. */
  readonly checkConnectivity = (): Promise<void> => checkConnectivity(this.situation, this);

  // The way to the router

  readonly checkIfBehindRouter = async (): Promise<void> => this.#road.decide();
  readonly setToLocal = async (): Promise<void> => this.#road.toRouter();
  readonly setToRemote = async (): Promise<void> => this.#road.toCloud();
  readonly setRemoteBehindRouter = async (): Promise<void> => this.#road.toOwnRouter();
  readonly setCommunicationType = async (): Promise<void> => this.#road.report();
  readonly checkForVrexRouter = (options?: { addToVrexCache?: boolean }) => this.#router.check(options);
  readonly refreshIP = this.checkForVrexRouter;
  readonly checkIfOwned = () => this.#router.checkIfOwned();
  readonly checkIfConfigured = () => this.#router.checkIfConfigured();
  readonly getRouterSerialNumber = (): string | undefined => this.#router.getSerialNumber();
  readonly checkRouterSerialNumber = (serialNumber = this.getCredentials().serialNumber): boolean =>
    this.#road.isBehind(serialNumber);
  readonly setOwnedNetworkId = (networkId: string): void => {
    this.situation.ownedNetworkId = networkId;
  };

  // The router

  readonly getDeviceInfo = async () => this.#router.getDeviceInfo();
  readonly getRouterInfo = () => this.#info.getRouterInfo();
  readonly getCachedDeviceInfo = () => this.#info.getCachedDeviceInfo();
  readonly getCachedConnectionInfo = () => this.#info.getCachedConnectionInfo();
  readonly getRouterStatus = (model: NetworkModel, force?: boolean) =>
    this.#info.getRouterStatus(model, force);
  readonly getWanStatus = () => this.#info.getWanStatus();
  readonly setVrexCache = ({ output }: { output: DeviceInfo }): void => this.#info.take(output);
  readonly setIsNodesRouter = (answer?: { output: DeviceInfo }): void =>
    this.#info.noteIsNodes(answer?.output);
  readonly clearCache = (): void => vrex.cache.clear();
  /** Takes the answers that are kept of a router; false where there are none. */
  readonly loadVrexCache = async (serialNumber?: string): Promise<boolean> => {
    const credentials = this.getCredentials();
    if (credentials.loginType === "cloud" && !(credentials.networkId && credentials.serialNumber))
      return false;
    const router = serialNumber ?? credentials.serialNumber ?? this.situation.serialNumber;
    return router ? vrex.cache.load(router) : false;
  };
  readonly isInBridgeMode = (): boolean =>
    /^(Bridge|WirelessBridge|WirelessRepeater)$/.test(this.#detectedWANType);
  readonly isPPPOE = (): boolean => this.#detectedWANType === "PPPoE";
  /** Whether it is a mesh. Styles go by the class that this sets on the page. */
  readonly isNode = (): boolean => {
    const { isNodesRouter } = this.situation;
    document.documentElement.classList.toggle("vantrelNode", isNodesRouter);
    document.documentElement.classList.toggle("vantrelRouter", !isNodesRouter);
    return isNodesRouter;
  };

  // The phone

  readonly getConnection = () => this.#phone.getConnection();
  readonly getSSID = () => this.#phone.getSSID();
  readonly setSSID = (ssid: string | null): void => this.#connection.setSSID(ssid);
  /** Where the phone was when the app started */
  readonly getLastSsid = (): string | null | undefined => this.#lastSsid;
  readonly isWifiOn = () => this.#phone.isWifiOn();
  readonly isWifiOnAndConnected = () => this.#phone.isWifiOnAndConnected();
  readonly isLocalCallOnlyAvailable = () => this.#phone.isLocalCallOnlyAvailable();
  readonly needsLocationServiceOn = (): boolean => needsLocationServiceOn(this.situation);
  readonly needsLocationPermission = (): boolean => needsLocationPermission(this.situation);
  // From network to network

  readonly setNavigatorConnectionType = () => this.#phone.refreshConnection();
  /** Whether the phone has a connection; the app reacts either way. */
  readonly checkConnection = (): boolean => {
    const isOnline = !this.getConnection().none;
    if (isOnline) this.online();
    else this.offline();
    return isOnline;
  };
  readonly offline = (): void => this.#change.offline();
  readonly online = (): void => this.#change.online();
  readonly listenToWiFiChanges = (): void => this.#change.reports.start();
  readonly stopListenToWiFiChanges = (): void => this.#change.reports.stop();
  /** The next report alone */
  readonly listenToWiFiChangesFn = () => this.#change.reports.next();
  readonly onWifiStatusChange = (report: NetworkChangeInfo) => this.#change.hear(report);
  readonly onNetworkChange = (report: NetworkChangeInfo): void => this.#change.announceSoon(report);
  readonly networkChange = (report: NetworkChangeInfo) => this.#change.announce(report);
  readonly getRouterChanged = async (): Promise<boolean> =>
    this.#change.isNew({ ssid: (await this.getSSID()) ?? "" });

  readonly getCurrentRadio = () => this.#connection.getCurrentRadio();
  readonly getSecurityTypePassword = getSecurityTypePassword;
  // The end of a sign-in

  readonly restartApp = (): void => restartApp(this.situation.sandbox);
  /** What is kept of one router; of all without a serial number */
  readonly deleteRouterCache = (serialNumber?: string): void => {
    void vrex.cache.forget(serialNumber);
    this.situation.sandbox.discoveredRouters.clearCache();
  };
  get #detectedWANType(): string {
    const status = vrex.cache.data["/router/GetWANStatus"]?.output as Partial<WanStatus> | undefined;
    return status?.detectedWANType ?? "";
  }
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
