import { html } from "lit-html";
import picture from "../../../assets/setup/privacy.svg";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { settings } from "../../../runtime/settings";
import { t } from "../../../runtime/text/translate";
import { commitments } from "../../../shared/privacyPledge";
import { webLinkEvents } from "./webLink";

/** The maker's short privacy statement. */
export class PrivacyPledge extends PageBaseView {
  override viewName = "privacyPledge";
  override restart = true;
  override events = webLinkEvents;

  override content() {
    return html`
      <div class="card pledgeTitle">
        <h1>${t("Our Privacy Pledge")}</h1>
        <img src=${picture} alt="" />
      </div>
      <div class="card padded">
        <p><strong>${t("Vantrel takes your privacy and security very seriously.")}</strong></p>
        <ul class="commitments">${commitments().map((commitment) => html`<li>${commitment}</li>`)}</ul>
      </div>
      <button class="button" data-url=${settings.privacyPledgePage}>${t("Read the full pledge")}</button>
    `;
  }
}
