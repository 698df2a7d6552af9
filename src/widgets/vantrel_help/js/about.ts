import { html } from "lit-html";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { symbol } from "../../../partials/logo";
import { row } from "../../../partials/row";
import { appVersion } from "../../../plugins/app-version";
import { settings } from "../../../runtime/settings";
import { t } from "../../../runtime/text/translate";
import { rightsNotice } from "./rightsNotice";

/** The maker, its documents and the app's version. */
export class About extends PageBaseView {
  override viewName = "about";
  override headerText = "About Vantrel";

  override content() {
    const withoutBuild = appVersion.text().split(".").slice(0, -1).join(".");
    return html`
      <div class="maker subline">${symbol()} <p>${t("Wi-Fi that simply works, in every room of your home.")}</p></div>
      <h2 class="sectionTitle">${t("Our pledge to you")}</h2>
      <div class="card">${row({ title: t("Privacy Pledge"), view: "vantrel_help/privacyPledge" })}</div>
      <h2 class="sectionTitle">${t("Documents")}</h2>
      <div class="card">${row({ title: t("Legal"), view: "vantrel_help/legal" })}</div>
      <h2 class="sectionTitle">${t("App version")}</h2>
      <div class="card">${row({ title: withoutBuild, subtitle: settings.releaseDate })}</div>
      ${rightsNotice()}
    `;
  }
}
