import type { NodeNotification } from "./childNode";
import type { Connectivity } from "./connectivity";
import { OverlayFace } from "./overlayFace";
import type { Rejoin, Rejoined, RejoinOptions } from "./rejoin";

type NodeChecks = typeof import("./nodeChecks");
const nodeChecks = (): Promise<NodeChecks> => import("./nodeChecks");

/** Operations of the manager that are seldom needed. Their bodies come with the first use. */
export abstract class LateFace extends OverlayFace {
  abstract readonly isBehindRouter: boolean;
  abstract readonly getConnection: Connectivity["getConnection"];
  isLoggingOut = false;
  #rejoin: Rejoin | undefined;

  readonly logout = async (): Promise<void> => {
    if (this.isLoggingOut) return;
    this.isLoggingOut = true;
    const { logout } = await import("./leaving");
    await logout(this.situation, this.getConnection().none);
    this.isLoggingOut = false;
  };

  readonly failUnknownSession = async (): Promise<void> =>
    (await import("./leaving")).failUnknownSession(this.situation);
  readonly failAuthentication = async (response?: unknown): Promise<void> =>
    (await import("./leaving")).failAuthentication(this.situation, response);
  readonly routerOfflineFromAction = async (notification: NodeNotification): Promise<void> =>
    (await import("./childNode")).openChildNode(this.situation, notification);

  async #rejoiner(): Promise<Rejoin> {
    this.#rejoin ??= new (await import("./rejoin")).Rejoin(this.situation);
    return this.#rejoin;
  }

  /** Takes an Android phone back to the router's Wi-Fi. Fails with a reason when it cannot. */
  readonly reconnectToWiFi = async (options: RejoinOptions = {}): Promise<Rejoined> => {
    const { isBehindRouter } = this;
    return (await this.#rejoiner()).start(options, isBehindRouter);
  };
  /** The phone is back: nothing is left to wait for. */
  readonly endReconnect = (): void => {
    const { globalEvent, uiInterface } = this.situation.sandbox;
    this.#rejoin?.end();
    uiInterface.hideSpinner();
    globalEvent.emit("uiInterruptionFinished");
  };
  /** The user wants the phone back on its Wi-Fi. */
  readonly reconnect = async (): Promise<void> => (await this.#rejoiner()).byHand();

  /** The address of the router behind the phone's Wi-Fi. Fails without one. */
  readonly refreshGatewayIPAddress = async () => (await import("./environment")).refreshGatewayIPAddress();
  readonly getAppEnvironment = async () => (await import("./environment")).getAppEnvironment();
  readonly getServerIPAddress = async (hostName: string) =>
    (await import("./environment")).getServerIPAddress(hostName);
  readonly checkEnvMismatch = async () =>
    (await import("./environment")).checkEnvMismatch(this.situation.sandbox);
  readonly hasCustomDNSSettings = async () =>
    (await import("./environment")).hasCustomDNSSettings(this.situation.sandbox);

  readonly isLocationEnabled = async () => (await import("./location")).isLocationEnabled();
  readonly getAppLocationAuthorizationStatus = async () =>
    (await import("./location")).getAppLocationAuthorizationStatus();
  readonly requestAppLocationAuthorization = async () =>
    (await import("./location")).requestAppLocationAuthorization();

  readonly checkNodeInternet = async (...args: Parameters<NodeChecks["checkNodeInternet"]>) =>
    (await nodeChecks()).checkNodeInternet(...args);
  readonly pollCheckNodeInternet = async (...args: Parameters<NodeChecks["pollCheckNodeInternet"]>) =>
    (await nodeChecks()).pollCheckNodeInternet(...args);
  readonly detectAndSetNodesWanPort = async (...args: Parameters<NodeChecks["detectAndSetNodesWanPort"]>) =>
    (await nodeChecks()).detectAndSetNodesWanPort(...args);
  readonly fixMasterMode = async (location: string): Promise<void> =>
    (await nodeChecks()).fixMasterMode(this.situation.sandbox, location);
}
