import { html } from "lit-html";
import noHome from "../../../assets/login/no-network.svg?no-inline";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { row } from "../../../partials/row";
import { t } from "../../../runtime/text/translate";
import { setupMachine } from "../../../shared/machines/setupMachine";

/** The account has no network yet. */
export class NoAssociatedNetworksView extends PageBaseView {
  override viewName = "noAssociatedNetworks";
  override bypassResumeLogic = true;

  override events = {
    "tap .setUp": () => setupMachine.send("START"),
    "tap .logOut": () => {
      this.sandbox.uiInterface.showSpinner();
      this.sandbox.authentication.logout();
    },
  };

  override hasBackButton() {
    return false;
  }

  override content() {
    return html`
      <img class="picture" src=${noHome} alt="" />
      <h1 class="claim">${t("You haven't added a router or mesh WiFi system to your account.")}</h1>
      <p class="subline">${t("Let's fix that.")} ${t("What do you want to do?")}</p>
      <div class="card">
        ${row({ view: "vantrel_login/asociateNetwork", title: t("Add an existing router or mesh WiFi system") })}
        ${row({ class: "setUp", arrow: true, title: t("Set up a new router or mesh WiFi system") })}
      </div>
      <button type="button" class="button plain logOut">${t("Log out")}</button>
    `;
  }

  override afterOpen(): void {
    this.sandbox.uiInterface.hideSpinner();
    this.sandbox.nativeCommunicationsManager.clearWebViewNavigation();
  }

  /** There is nothing to go back to. */
  override backButtonCallback(): void {}
}
