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
  ssid?: string;
}

/** What the files of the connectivity manager know together. All of it is gone when the app restarts. */
export class ConnectivityState {
  readonly sandbox: Sandbox;
  readonly credentials: CredentialStore;
  readonly lastGood: LastGood = {};
  /** A setup runs: it minds the phone's network itself. */
  isSetup = false;
  /** A change of the app's own has cut the phone off: a restart of the router or of its Wi-Fi. */
  isInterrupted = false;
  /** Overlays may open. */
  showsErrors = true;
  /** A change of the app's own has not brought the phone back. Overlays then show at any time. */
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

  /** Phones tell the name of the Wi-Fi only to apps that may know where they are. */
  get needsLocationPermission(): boolean {
    return this.#isFrom(6, 13);
  }
  get needsLocationServiceOn(): boolean {
    return this.#isFrom(8.1, 13);
  }

  /** An overlay says that something cannot be reached. */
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
