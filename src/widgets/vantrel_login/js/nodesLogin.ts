import chevronRight from "icon:chevron_right";
import { html } from "lit-html";
import home from "../../../assets/login/home.svg?no-inline";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { icon } from "../../../partials/icon";
import { symbol } from "../../../partials/logo";
import { globalEvent } from "../../../runtime/globalEvent";
import { navigate, navigateUnchecked } from "../../../runtime/navigate";
import type { CommonOptions } from "../../../runtime/screenPaths";
import { getLastView } from "../../../runtime/screens";
import { settings } from "../../../runtime/settings";
import { local, session } from "../../../runtime/store";
import { t } from "../../../runtime/text/translate";
import { setupMachine } from "../../../shared/machines/setupMachine";

declare module "../../../runtime/globalEvent" {
  interface GlobalEvents {
    /** The landing screen is shown: a setup may begin without a sign-in. */
    offlineNodeSetup: [];
    /** The user signs in first. */
    onlineNodeSetup: [];
    /** No setup runs any more. */
    setupFinished: [];
  }
}

/** The first screen: sign in, or set up something new. */
export class NodesLoginView extends PageBaseView {
  override viewName = "nodesLogin";
  override restart = true;
  /** Somebody without a connection may still want to set up a router. */
  readonly preventDialogs = ["offline"];
  override callable = { startNimbra: () => this.startNimbra() };
  #hasOpened = false;

  override events = {
    "tap .logIn": () => this.logIn(),
    "tap .launchSetup": () => this.startNimbra(),
  };

  override template() {
    return html`
      <div class="landing">
        <h1 class="maker">${symbol()} <span aria-hidden="true">${settings.manufacturer}</span></h1>
        <img class="picture" src=${home} alt="" />
        <section class="ways">
          <p>${t("Already using a Vantrel product?")}</p>
          <button type="button" class="button logIn">${t("Log in")}</button>
          <button type="button" class="launchSetup">
            <span class="text">${t("Have a new Vantrel product?")} <strong>${t("Launch setup")}</strong></span>
            ${icon(chevronRight, { directed: true })}
          </button>
        </section>
      </div>
    `;
  }

  override afterRender(): void {
    globalEvent.emit("offlineNodeSetup");
  }

  override afterOpen(): void {
    // A setup that the user has left gives back the sign-in from before it.
    void this.sandbox.connectivity.restoreCredentials();
    globalEvent.emit("setupFinished");
    this.sandbox.connectivity.clearOffline();
    if (!this.#hasOpened) {
      this.#hasOpened = true;
      globalEvent.emit("finishStartup");
      this.sandbox.uiInterface.hideSpinner();
    }
    // The iPhone's host draws a screen of its own over this one.
    if (this.sandbox.nativeCommunicationsManager.getVersion()) this.sandbox.uiInterface.showSpinner();
  }

  override afterFinishOpen(): void {
    // The first screen of a run slides nowhere.
    if (!getLastView()) this.#continue();
  }

  override afterTransition(): void {
    this.#continue();
  }

  /** To where the app was to go on after a restart. */
  #continue(): void {
    const path = session.get("restartPath");
    if (path === null) return;
    session.remove("restartPath");
    if (/cloudlogin/i.test(path)) this.#openLogin("cloud");
    else if (/adminlogin/i.test(path)) this.#openLogin("admin");
    else if (path !== "" && path !== "/") navigateUnchecked(path);
  }

  logIn(): void {
    const { ble } = this.sandbox;
    if (ble.get("isActive")) void ble.reset(true);
    globalEvent.emit("onlineNodeSetup");
    const loginType = local.get("lastLoginType");
    if (loginType) this.#openLogin(loginType, { backButtonPath: "vantrel_login/selectLogin" });
    else navigate("vantrel_login/selectLogin");
  }

  startNimbra(): void {
    setupMachine.send("START");
  }

  #openLogin(loginType: string, options: CommonOptions = {}): void {
    navigate("vantrel_login/login2", { loginType, ...options });
  }

  /** At the bottom of the stack the back key leaves the app. */
  override backButtonCallback(): void {
    this.sandbox.util.appNavigator.exitApp();
  }
}
