import { html, nothing } from "lit-html";
import { vrex } from "../../../corvex-lib/corvex-vrex";
import { mintReport } from "../../../extensions/reports/mintReport";
import { row } from "../../../partials/row";
import { t } from "../../../runtime/text/translate";

/** Rows that open the app's own help pages. A row's id names it in usage reports. */
export function browseList() {
  const hasStorage = vrex.isFeatureSupported("ExternalStorage") || vrex.isFeatureSupported("NodesExternalStorage");
  return html`
    <div class="card browseList">
      ${row({ title: t("Vantrel Vigil"), view: "vantrel_monitoring/helpInfo" })}
      ${row({ title: t("Notifications"), view: "vantrel_notifications/helpInfo", id: "Notification" })}
      ${hasStorage ? row({ title: t("External Storage"), view: "vantrel_external_storage/helpInfo", id: "External Storage" }) : nothing}
    </div>
  `;
}

export const browseListEvents = {
  "tap .browseList [data-id]": (_: Event, { dataset }: HTMLElement) =>
    mintReport.logView(`Help: Browse by - ${dataset["id"]}`),
};
