import { html } from "lit-html";
import phoneSettings from "../../../assets/login/phone-settings.svg?no-inline";
import wifiList from "../../../assets/login/wifi-list.svg?no-inline";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { t } from "../../../runtime/text/translate";
import { needsRecoveryKey } from "./localSelect";

/** No router answers: tells how to join its Wi-Fi, and looks again. */
export class CheckLocalConnection extends PageBaseView {
  override viewName = "checkLocalConnection";
  override restart = true;
  override eraseFromHistory = true;
  override pageTransition = true;

  override events = {
    "tap .close": () => this.backButtonCallback(),
    "tap .tryAgain": () => this.#searchAgain(),
  };

  override hasBackButton() {
    return false;
  }

  override headerAction() {
    return html`<button type="button" class="close">${t("Close")}</button>`;
  }

  override content() {
    return html`
      <h1 class="claim">${t("Connect to your router's Wi-Fi")}</h1>
      <p class="notFound" role="status">
        ${t("Unable to detect a connection to your router, try the steps below or check your router.")}
        <button type="button" class="link navigate" data-view="routerTips">${t("Router Tips.")}</button>
      </p>
      <ol class="numbered card padded">
        <li>
          <p>${t("Open your phone's Settings, find and tap on Wi-Fi")}</p>
          <img src=${phoneSettings} alt="" />
        </li>
        <li>
          <p>${t("On your Wi-Fi list, select your router's Wi-Fi name and enter your Wi-Fi password")}</p>
          <img src=${wifiList} alt="" />
        </li>
      </ol>
      <button type="button" class="button primary tryAgain">${t("Try Again")}</button>
    `;
  }

  async #searchAgain(): Promise<void> {
    const { discoveredRouters } = this.sandbox;
    await discoveredRouters.clearAndSearch({ showSpinner: true });
    if (!this.isOpen) return;
    const router = discoveredRouters.getLocal();
    if (discoveredRouters.getAdminable().length === 0)
      this.navigate("vantrel_login/login2", { loginType: "local" });
    else
      this.navigate(
        router && needsRecoveryKey(router) ? "vantrel_login/enterNodePin" : "vantrel_login/adminLogin",
      );
  }

  override backButtonCallback(): void {
    this.navigate("vantrel_login/login2", { loginType: "cloud" });
  }
}
