import { appVersion } from "../../../plugins/app-version";
import { splashScreen } from "../../../plugins/splash-screen";
import { statusBar } from "../../../plugins/status-bar";
import { host } from "../../../runtime/device";
import { globalEvent } from "../../../runtime/globalEvent";
import type { Sandbox } from "../../../runtime/sandbox";
import { local, session } from "../../../runtime/store";
import { setupMachine } from "../../../shared/machines/setupMachine";

declare module "../../../runtime/globalEvent" {
  interface GlobalEvents {
    /** The app can be shown. Comes at every start of a road, so perhaps several times. */
    finishStartup: [];
    restartApp: [];
  }
}

/** Decides what the app shows first. */
export class Startup {
  readonly #sandbox: Sandbox;
  #waiting: (() => void)[] = [];
  #isSplashHidden = session.get("restart") === "true";

  constructor(sandbox: Sandbox) {
    this.#sandbox = sandbox;
  }

  listen(): void {
    globalEvent.on("finishStartup", this.#reveal, this);
  }

  async start(): Promise<void> {
    this.#checkAppVersion();
    globalEvent.emit("preload", "vantrel_nodes_setup");
    if (host() && this.#sandbox.nativeCommunicationsManager.getVersion()) {
      // The iOS host decides what to show.
      this.setStartupVars();
      return;
    }
    await this.#restoreCredentials();
    local.remove("rootSpinnerText");
    await this.#sandbox.connectivity?.getExistingCredentials();

    // The two are answers to one question: when either comes, nobody waits for the other.
    for (const stop of this.#waiting.splice(0)) stop();
    const answer = (respond: () => void) => () => {
      for (const stop of this.#waiting.splice(0)) stop();
      respond();
    };
    this.#waiting = [
      setupMachine.event.on(
        "READY",
        answer(() => globalEvent.emit("finishStartup")),
      ),
      setupMachine.event.on(
        "DEFAULT",
        answer(() => this.#decide()),
      ),
    ];
    setupMachine.send("DISCOVER");
  }

  setStartupVars(): void {
    globalEvent.emit("finishStartup");
    if (this.#sandbox.connectivity) this.#sandbox.connectivity.appHasStarted = true;
  }

  /** No setup runs: the local sign-in, or whatever the stored credentials open. */
  #decide(): void {
    this.setStartupVars();
    const { connectivity, authentication, history, nativeCommunicationsManager } = this.#sandbox;
    if (session.read("setupPage")) {
      session.remove("setupPage");
      setupMachine.send("START");
    } else if (setupMachine.guard("isBehindConfiguredDevice") && !connectivity?.getCredentials().loginType) {
      history.push("vantrel_login");
      globalEvent.emit("navigate", "vantrel_login/login2", { isAutoForwarded: true });
      nativeCommunicationsManager.clearAndHideWebview();
    } else {
      void connectivity?.setCredentials({ token: "" });
      void authentication?.authorize();
    }
  }

  /** A setup that was broken off left the credentials from before it. */
  async #restoreCredentials(): Promise<void> {
    const kept = await this.#sandbox.storage.get<object>("originalCredentials").catch(() => undefined);
    if (!kept) return;
    console.warn("credentials from before a setup were found and put back");
    await this.#sandbox.connectivity?.setCredentials(kept);
    this.#sandbox.storage.remove("originalCredentials");
  }

  /** Another version may read kept answers differently. */
  #checkAppVersion(): void {
    const version = appVersion.text();
    if (local.get("appVersion") === version) return;
    for (const key of ["dataCache", "discoveredRoutersCache"]) local.remove(key);
    local.set("appVersion", version);
  }

  #reveal(): void {
    if (!this.#isSplashHidden) void splashScreen.hide();
    this.#isSplashHidden = true;
    void statusBar.show();
    document.getElementById("startWidget")?.classList.remove("out");
    document.getElementById("rootSpinner")?.remove();
  }
}
