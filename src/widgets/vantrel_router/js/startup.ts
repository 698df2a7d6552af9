import * as v from "valibot";
import { appVersion } from "../../../plugins/app-version";
import { splashScreen } from "../../../plugins/splash-screen";
import { statusBar, statusBarManager } from "../../../plugins/status-bar";
import { globalEvent } from "../../../runtime/globalEvent";
import { afterFirstScreen } from "../../../runtime/idle";
import { navigate } from "../../../runtime/navigate";
import type { Sandbox } from "../../../runtime/sandbox";
import { shown } from "../../../runtime/screens";
import { local, session } from "../../../runtime/store";
import { setupMachine } from "../../../shared/machines/setupMachine";

declare module "../../../runtime/globalEvent" {
  interface GlobalEvents {
    /** The app can be shown. Comes at the start of every sign-in, so perhaps several times. */
    finishStartup: [];
  }
}

/** Decides what the app shows first. */
export class Startup {
  readonly #sandbox: Sandbox;
  #isSplashHidden = session.get("restart") === "true";
  /** The user has touched the app: it no longer leads the way. */
  #isInUse = false;

  constructor(sandbox: Sandbox) {
    this.#sandbox = sandbox;
  }

  listen(): void {
    globalEvent.on("finishStartup", this.#reveal, this);
    for (const sign of ["pointerdown", "keydown", "backbutton"]) {
      const note = () => {
        this.#isInUse = true;
      };
      document.addEventListener(sign, note, { capture: true, once: true });
    }
  }

  /** The first screen waits for `ready`. */
  async start(ready?: Promise<void>): Promise<void> {
    this.#checkAppVersion();
    // It was about this start alone.
    local.remove("rootSpinnerText");
    if (this.#sandbox.nativeCommunicationsManager.getVersion()) {
      await ready;
      // The iOS host decides what to show.
      this.setStartupVars();
      return;
    }
    await Promise.all([this.#readCredentials(), ready]);
    // The two are answers to one question, however often it was asked.
    setupMachine.event.on("READY", this.#giveWay, this);
    setupMachine.event.on("DEFAULT", this.#decide, this);
    setupMachine.send("DISCOVER");
  }

  setStartupVars(): void {
    this.#sandbox.notifications?.startNotifications();
    globalEvent.emit("finishStartup");
    // The first screen is drawn before anything else begins.
    setTimeout(() => {
      this.#sandbox.connectivity.appHasStarted = true;
    });
  }

  /** The setup machine drives the screens. */
  #giveWay(): void {
    this.#endWait();
    globalEvent.emit("finishStartup");
  }

  /** No setup runs: whatever the stored credentials open, or the sign-in. */
  #decide(): void {
    this.#endWait();
    this.setStartupVars();
    const { connectivity, authentication } = this.#sandbox;
    if (session.read("setupPage", v.unknown())) {
      session.remove("setupPage");
      setupMachine.send("START");
    } else if (connectivity.getCredentials().loginType) {
      void connectivity.setCredentials({ token: "" });
      void authentication.authorize();
      afterFirstScreen(() => void this.#leadToNewNode());
    } else {
      navigate("vantrel_login");
      afterFirstScreen(() => void this.#leadToRouter());
    }
  }

  #endWait(): void {
    setupMachine.event.off("READY", this.#giveWay, this);
    setupMachine.event.off("DEFAULT", this.#decide, this);
  }

  /** At home the sign-in opens by itself, and on a new node's Wi-Fi its setup, unless the user has begun something meanwhile. */
  async #leadToRouter(): Promise<void> {
    const { discoveredRouters } = this.#sandbox;
    await discoveredRouters.search();
    if (shown.path !== "vantrel_login" || this.#isInUse) return;
    if (setupMachine.guard("isBehindConfiguredDevice")) {
      navigate("vantrel_login/login2", { isAutoForwarded: true });
    } else if (discoveredRouters.getUnconfigured()?.info.isNodes) {
      setupMachine.send("START");
    }
  }

  /** The phone was taken to the Wi-Fi of a new node, which replaces the router of the sign-in. */
  async #leadToNewNode(): Promise<void> {
    const { connectivity, discoveredRouters } = this.#sandbox;
    await discoveredRouters.search();
    const found = discoveredRouters.getAdminable();
    const isAlone =
      found.some((router) => router === discoveredRouters.getGateway()) &&
      found.every(({ info, service }) => info.isNodes && !service.isConfigured);
    // An account may work from here too. The password of a router that is elsewhere does not.
    const isFree = !this.#isInUse || connectivity.getCredentials().loginType === "local";
    // Whoever goes back from there comes by a restart, and is not led there again.
    const isRestarted = session.get("restart") === "true";
    if (isAlone && isFree && !isRestarted) setupMachine.begin("START");
  }

  /** A setup that was broken off left the credentials from before it: they count, and nothing of the setup's. */
  async #readCredentials(): Promise<void> {
    const { connectivity } = this.#sandbox;
    await connectivity.getExistingCredentials();
    const isRestored = await connectivity.restoreCredentials();
    if (isRestored) console.warn("credentials from before a setup were found and put back");
  }

  /** Another version may read kept answers differently. */
  #checkAppVersion(): void {
    const version = appVersion.text();
    if (local.get("appVersion") === version) return;
    this.#sandbox.connectivity.deleteRouterCache();
    local.set("appVersion", version);
  }

  #reveal(): void {
    if (!this.#isSplashHidden) void splashScreen.hide();
    this.#isSplashHidden = true;
    void statusBar.show();
    void statusBarManager.show();
    document.getElementById("startWidget")?.classList.remove("out");
    document.getElementById("rootSpinner")?.remove();
  }
}
