/*
 * Draws a menu of two rows, one leading to the nodes' names and one to their lights. The LED
 * service that the router supports decides where the light row leads: version 4 to the newer
 * screen, version 3 to the older one, and neither to the guide. With version 4 the mode is fetched
 * after opening, so the row is drawn first with what the model holds and again when the answer is
 * in.
 */
import { html } from "lit-html";
import { vrex } from "../../../../corvex-lib/corvex-vrex";
import { nodeLightSettings } from "../../../../extensions/models/routerAdminModel";
import { PageBaseView } from "../../../../extensions/views/pageBaseView";
import { row } from "../../../../partials/row";
import { t } from "../../../../runtime/text/translate";
import { lightModeOf, lightModes } from "../lights/lightModes";

const hasLightModes = () => vrex.isServiceSupported("/routerleds/RouterLEDs4");

/** The way to the nodes' names and lights. */
export class NodeSettings extends PageBaseView {
  override viewName = "nodeSettings";
  override headerText = "Node Settings";

  override afterOpen(): void {
    this.update();
    // The model tells the user of a failure.
    if (hasLightModes())
      nodeLightSettings.fetch().then(
        () => this.update(),
        () => {},
      );
  }

  override content() {
    return html`
      <div class="card">
        ${row({ title: t("Node Name"), view: "vantrel_router_admin/nodeNames" })} ${lightRow()}
      </div>
    `;
  }
}

function lightRow() {
  const title = t("Node Light");
  if (hasLightModes()) {
    // This is false while the settings are unknown, so the row names no mode that has not been
    // read.
    const value =
      nodeLightSettings.isKnown && t(lightModes[lightModeOf(nodeLightSettings.attributes)].summary);
    return row({ title, value, view: "vantrel_router_admin/nodeLightNew" });
  }
  const hasNightMode = vrex.isServiceSupported("/routerleds/RouterLEDs3");
  return row({
    title,
    view: hasNightMode ? "vantrel_router_admin/nodeLight" : "vantrel_router_admin/lightGuide",
  });
}
