/*
 * Tells the user what a report contains, in two versions that share the general texts of
 * reportContents. ReportPreview adds the current values of this phone and its connection, read
 * anew whenever the content is rendered. ReportPreviewHelp shows the general texts alone and reads
 * neither the device nor the session.
 */
import { html } from "lit-html";
import { PageBaseView } from "../../../../extensions/views/pageBaseView";
import { row } from "../../../../partials/row";
import { appVersion } from "../../../../plugins/app-version";
import { t } from "../../../../runtime/text/translate";
import { phoneName } from "./phoneNames";

/** What a report carries, with this phone's values. */
export class ReportPreview extends PageBaseView {
  override viewName = "reportPreview";
  override headerText = "Network log details";
  override restart = true;

  override beforeRender(): void {
    // The report page passes its own path here, so that going back returns to the message being
    // written.
    this.backButtonPath = this.options.backButtonPath;
  }

  override content() {
    // The defaults cover a missing window.device as well as single missing fields. The rows then
    // stay blank instead of showing "undefined".
    const { manufacturer = "", model = "", platform = "", version = "" } = window.device ?? {};
    const { connectivity, discoveredRouters } = this.sandbox;
    // The time is that of rendering, in UTC, and not the moment at which a report is sent.
    return html`
      <p class="explanation">${t("To help us diagnose your network, the following information will be sent to customer support.")}</p>
      <div class="card">
        ${row({ title: t("Application Version"), value: appVersion.text() })}
        ${row({ title: t("Device Model"), value: `${manufacturer} ${phoneName(model)}` })}
        ${row({ title: t("OS Version"), value: `${platform} ${version}` })}
        ${row({ title: t("Login Type"), value: connectivity.getCredentials().loginType })}
        ${row({ title: t("WAN Connection"), value: discoveredRouters.connectionType })}
        ${row({ title: t("Time"), value: new Date().toUTCString() })}
      </div>
      ${reportContents()}
    `;
  }
}

/** The same in general words. */
export class ReportPreviewHelp extends PageBaseView {
  override viewName = "reportPreviewHelp";
  override headerText = "Report an issue";

  override content() {
    return html`
      <p class="explanation">${t("To better help us diagnose this problem, when you report an issue, the following information will be sent with your description of the issue:")}</p>
      ${reportContents()}
    `;
  }
}

/**
 * A constant may stand below the classes that use it, because they call it only on rendering, when
 * the module has been fully evaluated.
 */
const reportContents = () => html`
  <h2 class="sectionTitle">${t("System information")}</h2>
  <p class="card padded">${t("Router settings including all IP addresses used, information on your wireless environment, including connected devices. The timeline of operation since last reboot.")}</p>
  <h2 class="sectionTitle">${t("Application information")}</h2>
  <p class="card padded">${t("App related settings, usage information: data sent to and from the router through the application. Information about the device the app is installed on.")}</p>
`;
