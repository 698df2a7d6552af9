import mesh from "icon:hub";
import { html, nothing } from "lit-html";
import { keptDevices } from "../../../extensions/ui/menu/routerName";
import { tile } from "../../../partials/tile";
import { globalEvent } from "../../../runtime/globalEvent";
import type { ViewOptions } from "../../../runtime/mvc/view";
import { t } from "../../../runtime/text/translate";
import { DashboardTile } from "../../../shared/tile";
import { nodeCount } from "./nodes/nodeCount";

/** How many nodes the mesh has, and whether one is offline. It draws from the kept device list. */
export default class NodesTile extends DashboardTile {
  #nodes: readonly { isOnline: boolean }[] = [];

  override initialize(options: ViewOptions): void {
    super.initialize(options);
    // A node is removed on another screen, while the tile is closed.
    globalEvent.on("heralds:successRemoveNode", () => {
      this.sandbox.sharedModels.devicelist?.deviceCollection.forceUpdate().catch(() => {});
    });
  }

  override listen(): void {
    for (const event of ["slaveDevicesFetched", "postSetupWaitingForChildren"] as const) {
      this.listenTo(globalEvent, event, () => this.update());
    }
  }

  override template() {
    // A list that was dropped from the cache is about to come anew.
    this.#nodes =
      keptDevices()?.filter(({ isAuthority, nodeType }) => isAuthority || nodeType) ?? this.#nodes;
    const title = t("Nodes");
    if (this.#nodes.length === 0) return tile({ drawing: mesh, title, tone: "off", status: t("Loading...") });
    const count = this.#nodes.filter(({ isOnline }) => !isOnline).length;
    return tile({
      drawing: mesh,
      title,
      status: html`${nodeCount(this.#nodes.length)}${count > 0 ? ` · ${t("{count} offline", { count })}` : nothing}`,
      tone: count > 0 ? "bad" : "on",
      view: "vantrel_router_admin/nodes",
    });
  }
}
