import { html } from "lit-html";
import { nodesCollection } from "../../../../extensions/models/devicelist/nodes";
import { PageBaseView } from "../../../../extensions/views/pageBaseView";
import { row } from "../../../../partials/row";
import { repairNodes } from "./readNodes";

/** The nodes by name, to choose the one to rename. */
export class NodeNames extends PageBaseView {
  override viewName = "nodeNames";
  override headerText = "Node Name";
  override events = {
    "tap .nodeNameCell": (_: Event, { dataset }: HTMLElement) => {
      const model = nodesCollection.get(dataset["id"] ?? "");
      if (model) this.navigate("vantrel_router_admin/editNodeName", { model });
    },
  };

  override afterOpen(): void {
    // Without a device list there is nothing to repair.
    nodesCollection.fetch().then(repairNodes, () => {});
    this.update();
  }

  override listen(): void {
    this.listenTo(nodesCollection, "collectionSync", () => this.update());
  }

  override content() {
    const rows = nodesCollection.map(({ attributes: { deviceName, deviceID } }) =>
      row({ title: deviceName, id: deviceID, class: "nodeNameCell", arrow: true }),
    );
    return html`<div class="card">${rows}</div>`;
  }
}
