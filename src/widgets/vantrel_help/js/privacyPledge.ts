import { html } from "lit-html";
import picture from "../../../assets/setup/privacy.svg";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { settings } from "../../../runtime/settings";
import { t } from "../../../runtime/text/translate";
import { webLinkEvents } from "./webLink";

/** The maker's short privacy statement. The app does send usage reports, so it must not promise otherwise. */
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
        <ul class="commitments">
          <li>${t("Vantrel does not track your online activity.")}</li>
          <li>${t("Vantrel does not track the websites you visit or collect information about the content you view on the internet.")}</li>
          <li>${t("Vantrel has no tracking or advertising cookies.")}</li>
          <li>${t("Vantrel does not share your information with another company so that it can market to you.")}</li>
        </ul>
      </div>
      <button class="button" data-url="${settings.website}/privacy-pledge.html">${t("Read the full pledge")}</button>
    `;
  }
}
