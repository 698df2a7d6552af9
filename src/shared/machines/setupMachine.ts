import { Emitter } from "../../runtime/emitter";
import { globalEvent } from "../../runtime/globalEvent";
import type { Sandbox } from "../../runtime/sandbox";

interface SetupEvents {
  READY: [];
  DEFAULT: [];
  SETUPCOMPLETE: [];
  enterSetup: [];
  exitSetup: [];
  QUITRESUME: [];
  pauseSetup: [];
}

export interface SetupContext {
  hasRejectedHomekitWarning: boolean;
}

/**
 * Decides at start whether a setup runs. Setting up new nodes is not built yet, so this one always answers
 * `DEFAULT`.
 */
class SetupMachine {
  readonly event = new Emitter<SetupEvents>();
  readonly context: SetupContext = { hasRejectedHomekitWarning: false };
  readonly service = { send: (event: string) => this.send(event) };
  #sandbox: Sandbox | undefined;

  start(sandbox: Sandbox): void {
    this.#sandbox = sandbox;
  }

  guard(name: "isBehindConfiguredDevice" | "shouldResume"): boolean {
    const search = this.#sandbox?.discoveredRouters;
    return name === "isBehindConfiguredDevice" && search?.isBehindConfiguredDevice() === true;
  }

  send(event: string): void {
    if (event === "DISCOVER") this.#discover();
    else if (event === "START" || event === "LEGACY") globalEvent.emit("navigate", "vantrel_login");
  }

  /** The first screen waits for nobody: the search for routers goes on behind it. */
  #discover(): void {
    setTimeout(() => {
      this.event.emit("DEFAULT");
      void this.#sandbox?.discoveredRouters?.search();
    });
  }
}

export const setupMachine = new SetupMachine();
