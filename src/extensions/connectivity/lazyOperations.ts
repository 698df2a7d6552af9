import { reportFailure } from "../../runtime/failures";
import { Lazy } from "../../runtime/lazy";
import type { Sandbox } from "../../runtime/sandbox";
import type { NetworkModel } from "./homeRouter";
import type { NetworkChangeInfo } from "./networkReports";
import type { NodeNotification } from "./nodes";
import type { OfflineRouter } from "./overlays/dashboardHeralds";
import type { FatalError } from "./overlays/fatalError";
import type { TipsOptions } from "./overlays/tips";
import type { RejoinOptions } from "./rejoin";
import { Routing } from "./routing";
import { ConnectivityState } from "./state";

type Nodes = typeof import("./nodes");
type Options = Record<string, unknown>;

/** The connectivity operations whose code loads after the first screen, or at first use */
export abstract class LazyOperations {
  readonly sandbox: Sandbox;
  protected readonly state: ConnectivityState;
  protected readonly routing: Routing;
  protected readonly tracker = new Lazy(
    async () => new (await import("./tracker")).ConnectionTracker(this.state, this.routing),
  );
  readonly #overlays = new Lazy(async () => (await import("./overlays")).createOverlays(this.state));
  readonly #leaving = new Lazy(() => import("./leaving"));
  readonly #surroundings = new Lazy(() => import("./surroundings"));
  readonly #nodes = new Lazy(() => import("./nodes"));
  readonly #routerOffline = new Lazy(() => import("./routerOffline"));
  readonly #heralds = new Lazy(async () =>
    (await import("./overlays/dashboardHeralds")).createDashboardHeralds(this.state),
  );
  isLoggingOut = false;

  constructor(sandbox: Sandbox) {
    this.sandbox = sandbox;
    this.state = new ConnectivityState(sandbox);
    this.routing = new Routing(this.state);
  }

  // Log-out and restart

  readonly logout = (): void => {
    if (this.isLoggingOut) return;
    this.isLoggingOut = true;
    this.#leaving.run(({ logout }) => logout(this.state));
  };
  /** Until its code has loaded, the spinner keeps taps from the screen. */
  readonly restartApp = (): void => {
    const restart = this.#leaving.use(({ restartApp }) => restartApp(this.sandbox));
    this.sandbox.uiInterface
      .during("", () => restart)
      .catch((error) => reportFailure("the app could not start over", error));
  };
  readonly failUnknownSession = (): void =>
    this.#leaving.run(({ failUnknownSession }) => failUnknownSession(this.state));
  readonly failAuthentication = (response?: unknown): void =>
    this.#leaving.run(({ failAuthentication }) => failAuthentication(this.state, response));

  // The router at home

  /** Adopts the router that the last search found, and decides the route to it. Rejects if there is none. */
  readonly checkForVrexRouter = (options?: { addToVrexCache?: boolean }) =>
    this.tracker.use(({ router }) => router.check(options));
  readonly refreshIP = this.checkForVrexRouter;
  readonly checkIfOwned = () => this.tracker.use(({ router }) => router.checkIfOwned());
  readonly checkIfConfigured = () => this.tracker.use(({ router }) => router.checkIfConfigured());
  readonly getDeviceInfo = () => this.tracker.use(({ router }) => router.getDeviceInfo());
  readonly getRouterStatus = (model: NetworkModel, force?: boolean) =>
    this.tracker.use(({ router }) => router.getRouterStatus(model, force));
  readonly isNetworkOnline = (networkId: string) =>
    this.tracker.use(({ router }) => router.isNetworkOnline(networkId));
  readonly getWanStatus = () => this.tracker.use(({ router }) => router.getWanStatus());

  // The phone's Wi-Fi and network changes

  /** The Wi-Fi's name; null if the phone withholds it, undefined without the plugin. */
  readonly getSSID = () => this.tracker.use(({ phone }) => phone.getSSID());
  readonly setSSID = (ssid: string | null): void => this.tracker.run(({ phone }) => phone.setSSID(ssid));
  /** The router's radio that the phone is on, else its first */
  readonly getCurrentRadio = () => this.tracker.loaded?.phone.getCurrentRadio();

  readonly listenToWiFiChanges = (): void => this.tracker.run(({ change }) => change.reports.start());
  readonly stopListenToWiFiChanges = (): void => this.tracker.run(({ change }) => change.reports.stop());
  /** Resolves with the phone's next network report. */
  readonly listenToWiFiChangesFn = () => this.tracker.use(({ change }) => change.reports.next());
  readonly onNetworkChange = (report: NetworkChangeInfo): void =>
    this.tracker.run(({ change }) => change.announceSoon(report));
  /** On a Wi-Fi on which the router is missing, searches for it once more. */
  readonly lookAgain = (): void => this.tracker.run(({ change }) => change.lookAgain());
  /** The Wi-Fi on which the phone was when the app started */
  readonly getLastSsid = () => this.tracker.use(({ change }) => change.startedOn);
  /** Whether the phone's Wi-Fi differs from its last report */
  readonly getRouterChanged = () => this.tracker.use(({ change }) => change.hasMoved());

  /** Takes an Android phone back to the router's Wi-Fi. Fails with a reason when it cannot. */
  readonly reconnectToWiFi = (options: RejoinOptions = {}) =>
    this.tracker.use(({ rejoin }) => rejoin.start(options));
  /** Rejoins the router's Wi-Fi at the user's request. */
  readonly reconnect = (): void => this.tracker.run(({ rejoin }) => rejoin.byHand());
  /** The phone need not be taken back any more, and may be on another Wi-Fi by its user's choice. */
  readonly stopRejoining = (): void => this.tracker.loaded?.rejoin.end();
  /** Ends a rejoin in progress because the phone is connected again. */
  readonly endReconnect = (): void => {
    this.stopRejoining();
    this.sandbox.uiInterface.hideSpinner();
    this.sandbox.globalEvent.emit("uiInterruptionFinished");
  };

  // Error overlays

  readonly manageAlertView = (name: string, options?: Options): void =>
    this.#overlays.run((overlays) => overlays.manageAlertView(name, options));
  /** The phone needs the new name or password of the Wi-Fi. */
  readonly openConnectToSsid = (options: Options): void =>
    this.#overlays.run((overlays) => overlays.openConnectToSsid(options));
  /** Shows the offline overlay, for the time before the internet-connection machine has loaded. */
  readonly failOffline = (): void => this.#overlays.run((overlays) => overlays.failOffline());
  /** The router has no internet connection. */
  readonly failWanConnection = (): void => this.#overlays.run((overlays) => overlays.failWanConnection());
  readonly failCloudUnavailable = (): void =>
    this.#overlays.run((overlays) => overlays.failCloudUnavailable());
  readonly failureToCommunicate = (): void =>
    this.#overlays.run((overlays) => overlays.failureToCommunicate());
  readonly openConnectivityPopup = (name: string, callback?: (status: unknown) => void): void =>
    this.#overlays.run((overlays) => overlays.openConnectivityPopup(name, callback));
  readonly openTroubleshooting = (options?: TipsOptions): void =>
    this.#overlays.run((overlays) => overlays.openTroubleshooting(options));
  readonly openShowMehow = (options?: Options): void =>
    this.#overlays.run((overlays) => overlays.openShowMehow(options));
  readonly showFatalError = (variables: FatalError): void =>
    this.#overlays.run((overlays) => overlays.showFatalError(variables));

  readonly clearOffline = (): void => this.#overlays.runIfUsed((overlays) => overlays.clearOffline());
  readonly closeConnectivityPopup = (): void =>
    this.#overlays.runIfUsed((overlays) => overlays.closeConnectivityPopup());
  readonly closeTroubleshooting = (): void =>
    this.#overlays.runIfUsed((overlays) => overlays.closeTroubleshooting());
  readonly clearCloudUnavailable = (): void =>
    this.#overlays.runIfUsed((overlays) => overlays.clearCloudUnavailable());
  /** With a name, only the alert of that name. The overlay of `failCloudUnavailable` stays. */
  readonly clearAlertUI = (name?: string): void => {
    if (!this.#overlays.loaded) this.state.isInErrorState = false;
    this.#overlays.runIfUsed((overlays) => overlays.clearAlertUI(name));
    if (name === undefined) this.#heralds.runIfUsed((heralds) => heralds.clearOwn());
  };

  // A push message about an offline router, and the dashboard's heralds for it

  readonly routerOfflineFromNotification = (push: OfflineRouter): void =>
    this.#routerOffline.run((module) => module.routerOfflineFromNotification(this.state, push));
  readonly failWanConnectionDashboard = (): void => {
    this.#heralds.run((heralds) => heralds.manageDashboardView());
    this.sandbox.globalEvent.emit("connectivity:offline");
  };
  readonly failRouterOffline = (push: OfflineRouter): void =>
    this.#heralds.run((heralds) => heralds.failRouterOffline(push));
  readonly successRouterOnline = (push: OfflineRouter): void =>
    this.#heralds.run((heralds) => heralds.successRouterOnline(push));

  // Checks of the phone, for a setup or a failed sign-in

  readonly isLocationEnabled = () => this.#surroundings.use((phone) => phone.isLocationEnabled());
  readonly getAppLocationAuthorizationStatus = () =>
    this.#surroundings.use((phone) => phone.getAppLocationAuthorizationStatus());
  readonly requestAppLocationAuthorization = () =>
    this.#surroundings.use((phone) => phone.requestAppLocationAuthorization(this.sandbox));
  /** The address of the router behind the phone's Wi-Fi. Fails without one. */
  readonly refreshGatewayIPAddress = () => this.#surroundings.use((phone) => phone.refreshGatewayIPAddress());
  readonly getServerIPAddress = (hostName: string) =>
    this.#surroundings.use((phone) => phone.getServerIPAddress(hostName));
  readonly getAppEnvironment = () => this.#surroundings.use((phone) => phone.getAppEnvironment());
  readonly checkEnvMismatch = () => this.#surroundings.use((phone) => phone.checkEnvMismatch(this.sandbox));
  readonly hasCustomDNSSettings = () =>
    this.#surroundings.use((phone) => phone.hasCustomDNSSettings(this.sandbox));

  // Single nodes

  readonly routerOfflineFromAction = (notification: NodeNotification): void =>
    this.#nodes.run(({ openChildNode }) => openChildNode(this.sandbox, notification));
  readonly checkNodeInternet = (...args: Parameters<Nodes["checkNodeInternet"]>) =>
    this.#nodes.use(({ checkNodeInternet }) => checkNodeInternet(...args));
  readonly pollCheckNodeInternet = (...args: Parameters<Nodes["pollCheckNodeInternet"]>) =>
    this.#nodes.use(({ pollCheckNodeInternet }) => pollCheckNodeInternet(...args));
  readonly detectAndSetNodesWanPort = (...args: Parameters<Nodes["detectAndSetNodesWanPort"]>) =>
    this.#nodes.use(({ detectAndSetNodesWanPort }) => detectAndSetNodesWanPort(...args));
  readonly fixMasterMode = (location: string): Promise<void> =>
    this.#nodes.use(({ fixMasterMode }) => fixMasterMode(this.sandbox, location));
}
