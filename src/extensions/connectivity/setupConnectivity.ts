import { vrex } from "../../corvex-lib/corvex-vrex";
import type { Application } from "../../runtime/application";
import type { Sandbox } from "../../runtime/sandbox";
import { getActiveView } from "../../runtime/screens";
import type { UserCredentials } from "./credentials";
import type { NetworkChangeInfo } from "./networkReports";

declare module "../../runtime/sandbox" {
  interface Sandbox {
    setupConnectivity: SetupConnectivity;
    /** On the screen that began a setup: the sign-in from before it */
    originalCredentials?: UserCredentials;
  }
}

declare module "../../runtime/globalEvent" {
  interface GlobalEvents {
    /** During a setup: the phone's network was looked into. */
    setupNetworkChange: [change?: NetworkChangeInfo];
  }
}

const settleTime = 2000;
const longestSearch = 15_000;

/** The phone's network while a setup runs. The setup owns the screens, so nothing here shows a message. */
export class SetupConnectivity {
  readonly #sandbox: Sandbox;
  /** The app itself has cut the phone off. */
  uiInterruption = false;
  /** Android holds on to the temporary Wi-Fi of a new node. */
  forcedTempWifi = false;

  constructor(sandbox: Sandbox) {
    this.#sandbox = sandbox;
  }

  async networkChange(change: NetworkChangeInfo): Promise<void> {
    if (change.hasChanged) await this.checkForNetworkChange(change);
  }

  /** Finds the router anew, after the phone has moved or was moved. */
  readonly checkForNetworkChange = async (change?: NetworkChangeInfo): Promise<void> => {
    const { discoveredRouters, globalEvent } = this.#sandbox;
    vrex.pause();
    let cap: ReturnType<typeof setTimeout> | undefined;
    await new Promise<void>((resolve) => {
      cap = setTimeout(resolve, longestSearch);
      setTimeout(() => void discoveredRouters.clearAndSearch().then(resolve), settleTime);
    });
    clearTimeout(cap);
    await this.checkForVrexRouter().catch(() => {});
    vrex.resume();
    globalEvent.emit("setupNetworkChange", change);
  };

  async onResume(): Promise<void> {
    const view = getActiveView()?.view;
    this.#sandbox.globalEvent.emit("onResume");
    await this.checkForNetworkChange();
    view?.onResume?.();
  }

  onPause(): void {}
  readonly offline = (): void => console.log("setupConn offline");
  readonly online = (): void => console.log("setupConn online");
  readonly failNetworkChange = (): void => console.log("setupConn failNetworkChange");

  /** Keeps the sign-in for the case that the setup is broken off. `screen`: the sandbox of the one that begins it. */
  async enterSetupMode(screen: Sandbox): Promise<void> {
    const { connectivity, storage } = this.#sandbox;
    const credentials = { ...connectivity.getCredentials() };
    screen.originalCredentials = credentials;
    connectivity.deleteCredential("adminPassword");
    const isKept = await storage.get("originalCredentials").then(
      () => true,
      () => false,
    );
    if (!isKept) storage.set("originalCredentials", credentials);
  }

  readonly checkForVrexRouter = () => this.#sandbox.connectivity.checkForVrexRouter();
  readonly refreshGatewayIPAddress = () => this.#sandbox.connectivity.refreshGatewayIPAddress();
  readonly checkIfBehindRouter = () => this.#sandbox.connectivity.checkIfBehindRouter();
  readonly refreshIP = () => this.#sandbox.connectivity.checkForVrexRouter();
}

export const setupConnectivity = {
  initialize({ sandbox }: Application): void {
    sandbox.setupConnectivity = new SetupConnectivity(sandbox);
  },
};
