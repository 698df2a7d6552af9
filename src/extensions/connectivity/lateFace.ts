import type { Sandbox } from "../../runtime/sandbox";
import type { NetworkModel } from "./homeRouter";
import { Late } from "./late";
import type { NetworkChangeInfo } from "./networkReports";
import type { NodeNotification } from "./nodes";
import type { FatalError } from "./overlays/fatalError";
import type { RejoinOptions } from "./rejoin";
import { Road } from "./road";
import { Situation } from "./situation";

type Nodes = typeof import("./nodes");
type Options = Record<string, unknown>;

/** The manager's operations whose bodies load after the first screen, or with their first use */
export abstract class LateFace {
  readonly sandbox: Sandbox;
  protected readonly situation: Situation;
  protected readonly road: Road;
  protected readonly work = new Late(
    async () => new (await import("./work")).Work(this.situation, this.road),
  );
  readonly #overlays = new Late(async () => (await import("./overlays")).createOverlays(this.situation));
  readonly #leaving = new Late(() => import("./leaving"));
  readonly #surroundings = new Late(() => import("./surroundings"));
  readonly #nodes = new Late(() => import("./nodes"));
  isLoggingOut = false;

  constructor(sandbox: Sandbox) {
    this.sandbox = sandbox;
    this.situation = new Situation(sandbox);
    this.road = new Road(this.situation);
  }

  // The end of a sign-in, or of this run of the app

  readonly logout = (): void => {
    if (this.isLoggingOut) return;
    this.isLoggingOut = true;
    this.#leaving.tell(({ logout }) => logout(this.situation));
  };
  readonly restartApp = (): void => this.#leaving.tell(({ restartApp }) => restartApp(this.sandbox));
  readonly failUnknownSession = (): void =>
    this.#leaving.tell(({ failUnknownSession }) => failUnknownSession(this.situation));
  readonly failAuthentication = (response?: unknown): void =>
    this.#leaving.tell(({ failAuthentication }) => failAuthentication(this.situation, response));

  // The router at home

  /** Takes the router that the last search found, and decides the way to it. Fails where there is none. */
  readonly checkForVrexRouter = (options?: { addToVrexCache?: boolean }) =>
    this.work.ask(({ router }) => router.check(options));
  readonly refreshIP = this.checkForVrexRouter;
  readonly checkIfOwned = () => this.work.ask(({ router }) => router.checkIfOwned());
  readonly checkIfConfigured = () => this.work.ask(({ router }) => router.checkIfConfigured());
  readonly getDeviceInfo = () => this.work.ask(({ router }) => router.getDeviceInfo());
  readonly getRouterStatus = (model: NetworkModel, force?: boolean) =>
    this.work.ask(({ router }) => router.getRouterStatus(model, force));
  readonly getWanStatus = () => this.work.ask(({ router }) => router.getWanStatus());

  // The phone's Wi-Fi, and its moves from network to network

  /** The name of the Wi-Fi; null when the phone does not tell, undefined when it cannot. */
  readonly getSSID = () => this.work.ask(({ phone }) => phone.getSSID());
  readonly setSSID = (ssid: string | null): void => this.work.tell(({ phone }) => phone.setSSID(ssid));
  /** The router's radio that the phone is on, else its first */
  readonly getCurrentRadio = () => this.work.part?.phone.getCurrentRadio();

  readonly listenToWiFiChanges = (): void => this.work.tell(({ change }) => change.reports.start());
  readonly stopListenToWiFiChanges = (): void => this.work.tell(({ change }) => change.reports.stop());
  /** The next report alone */
  readonly listenToWiFiChangesFn = () => this.work.ask(({ change }) => change.reports.next());
  readonly onNetworkChange = (report: NetworkChangeInfo): void =>
    this.work.tell(({ change }) => change.announceSoon(report));
  /** The Wi-Fi on which the phone was when the app started */
  readonly getLastSsid = () => this.work.ask(({ change }) => change.startedOn);
  /** Whether the phone is on another Wi-Fi than when it last said so */
  readonly getRouterChanged = () => this.work.ask(({ change }) => change.hasMoved());

  /** Takes an Android phone back to the router's Wi-Fi. Fails with a reason when it cannot. */
  readonly reconnectToWiFi = (options: RejoinOptions = {}) =>
    this.work.ask(({ rejoin }) => rejoin.start(options));
  /** The same when the user asks for it */
  readonly reconnect = (): void => this.work.tell(({ rejoin }) => rejoin.byHand());
  /** The phone is back: nothing is left to wait for. */
  readonly endReconnect = (): void => {
    this.work.part?.rejoin.end();
    this.sandbox.uiInterface.hideSpinner();
    this.sandbox.globalEvent.emit("uiInterruptionFinished");
  };

  // What lies over the screens when something cannot be reached

  readonly manageAlertView = (name: string, options?: Options): void =>
    this.#overlays.tell((overlays) => overlays.manageAlertView(name, options));
  /** The phone needs the new name or password of the Wi-Fi. */
  readonly openConnectToSsid = (options: Options): void =>
    this.#overlays.tell((overlays) => overlays.openConnectToSsid(options));
  /** The phone has no connection, and the machine is not there yet to lead the user. */
  readonly failOffline = (): void => this.#overlays.tell((overlays) => overlays.failOffline());
  /** The router has no internet connection. */
  readonly failWanConnection = (): void => this.#overlays.tell((overlays) => overlays.failWanConnection());
  readonly failCloudUnavailable = (): void =>
    this.#overlays.tell((overlays) => overlays.failCloudUnavailable());
  readonly failureToCommunicate = (): void =>
    this.#overlays.tell((overlays) => overlays.failureToCommunicate());
  readonly openConnectivityPopup = (name: string, callback?: (status: unknown) => void): void =>
    this.#overlays.tell((overlays) => overlays.openConnectivityPopup(name, callback));
  readonly openTroubleshooting = (): void =>
    this.#overlays.tell((overlays) => overlays.openTroubleshooting());
  readonly openShowMehow = (options?: Options): void =>
    this.#overlays.tell((overlays) => overlays.openShowMehow(options));
  readonly showFatalError = (variables: FatalError): void =>
    this.#overlays.tell((overlays) => overlays.showFatalError(variables));

  readonly clearOffline = (): void => this.#overlays.remind((overlays) => overlays.clearOffline());
  readonly closeConnectivityPopup = (): void =>
    this.#overlays.remind((overlays) => overlays.closeConnectivityPopup());
  readonly closeTroubleshooting = (): void =>
    this.#overlays.remind((overlays) => overlays.closeTroubleshooting());
  readonly clearAlertUI = (): void => {
    this.#overlays.remind((overlays) => overlays.clearAlertUI());
    this.situation.isInErrorState = false;
  };

  // What a setup or a failed sign-in asks the phone

  readonly isLocationEnabled = () => this.#surroundings.ask((phone) => phone.isLocationEnabled());
  readonly getAppLocationAuthorizationStatus = () =>
    this.#surroundings.ask((phone) => phone.getAppLocationAuthorizationStatus());
  readonly requestAppLocationAuthorization = () =>
    this.#surroundings.ask((phone) => phone.requestAppLocationAuthorization(this.sandbox));
  /** The address of the router behind the phone's Wi-Fi. Fails without one. */
  readonly refreshGatewayIPAddress = () => this.#surroundings.ask((phone) => phone.refreshGatewayIPAddress());
  readonly getServerIPAddress = (hostName: string) =>
    this.#surroundings.ask((phone) => phone.getServerIPAddress(hostName));
  readonly getAppEnvironment = () => this.#surroundings.ask((phone) => phone.getAppEnvironment());
  readonly checkEnvMismatch = () => this.#surroundings.ask((phone) => phone.checkEnvMismatch(this.sandbox));
  readonly hasCustomDNSSettings = () =>
    this.#surroundings.ask((phone) => phone.hasCustomDNSSettings(this.sandbox));

  // Single nodes

  readonly routerOfflineFromAction = (notification: NodeNotification): void =>
    this.#nodes.tell(({ openChildNode }) => openChildNode(this.sandbox, notification));
  readonly checkNodeInternet = (...args: Parameters<Nodes["checkNodeInternet"]>) =>
    this.#nodes.ask(({ checkNodeInternet }) => checkNodeInternet(...args));
  readonly pollCheckNodeInternet = (...args: Parameters<Nodes["pollCheckNodeInternet"]>) =>
    this.#nodes.ask(({ pollCheckNodeInternet }) => pollCheckNodeInternet(...args));
  readonly detectAndSetNodesWanPort = (...args: Parameters<Nodes["detectAndSetNodesWanPort"]>) =>
    this.#nodes.ask(({ detectAndSetNodesWanPort }) => detectAndSetNodesWanPort(...args));
  readonly fixMasterMode = (location: string): Promise<void> =>
    this.#nodes.ask(({ fixMasterMode }) => fixMasterMode(this.sandbox, location));
}
