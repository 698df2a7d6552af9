import { Emitter } from "../../runtime/emitter";
import { afterFirstScreen } from "../../runtime/idle";
import { navigate } from "../../runtime/navigate";
import type { Sandbox } from "../../runtime/sandbox";

interface SetupEvents {
  /** Both answer `DISCOVER`: a setup runs or goes on, or none does. */
  READY: [];
  DEFAULT: [];
  SETUPCOMPLETE: [];
  enterSetup: [];
  exitSetup: [];
  QUITRESUME: [];
  pauseSetup: [];
}

/**
 * Decides at start whether a setup runs. Setting up new nodes is not built yet, so this one always answers
 * `DEFAULT`.
 */
class SetupMachine {
  readonly event = new Emitter<SetupEvents>();
  readonly context = { hasRejectedHomekitWarning: false };
  #sandbox: Sandbox | undefined;

  start(sandbox: Sandbox): void {
    this.#sandbox = sandbox;
  }

  /** The services, for the machines of setup */
  get sandbox(): Sandbox {
    if (!this.#sandbox) throw new Error("the setup machine has not been started");
    return this.#sandbox;
  }

  guard(name: "isBehindConfiguredDevice" | "shouldResume"): boolean {
    const search = this.#sandbox?.discoveredRouters;
    return name === "isBehindConfiguredDevice" && search?.isBehindConfiguredDevice() === true;
  }

  send(event: string): void {
    if (event === "DISCOVER") {
      // The first screen waits for nobody: the search for routers goes on behind it.
      this.event.emit("DEFAULT");
      afterFirstScreen(() => void this.#sandbox?.discoveredRouters.search());
    } else if (event === "START" || event === "LEGACY") navigate("vantrel_login");
  }
}

export const setupMachine = new SetupMachine();
