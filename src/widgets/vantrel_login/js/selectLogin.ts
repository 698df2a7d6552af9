/*
 * Lets the user choose between signing in with an email address and with the router's password.
 * Both rows lead to the same login2 screen, and the loginType option that goes along tells it
 * which way was chosen. A link below the rows leads to signup for those who have no account yet.
 */
import mail from "icon:mail";
import router from "icon:router";
import { html } from "lit-html";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { symbol } from "../../../partials/logo";
import { row } from "../../../partials/row";
import { t } from "../../../runtime/text/translate";

/** The account or the router's password: which of the two does the user know? */
export class SelectLoginView extends PageBaseView {
  override viewName = "selectLogin";

  /**
   * The rows name the same view, so only their class decides the loginType. A class renamed in
   * content() has to be renamed here too, or its tap no longer passes "cloud" or "admin".
   */
  override events = {
    "tap .byEmail": () => this.navigate("vantrel_login/login2", { loginType: "cloud" }),
    "tap .byPassword": () => this.navigate("vantrel_login/login2", { loginType: "admin" }),
  };

  override title() {
    return symbol();
  }

  override content() {
    return html`
      <h2 class="claim">${t("Choose a way to log into your router")}:</h2>
      <div class="card">
        ${row({
          class: "byEmail",
          view: "vantrel_login/login2",
          drawing: mail,
          title: t("Use my email address"),
          subtitle: t("Manage settings at home or away from home. Used by most."),
        })}
        ${row({
          class: "byPassword",
          view: "vantrel_login/login2",
          drawing: router,
          title: t("Use router password"),
          subtitle: t("Used when home, with or without internet access (for troubleshooting)."),
        })}
      </div>
      <p class="footnote">
        ${t("New here?")}
        <button type="button" class="link navigate" data-view="signup">${t("Create an Email Login")}</button>
      </p>
    `;
  }
}
