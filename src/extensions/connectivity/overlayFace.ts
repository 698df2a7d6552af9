/*
 * Lets the rest of the app show and close connectivity messages without loading their code up
 * front. Whatever shows a message goes through one private method, which imports the overlays on
 * first use and keeps them; whatever closes one acts only on overlays that are already there. The
 * flags in `situation`, which the subclass provides and the overlays receive too, decide whether a
 * message may appear.
 */
import type { Emitter } from "../../runtime/emitter";
import { reportFailure } from "../../runtime/failures";
import { getActiveView, shown } from "../../runtime/screens";
import type { Overlays } from "./contract";
import type { LastGood } from "./routerInfo";
import type { Situation } from "./situation";

declare module "../../runtime/globalEvent" {
  interface GlobalEvents {
    /** Nothing lies over the screens any more: what could not be reached is there again. */
    "connectivity:online": [options: Record<string, unknown>, lastGood: LastGood];
  }
}

/** What the manager offers of the messages that lie over the screens. They come with the first of them. */
export abstract class OverlayFace {
  protected abstract readonly situation: Situation;
  abstract readonly lastGood: LastGood;
  #overlays: Overlays | undefined;

  get inErrorState(): boolean {
    return this.situation.isInErrorState;
  }
  set inErrorState(isInErrorState: boolean) {
    this.situation.isInErrorState = isInErrorState;
  }

  /**
   * Arrow fields keep `this` when they are passed on as bare callbacks. They read `situation` only
   * when called, since a subclass sets its own fields after these exist.
   */
  readonly manageAlertView = (name: string, options?: Record<string, unknown>): void => {
    if (this.situation.showsErrors) this.#lay((overlays) => overlays.manageAlertView(name, options));
  };

  readonly clearAlertUI = (): void => {
    this.#overlays?.clearAlertUI();
    // Reset even if no overlay was ever loaded, because the flag can be set without one.
    this.inErrorState = false;
  };

  readonly clearAlerts = (options: Record<string, unknown> = {}): void => {
    // Both flags are reset before the event goes out, so its listeners already see the cleared
    // state.
    this.situation.failedOnSideEffect = false;
    this.clearAlertUI();
    this.situation.sandbox.globalEvent.emit("connectivity:online", options, this.lastGood);
  };

  readonly clearOffline = (): void => this.#overlays?.clearOffline();

  /** The phone has no connection, and nobody is there yet to lead the user. */
  readonly failOffline = (): void => {
    const view = getActiveView()?.view as { preventDialogs?: boolean } | undefined;
    const { isInterrupted, showsErrors } = this.situation;
    // One of these is enough to stay silent: the view objects, a node login is open, an
    // interruption is running, or errors are switched off.
    if (view?.preventDialogs || shown.path.includes("/nodesLogin") || isInterrupted || !showsErrors) return;
    this.#lay((overlays) => {
      overlays.clearOffline();
      overlays.showOffline();
    });
  };

  readonly failCloudUnavailable = (): void => {
    // The webview goes away even if `manageAlertView` then drops the alert because `showsErrors`
    // is false.
    this.situation.sandbox.nativeCommunicationsManager.clearAndHideWebview();
    this.manageAlertView("cloudUnavailable");
  };

  /** The router has no internet connection. The list of networks says so itself. */
  readonly failWanConnection = (): void => {
    const { isInterrupted, credentials } = this.situation;
    if (shown.path.includes("/networkSelect")) return;
    if (credentials.record.loginType !== "local" && !isInterrupted) this.manageAlertView("noWanConnection");
  };

  readonly failureToCommunicate = (): void => {
    this.situation.sandbox.nativeCommunicationsManager.clearAndHideWebview();
    // Takes the direct way to `#lay`, so `showsErrors` does not hold this popup back.
    this.openConnectivityPopup("reachabilityErrorPopup");
  };

  /** The phone needs the new name or password of the Wi-Fi. */
  readonly openConnectToSsid = (options: Record<string, unknown>): void => {
    // Set before the alert is tried, so it holds even if the alert is suppressed; `clearAlerts`
    // resets it.
    this.situation.failedOnSideEffect = true;
    this.manageAlertView("connectToSsid", options);
  };

  readonly sideEffectFailToReconnect = (): void => {
    this.situation.failedOnSideEffect = true;
    this.failNetworkChanged();
  };

  readonly failNetworkChanged = (): void => {
    // Outside a setup this does nothing.
    if (this.situation.isSetup) this.situation.sandbox.setupConnectivity.failNetworkChange();
  };

  readonly openConnectivityPopup = (name: string, callback?: (status: unknown) => void): void =>
    this.#lay((overlays) => overlays.openConnectivityPopup(name, callback));

  readonly closeConnectivityPopup = (): void => this.#overlays?.closeConnectivityPopup();
  readonly openTroubleshooting = (): void => this.#lay((overlays) => overlays.openTroubleshooting());
  readonly closeTroubleshooting = (): void => this.#overlays?.closeTroubleshooting();
  readonly openShowMehow = (options?: Record<string, unknown>): void =>
    this.#lay((overlays) => overlays.openShowMehow(options));
  readonly showFatalError = (variables: { event: Emitter; hasShownFatalErrorCount: number }): void =>
    this.#lay((overlays) => overlays.showFatalError(variables));

  #lay(show: (overlays: Overlays) => void): void {
    if (this.#overlays) {
      show(this.#overlays);
      return;
    }
    import("./overlays")
      .then(({ createOverlays }) => {
        // Two calls may both arrive here before the first import is done; `??=` makes the second
        // use the overlays of the first.
        this.#overlays ??= createOverlays(this.situation.sandbox, this.situation);
        show(this.#overlays);
      })
      .catch((error) => reportFailure("a connectivity message could not be shown", error));
  }
}
