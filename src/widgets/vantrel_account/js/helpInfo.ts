import { html } from "lit-html";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { t } from "../../../runtime/text/translate";

/** Explains the account screen. */
export class HelpInfo extends PageBaseView {
  override viewName = "helpInfoSubPage";
  override headerText = "Help";

  override content() {
    return html`
      <h2 class="sectionTitle">${t("My Account")}</h2>
      <p class="card padded">
        ${t("My Account is a tool for managing your Vantrel Skylane account. Change account details or sign up for news and updates from Vantrel.")}
      </p>
    `;
  }
}
