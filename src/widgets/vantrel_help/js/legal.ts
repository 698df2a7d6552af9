import { html } from "lit-html";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { settings } from "../../../runtime/settings";
import { t } from "../../../runtime/text/translate";
import {
  getUrlForEula,
  getUrlForPrivacyPolicy,
  getUrlForTermsOfService,
} from "../../../shared/sharedFunctions/webPages";
import { rightsNotice } from "./rightsNotice";
import { webLink, webLinkEvents } from "./webLink";

/** Links to the legal documents. */
export class Legal extends PageBaseView {
  override viewName = "legal";
  override events = webLinkEvents;

  override content() {
    return html`
      <h1 class="pageTitle">${t("Legal")}</h1>
      <div class="card">
        ${webLink(t("End-User License Agreement"), getUrlForEula())}
        ${webLink(t("Terms of Use"), getUrlForTermsOfService())}
        ${webLink(t("Privacy Policy"), getUrlForPrivacyPolicy())}
        ${webLink(t("Third Party Licenses"), `${settings.knowledgeBase}/support-article?articleNum=155199`)}
      </div>
      ${rightsNotice()}
    `;
  }
}
