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
  /** The router on the phone's network is set up already. */
  isConfigured: boolean;
}

/** Routers on the phone's network, as far as the search knows them. */
interface Search {
  search(): Promise<unknown>;
  isBehindConfiguredDevice?(): boolean;
}

/**
 * Decides at start whether a setup runs. Setting up new nodes is not built yet, so this one always answers
 * `DEFAULT`, after it has looked which router the phone is behind.
 */
class SetupMachine {
  readonly event = new Emitter<SetupEvents>();
  readonly context: SetupContext = { hasRejectedHomekitWarning: false, isConfigured: false };
  readonly service = { send: (event: string) => this.send(event) };
  #sandbox: Sandbox | undefined;

  start(sandbox: Sandbox): void {
    this.#sandbox = sandbox;
  }

  guard(name: "isBehindConfiguredDevice" | "shouldResume"): boolean {
    return name === "isBehindConfiguredDevice" && this.context.isConfigured;
  }

  send(event: string): void {
    if (event === "DISCOVER") void this.#discover();
    else if (event === "START" || event === "LEGACY") globalEvent.emit("navigate", "vantrel_login");
  }

  async #discover(): Promise<void> {
    const search = (this.#sandbox as { discoveredRouters?: Search } | undefined)?.discoveredRouters;
    try {
      await search?.search();
      this.context.isConfigured = search?.isBehindConfiguredDevice?.() ?? false;
    } catch {
      this.context.isConfigured = false;
    }
    this.event.emit("DEFAULT");
  }
}

export const setupMachine = new SetupMachine();
