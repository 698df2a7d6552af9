import check from "icon:check";
import { html } from "lit-html";
import picture from "../../../assets/products/node.svg";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { icon } from "../../../partials/icon";
import { settings } from "../../../runtime/settings";
import { local } from "../../../runtime/store";
import { t } from "../../../runtime/text/translate";
import { linkToExternalWebsite } from "../../../shared/sharedFunctions/webPages";

const productName = "Nimbra Mesh";
const referral = new URLSearchParams({
  utm_source: "vantrel_app",
  utm_medium: "referral",
  utm_campaign: "nimbra_mesh",
  utm_id: "app_rev_tracking",
});
const url = `${settings.productPage}?${referral}`;

/** Presents a product, with a button to its page in the maker's shop. */
export class Store extends PageBaseView {
  override viewName = "store";
  override headerText = "Vantrel Store";
  override restart = true;

  override events = {
    "tap .viewProduct": () => {
      linkToExternalWebsite(url);
      this.sandbox.mintReport.logEvent("Store - View Product", { url, productName });
    },
  };

  /** The menu looks at this each time it opens, for its red dot. */
  override afterOpen(): void {
    local.set("newStoreInfoChecked", true);
  }

  override content() {
    const merits = [t("Coverage you can count on"), t("Lightning fast setup"), t("3 year warranty")];
    return html`
      <div class="card padded product">
        <span class="tag">New</span>
        <h2>${productName}</h2>
        <img src=${picture} alt="" />
        <ul>${merits.map((merit) => html`<li>${icon(check)} ${merit}</li>`)}</ul>
        <button class="button primary viewProduct">${t("View product")}</button>
        <p>${t("Available in 1, 2 and 3 pack")}</p>
      </div>
    `;
  }
}
