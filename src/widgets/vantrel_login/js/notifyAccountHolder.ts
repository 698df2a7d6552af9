import { html } from "lit-html";
import letter from "../../../assets/login/letter.svg?no-inline";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { t } from "../../../runtime/text/translate";

/** The router has an owner, who is to know when somebody else gives it a new password. */
export class NotifyAccountHolderView extends PageBaseView {
  override viewName = "notifyAccountHolder";

  override events = {
    "tap .neverMind": () => {
      this.sandbox.history.remove("vantrel_login/enterNodePin");
      this.sandbox.history.back();
    },
  };

  override content() {
    return html`
      <img class="picture" src=${letter} alt="" />
      <h1 class="claim">${t("The account holder will be notified if this router password is changed")}</h1>
      <button type="button" class="button primary navigate" data-view="createNodePassword">${t("Continue")}</button>
      <button type="button" class="button plain neverMind">${t("Never mind")}</button>
    `;
  }
}
