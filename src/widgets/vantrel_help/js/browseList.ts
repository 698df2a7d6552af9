import { html, nothing } from "lit-html";
import { vrex } from "../../../corvex-lib/corvex-vrex";
import { mintReport } from "../../../extensions/reports/mintReport";
import { row } from "../../../partials/row";
import { navigateUnchecked } from "../../../runtime/navigate";
import { t } from "../../../runtime/text/translate";
import { getUrlForKbByArticle } from "../../../shared/sharedFunctions/webPages";
import { webLink } from "./webLink";

/** Rows that open the app's own help pages. A row with an id is reported under that name. */
export function browseList() {
  const hasStorage =
    vrex.isFeatureSupported("ExternalStorage") || vrex.isFeatureSupported("NodesExternalStorage");
  const isGaming = vrex.isServiceSupported("/gamingprioritization/GamingPrioritization");
  return html`
    <div class="card browseList">
      ${row({ title: t("Dashboard"), view: "vantrel_homescreen/helpInfo" })}
      ${row({ title: t("Network Administration"), view: "vantrel_router_admin/helpInfo" })}
      ${row({ title: t("Devices"), view: "vantrel_devicelist/helpInfo" })}
      ${row({ title: t("Guest Access"), view: "vantrel_guest_access/helpInfo" })}
      ${isGaming ? row({ title: t("Mobile Gaming"), view: "vantrel_prioritization/helpInfo" }) : webLink(t("Priority"), getUrlForKbByArticle(203482))}
      ${row({ title: t("Speed Check"), view: "vantrel_nodes_speed_test/helpInfo" })}
      ${row({ title: t("Vantrel Vigil"), view: "vantrel_monitoring/helpInfo" })}
      ${row({ title: t("Notifications"), view: "vantrel_notifications/helpInfo", id: "Notification" })}
      ${hasStorage ? row({ title: t("External Storage"), view: "vantrel_external_storage/helpInfo", id: "External Storage" }) : nothing}
    </div>
  `;
}

export const browseListEvents = {
  "tap .browseList [data-id]": (_: Event, { dataset: { id, view = "" } }: HTMLElement) => {
    mintReport.logView(`Help: Browse by - ${id}`);
    navigateUnchecked(view);
  },
};
