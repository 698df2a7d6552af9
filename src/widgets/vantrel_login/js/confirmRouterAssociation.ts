import { html, nothing } from "lit-html";
import newNetwork from "../../../assets/login/new-network.svg?no-inline";
import { associatedNetworks } from "../../../extensions/models/account";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { globalEvent } from "../../../runtime/globalEvent";
import { session } from "../../../runtime/store";
import { markup, t } from "../../../runtime/text/translate";

/** The router at home belongs to nobody: it can join the account. */
export class ConfirmRouterAssociationView extends PageBaseView {
  override viewName = "confirmRouterAssociation";
  /** Who has no other network can only take this one. */
  #hasOthers = false;

  override events = { "tap .skip": () => this.#skip() };

  override beforeRender(): void {
    globalEvent.emit("finishStartup");
    associatedNetworks
      .fetch()
      .then(() => {
        this.#hasOthers = associatedNetworks.length > 0;
        this.update();
      })
      .catch(() => {})
      .finally(() => this.sandbox.uiInterface.hideSpinner());
  }

  override hasBackButton() {
    return false;
  }

  override content() {
    // Some phones keep the name to themselves.
    const ssid = session.get("ssid")?.replace(/^<unknown ssid>$/, "");
    return html`
      <img class="picture" src=${newNetwork} alt="" />
      <h1 class="question">${t("We found a new network")}</h1>
      <p class="lead">
        ${markup("Add {ssid} to your account?", { ssid: html`<bdi>${ssid || t("this network")}</bdi>` })}
      </p>
      <button type="button" class="button primary navigate" data-view="routerAssociation">${t("Add to account")}</button>
      ${
        this.#hasOthers
          ? html`<button type="button" class="button plain skip">${t("Don't add")}</button>`
          : nothing
      }
    `;
  }

  #skip(): void {
    const { authentication } = this.sandbox;
    authentication.skipAssociate(true);
    void authentication.auto("cloud");
  }

  override backButtonCallback(): void {
    this.sandbox.authentication.logout();
  }
}
