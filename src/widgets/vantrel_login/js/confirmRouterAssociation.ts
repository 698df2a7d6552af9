import { html, nothing } from "lit-html";
import newNetwork from "../../../assets/login/new-network.svg?no-inline";
import { unknownName } from "../../../extensions/connectivity/phone";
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
  #ssid = "";

  override events = { "tap .skip": () => this.#skip() };

  override beforeRender(): void {
    globalEvent.emit("finishStartup");
    this.#takeName(session.get("ssid"));
    if (!this.#ssid) void this.sandbox.connectivity.getSSID().then((ssid) => this.#takeName(ssid));
    associatedNetworks
      .fetch()
      .then(() => {
        this.#hasOthers = associatedNetworks.length > 0;
        this.update();
      })
      .catch(() => {});
  }

  override content() {
    return html`
      <img class="picture" src=${newNetwork} alt="" />
      <h1 class="claim">${t("We found a new network")}</h1>
      <p class="subline">
        ${this.#ssid ? markup("Add {ssid} to your account?", { ssid: html`<bdi>${this.#ssid}</bdi>` }) : t("Add this network to your account?")}
      </p>
      <button type="button" class="button primary navigate" data-view="routerAssociation">${t("Add to account")}</button>
      ${
        this.#hasOthers
          ? html`<button type="button" class="button plain skip">${t("Don't add")}</button>`
          : nothing
      }
    `;
  }

  /** Some phones keep it to themselves. */
  #takeName(ssid: string | null | undefined): void {
    this.#ssid = ssid && ssid !== unknownName ? ssid : "";
    this.update();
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
