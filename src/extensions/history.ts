import * as v from "valibot";
import type { Application } from "../runtime/application";
import { host } from "../runtime/device";
import { globalEvent } from "../runtime/globalEvent";
import { navigateUnchecked } from "../runtime/navigate";
import type { Sandbox } from "../runtime/sandbox";
import { lenientArray } from "../runtime/schema";
import type { CommonOptions, OptionsOf, ScreenPath } from "../runtime/screenPaths";
import { manager, type NavigationOptions } from "../runtime/screens";
import { session } from "../runtime/store";

declare module "../runtime/sandbox" {
  interface Sandbox {
    history: History;
  }
}

declare module "../runtime/globalEvent" {
  interface GlobalEvents {
    /** The next navigation goes back. */
    backButton: [];
  }
}

const key = "navigationHistory";
/** Under the iOS host this screen is the host's own. */
const hostsStartScreen = "vantrel_nodes_setup/startSetup";

/**
 * The view paths that the user came from, newest last. Session storage is their only home, so they
 * outlive a restart within the app.
 */
export class History {
  readonly #sandbox: Sandbox;

  constructor(sandbox: Sandbox) {
    this.#sandbox = sandbox;
  }

  getStack(): string[] {
    return session.read(key, lenientArray(v.string())) ?? [];
  }

  push(path: string): void {
    this.#save([...this.#without(path), path]);
  }

  /** Drops the newest path without going there. */
  pop(): void {
    this.#save(this.getStack().slice(0, -1));
  }

  remove(path: string): void {
    this.#save(this.#without(path));
  }

  /** To the given path, or to where the user came from. What lay between is left behind with it. */
  back<Path extends ScreenPath>(to?: Path | "", options?: Partial<OptionsOf<Path>> & CommonOptions): void {
    const path = to ?? this.#origin();
    if (path === undefined) return;
    globalEvent.emit("backButton");
    const bridge = host();
    if (bridge && path === hostsStartScreen) bridge.clearWebViewData("clearWebViewPath");
    else navigateUnchecked(path, options as NavigationOptions | undefined);
    const stack = this.getStack();
    const place = stack.indexOf(path);
    if (place >= 0) this.#save(stack.slice(0, place));
  }

  reset(): void {
    this.#save([]);
  }

  /**
   * The newest path that can be opened again. A restart takes from the screens what they were opened with, which only a
   * widget's main screen does without; and the sign-in may have ended with it.
   */
  #origin(): string | undefined {
    const stack = this.getStack();
    if (stack.length === 0) return undefined;
    const isSignedIn = Boolean(this.#sandbox.connectivity.getCredentials().loginType);
    const opens = (path: string) => manager.get(path)?.view || (isSignedIn && !path.includes("/"));
    return stack.findLast(opens) ?? (isSignedIn ? "vantrel_homescreen" : "vantrel_login");
  }

  #without(path: string): string[] {
    return this.getStack().filter((kept) => kept !== path);
  }

  #save(stack: string[]): void {
    session.set(key, stack);
  }
}

export const history = {
  initialize(app: Application): void {
    app.sandbox.history = new History(app.sandbox);
  },
};
