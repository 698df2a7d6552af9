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

/** The phone's network while a setup runs. The setup owns the screens, so nothing here shows a message. */
class SetupConnectivity {
  readonly #sandbox: Sandbox;
  /** Android holds on to the temporary Wi-Fi of a new node. */
  forcedTempWifi = false;

  constructor(sandbox: Sandbox) {
    this.#sandbox = sandbox;
  }

  /** Finds the router again after a network change. */
  readonly checkForNetworkChange = async (change?: NetworkChangeInfo): Promise<void> =>
    (await import("./networkChange")).searchDuringSetup(this.#sandbox, change);

  async onResume(): Promise<void> {
    const view = getActiveView()?.view;
    this.#sandbox.globalEvent.emit("onResume");
    await this.checkForNetworkChange();
    view?.onResume?.();
  }

  /** `screen`: the calling screen's sandbox */
  async enterSetupMode(screen: Sandbox): Promise<void> {
    const { connectivity } = this.#sandbox;
    screen.originalCredentials = { ...connectivity.getCredentials() };
    await connectivity.setCredentialsAside();
  }
}

export const setupConnectivity = {
  initialize({ sandbox }: Application): void {
    sandbox.setupConnectivity = new SetupConnectivity(sandbox);
  },
};
