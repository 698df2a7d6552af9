import { vrex } from "../../corvex-lib/corvex-vrex";
import { settings } from "../../runtime/settings";
import { cloud } from "../../vrex-js/cloud-rest";
import type { DiscoveredRouter } from "../discoveredRouters/discoveredRouters";
import { masked } from "./credentials";
import type { ConnectivityState } from "./state";

/**
 * Decides how requests reach the router: at its own address with its password, through the cloud, or at its own
 * address with the token of the account that owns it.
 */
export class Routing {
  readonly #state: ConnectivityState;

  constructor(state: ConnectivityState) {
    this.#state = state;
  }

  decide(): void {
    const { credentials, isSetup, ownedNetworkId } = this.#state;
    const { loginType, adminPassword, serialNumber, token, networkId } = credentials.record;
    const isBehind = this.isBehind(serialNumber);
    if (isSetup) {
      if (token) cloud.setAuth(this.clientId, token, networkId);
      // Without an account the cloud would refuse what only has to wait until the phone is back at the router.
      const isWithoutCloud = loginType === "local" && !token;
      if ((isBehind || isWithoutCloud) && adminPassword) this.toRouter();
      else this.toCloud();
    } else if (loginType === "cloud") {
      if (isBehind) this.toOwnRouter();
      else this.toCloud();
    } else if (loginType === "local" || this.#reachable()) this.toRouter();
    else this.toCloud();
    const way = { isBehind, isLocal: this.#state.isLocal, ownedNetworkId };
    console.log("checkIfBehindRouter", way, masked(credentials.record));
  }

  /** Whether this router is on the phone's network. Side effect: it becomes the local router. */
  isBehind(serialNumber: string | undefined): boolean {
    const { discoveredRouters, connectivity } = this.#state.sandbox;
    const isBehind = discoveredRouters.matchSerial(serialNumber);
    if (connectivity?.iceMachine) connectivity.iceMachine.context.isBehindRouter = isBehind;
    return isBehind;
  }

  /** Routes to the local router, with its password. */
  toRouter(): void {
    const { adminPassword, token, serialNumber } = this.#state.credentials.record;
    vrex.setAuth(adminPassword, serialNumber);
    if (this.#reachable()) this.#state.isLocal = true;
    else if (token) this.#state.isLocal = false;
    this.report();
  }

  /** Routes through the cloud. A token without a network id is used for the cloud only, never for a local router. */
  toCloud(): void {
    const { isSetup, credentials } = this.#state;
    const { token, networkId, serialNumber } = credentials.record;
    this.#state.isLocal = false;
    if (token || isSetup) {
      const auth = cloud.setAuth(this.clientId, token, networkId);
      vrex.setAuth(networkId ? auth : cloud.getAuth(this.clientId), serialNumber);
    }
    this.report();
  }

  /** Routes to the local router, with its owner's token. */
  toOwnRouter(): void {
    const { token, serialNumber } = this.#state.credentials.record;
    this.#state.isLocal = true;
    // First, since the client keeps the answers of the router to which the route leads.
    this.report();
    if (token) vrex.setAuth(cloud.setAuth(this.clientId, token), serialNumber);
  }

  /** Tells the protocol client where the local router is. */
  report(): void {
    const router = this.#reachable();
    const { discoveredRouters } = this.#state.sandbox;
    // Keep the route during an interruption or a search: the router will come back at the same address.
    if (!router && (this.#state.isInterrupted || discoveredRouters.discoveryStarted)) return;
    const route = router && {
      address: router.service.ip,
      scheme: router.service.communicationScheme,
      serialNumber: router.info.serialNumber,
    };
    vrex.setOptions({ route });
  }

  /** The local router, unless it is another than the signed-in one, such as a neighbour's of the same make. */
  #reachable(): DiscoveredRouter | undefined {
    const { credentials, isSetup, sandbox } = this.#state;
    const { loginType, serialNumber } = credentials.record;
    const { discoveredRouters } = sandbox;
    if (isSetup || loginType !== "local" || !serialNumber) return discoveredRouters.getLocal();
    // The user may have picked another router, to sign in to that one.
    return discoveredRouters.getRouterBySerialNumber(serialNumber)[0];
  }

  /** Identifies the app to the cloud. */
  get clientId(): string {
    return settings.cloudClientId[this.#state.sandbox.device.os === "android" ? "android" : "ios"];
  }
}
