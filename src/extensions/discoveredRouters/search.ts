import { debugTimer } from "../../libs/debugTimer";
import { networkManager } from "../../plugins/network-manager";
import { inShell } from "../../plugins/shell";
import { reportFailure } from "../../runtime/failures";
import type { Sandbox } from "../../runtime/sandbox";
import { t } from "../../runtime/text/translate";
import type { SearchOptions } from "./types";

const longest = 20_000;

/** One search at a time, and one end for all who wait for it. */
export abstract class Search {
  protected readonly sandbox: Sandbox;
  #waiting: (() => void)[] = [];
  protected isRunning = false;
  #spins = false;
  #limit: ReturnType<typeof setTimeout> | undefined;

  constructor(sandbox: Sandbox) {
    this.sandbox = sandbox;
  }

  /** Looks for routers, unless a search is under way that will do. */
  protected abstract start(options: SearchOptions): Promise<void>;

  /** Resolves when the search has ended, whatever it found. */
  run(options: SearchOptions): Promise<void> {
    const ended = this.#ended();
    this.start(options).catch((error) => {
      reportFailure("the search for routers failed", error);
      this.end();
    });
    return ended;
  }

  #ended(): Promise<void> {
    return new Promise((resolve) => this.#waiting.push(resolve));
  }

  protected begin(): void {
    if (!this.isRunning) debugTimer("discovery");
    this.isRunning = true;
    clearTimeout(this.#limit);
    this.#limit = setTimeout(() => this.end(), longest);
  }

  protected spin({ showSpinner }: SearchOptions): void {
    if (!showSpinner || this.#spins) return;
    this.#spins = true;
    void this.sandbox.uiInterface.during(t("Looking for routers on your network..."), () => this.#ended());
  }

  protected end(): void {
    const { discoveredRouters, connectivity, globalEvent } = this.sandbox;
    clearTimeout(this.#limit);
    if (this.isRunning) debugTimer("discovery");
    this.isRunning = false;
    discoveredRouters.discoveryStarted = false;
    discoveredRouters.setLocal();
    // The way to the router may be another one now.
    void connectivity?.checkIfBehindRouter();
    this.#spins = false;
    globalEvent.emit("endDiscovery");
    for (const resolve of this.#waiting.splice(0)) resolve();
  }
}

/** The gateway of the phone's network; empty when it has none. */
export async function gatewayAddress(): Promise<string> {
  if (!inShell()) return "192.168.1.1";
  const answer = await networkManager.refreshGatewayIPAddress();
  return typeof answer === "string" ? answer : "";
}
