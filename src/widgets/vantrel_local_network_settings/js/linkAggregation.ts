/*
 * Shows one switch that joins two LAN ports, with instructions naming the ports by their labels. A
 * change of the switch saves the opposite of the draft's value, and the page is drawn from that
 * draft.
 */
import { html } from "lit-html";
import { live } from "lit-html/directives/live.js";
import { linkAggregationModel } from "../../../extensions/models/routerAdminModel";
import { SettingsPage } from "../../../extensions/views/settingsPage";
import { row } from "../../../partials/row";
import { t } from "../../../runtime/text/translate";

/** The router counts its ports from 0, their labels from 1. */
export function aggregatedPorts() {
  // Without stored ports, 1 and 2 become the labels 2 and 3; a stored [0, 3] becomes 1 and 4.
  const [first = 1, second = 2] = linkAggregationModel.get("aggregatedPorts") ?? [];
  return { firstPort: first + 1, secondPort: second + 1 };
}

/** Two LAN ports as one. The switch saves at once. */
export class LinkAggregation extends SettingsPage<typeof linkAggregationModel> {
  override viewName = "linkAggregation";
  override headerText = "Link Aggregation";
  override model = this.draftOf(linkAggregationModel);
  override isEditable = false;
  protected override confirmsSave = false;

  /**
   * The new value comes from the model, not from the checkbox, so the two must agree before each
   * tap.
   */
  override events = { "change .switch": () => this.saveValue("isEnabled", !this.model.get("isEnabled")) };

  override content() {
    // A tap changes the checkbox without lit knowing. live() compares with the element itself, so
    // drawing an unchanged model puts the switch back.
    const control = html`<input class="switch" type="checkbox" role="switch" .checked=${live(this.model.get("isEnabled"))} />`;
    return html`
      <div class="card">${row({ title: t("Enable Aggregation"), control })}</div>
      <p class="explanation">
        ${t("Link aggregation allows you to combine two LAN ethernet ports to create a virtual port for increased speed (2 Gbps) and reliability.")}
      </p>
      <p class="explanation">
        ${t("If you have a NAS or network switch that supports link aggregation, turn on the feature and connect it to ports {firstPort} and {secondPort} on the back of your router with two ethernet cables.", aggregatedPorts())}
      </p>
    `;
  }
}
