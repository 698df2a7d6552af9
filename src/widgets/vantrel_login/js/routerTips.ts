/*
 * Shows a short numbered list of router checks, with a line below it that leads to support. The
 * tips are wrapped in text() when the module loads and pass through t() only while content() draws
 * them.
 */
import close from "icon:close";
import { html } from "lit-html";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { icon } from "../../../partials/icon";
import { markup, t, text } from "../../../runtime/text/translate";
import { makeTappable } from "../../../shared/sharedFunctions/passwordMessages";

const tips = [
  text("Make sure your router is powered on."),
  text("Double check you entered in the password for your Wi-Fi correctly."),
  text("If you're still having trouble, try restarting your router."),
];

export class RouterTips extends PageBaseView {
  override viewName = "routerTips";
  override headerText = "Router Tips";
  override restart = true;

  /**
   * The span sits inside the translated sentence in content(), so a translation has to keep its
   * tags or there is nothing to tap.
   */
  override events = {
    "tap .support span": () => this.callUs(),
  };

  override afterRender(): void {
    makeTappable(this.el);
  }

  /**
   * The close button from headerAction() is the way out instead, and leads to
   * checkLocalConnection.
   */
  override hasBackButton() {
    return false;
  }

  override headerAction() {
    return html`
      <button type="button" class="navigate" data-view="checkLocalConnection">
        ${icon(close, { label: t("Close") })}
      </button>
    `;
  }

  override content() {
    return html`
      <ol class="numbered card padded">${tips.map((tip) => html`<li><p>${t(tip)}</p></li>`)}</ol>
      <p class="support footnote">
        ${markup("If these steps don't solve your issue, contact <span>Vantrel support</span>.")}
      </p>
    `;
  }
}
