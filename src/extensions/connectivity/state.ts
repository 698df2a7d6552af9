import type { DeviceEntry } from "../../corvex-lib/corvex-vrex/actions/devicelist";
import type { Sandbox } from "../../runtime/sandbox";
import { CredentialStore } from "./credentials";

/** The router as it was last seen, to name it when it cannot be reached */
export interface LastGood {
  authorityDevice?: DeviceEntry;
  authorityName?: string;
  /** Its model number */
  routerName?: string;
  serialNumber?: string;
  /** Of the cloud account, as its list holds them */
  networks?: readonly object[];
  ssid?: string;
}

/** State shared by the files of the connectivity manager. It is not stored. */
export class ConnectivityState {
  readonly sandbox: Sandbox;
  readonly credentials: CredentialStore;
  readonly lastGood: LastGood = {};
  /** A setup is running, and handles network changes itself. */
  isSetup = false;
  /** The app has restarted the router or its Wi-Fi, and the phone is disconnected. */
  isInterrupted = false;
  /** Overlays may open. */
  showsErrors = true;
  /** The phone did not reconnect after an interruption. Overlays may then open at any time. */
  failedOnSideEffect = false;
  /** Requests go over the local network; null before the first decision */
  isLocal: boolean | null = null;
  /** The router is a mesh. */
  isNodesRouter = false;
  /** Of the router that was last found on the phone's network */
  serialNumber: string | undefined;
  /** The cloud network to which that router says it belongs */
  ownedNetworkId: string | undefined;
  /** Of the node that is being set up */
  nodesSetupSerialNumber: string | undefined;
  #isInErrorState = false;

  constructor(sandbox: Sandbox) {
    this.sandbox = sandbox;
    this.credentials = new CredentialStore(sandbox);
  }

  /** From these system versions on, the Wi-Fi's name needs the location permission. */
  get needsLocationPermission(): boolean {
    return this.#isFrom(6, 13);
  }
  get needsLocationServiceOn(): boolean {
    return this.#isFrom(8.1, 13);
  }

  /** Whether an error overlay is shown. */
  get isInErrorState(): boolean {
    return this.#isInErrorState;
  }

  set isInErrorState(isInErrorState: boolean) {
    if (isInErrorState === this.#isInErrorState) return;
    this.#isInErrorState = isInErrorState;
    this.sandbox.globalEvent.emit(isInErrorState ? "connectivity:error" : "connectivity:clear");
  }

  #isFrom(android: number, ios: number): boolean {
    const { os, version } = this.sandbox.device;
    const number = Number.parseFloat(version);
    return (os === "android" && number >= android) || (os === "ios" && number >= ios);
  }
}
