/*
 * Shows two illustrated instructions for joining the router's Wi-Fi and repeats the search on
 * request. The buttons send CLOSE, TIPS or RETRY, and answers maps them to a navigation or to
 * #searchAgain. What that search finds decides between three sign-in pages.
 */
import { html } from "lit-html";
import phoneSettings from "../../../assets/login/phone-settings.svg?no-inline";
import wifiList from "../../../assets/login/wifi-list.svg?no-inline";
import { t } from "../../../runtime/text/translate";
import { numbered, type Step } from "../../../shared/stepLayout";
import { StepPage } from "../../../shared/stepPage";
import { needsRecoveryKey } from "./localSelect";

/**
 * CLOSE and TIPS also stand as plain data-event strings in the markup, where the compiler does not
 * compare them with this type. A new name has to go into both places.
 */
type Event = "CLOSE" | "TIPS" | "RETRY";

/** No router answers: tells how to join its Wi-Fi, and looks again. */
export class CheckLocalConnection extends StepPage<Event> {
  override viewName = "checkLocalConnection";
  override eraseFromHistory = true;
  override pageTransition = true;

  readonly answers = {
    CLOSE: () => this.backButtonCallback(),
    TIPS: () => this.navigate("vantrel_login/routerTips"),
    RETRY: () => this.#searchAgain(),
  };

  step(): Step<Event> {
    const illustrated = (text: string, picture: string) => html`<p>${text}</p><img src=${picture} alt="" />`;
    return {
      leave: undefined,
      headerAction: html`<button data-event="CLOSE">${t("Close")}</button>`,
      title: t("Connect to your router's Wi-Fi"),
      body: html`
        <p class="notFound" role="status">
          ${t("Unable to detect a connection to your router, try the steps below or check your router.")}
          <button class="link" data-event="TIPS">${t("Router Tips.")}</button>
        </p>
        ${numbered(
          illustrated(t("Open your phone's Settings, find and tap on Wi-Fi"), phoneSettings),
          illustrated(
            t("On your Wi-Fi list, select your router's Wi-Fi name and enter your Wi-Fi password"),
            wifiList,
          ),
        )}
      `,
      main: ["RETRY", t("Try Again")],
    };
  }

  async #searchAgain(): Promise<void> {
    const { discoveredRouters } = this.sandbox;
    await discoveredRouters.clearAndSearch({ showSpinner: true });
    // The user may have left while the search ran. Without this check its result would pull them
    // away from the page they went to.
    if (!this.isOpen) return;
    const router = discoveredRouters.getLocal();
    // With no adminable router the local sign-in form opens, whatever getLocal gave. Otherwise
    // only a local router that needs its recovery key leads to enterNodePin; an absent one leads
    // to adminLogin.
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
