/*
 * Lists links to two tool screens, leaving out a link whose path `screenExists` does not know, and
 * offers no way back. With neither screen present the page has no content at all, rather than an
 * empty card.
 */
import { html, nothing } from "lit-html";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { screenExists } from "../../../features/screens";
import { row } from "../../../partials/row";
import { t } from "../../../runtime/text/translate";

/** Where the app begins until signing in is built. */
export class Landing extends PageBaseView {
  override viewName = "landing";
  override headerText = "Home network";

  override hasBackButton() {
    return false;
  }

  override content() {
    const tools = [
      { view: "vantrel_home_devices", title: t("Devices at home") },
      { view: "vantrel_parts", title: t("Parts of the screens") },
    ].filter(({ view }) => screenExists(view));
    return tools.length > 0 ? html`<div class="card">${tools.map(row)}</div>` : nothing;
  }
}
