import type { Sandbox } from "../../runtime/sandbox";
import { CredentialStore } from "./credentials";

declare module "../../runtime/globalEvent" {
  interface GlobalEvents {
    /** A connection error has ended. */
    "connectivity:clear": [];
  }
}

/** What the files of the connectivity manager know together. All of it is gone when the app restarts. */
export class Situation {
  readonly sandbox: Sandbox;
  readonly credentials: CredentialStore;
  /** A setup runs: it minds the phone's network itself. */
  isSetup = false;
  /** A change of the app's own has cut the phone off: a restart of the router or of its Wi-Fi. */
  isInterrupted = false;
  /** Overlays may open. */
  showsErrors = true;
  /** A change of the app's own has not brought the phone back. */
  failedOnSideEffect = false;
  /** The start-up is over, and the report about the network that comes with every start has passed. */
  hasSettled = false;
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

  /** An overlay says that something cannot be reached. */
  get isInErrorState(): boolean {
    return this.#isInErrorState;
  }

  set isInErrorState(isInErrorState: boolean) {
    const hasEnded = this.#isInErrorState && !isInErrorState;
    this.#isInErrorState = isInErrorState;
    if (hasEnded) this.sandbox.globalEvent.emit("connectivity:clear");
  }
}
