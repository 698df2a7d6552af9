/*
 * Draws the mesh as nested lists, with connected and joining nodes in a tree and lost ones in a
 * flat list below. Each drawing starts afresh from the shared node collection plus the children
 * that a setup still waits for, and buildTree nests them by parent. Reads, collection syncs,
 * firmware changes and setup events each lead to a redraw. Polling of the device list is held back
 * while new children are awaited within their grace period, and is tried again at each setup
 * event.
 */
import close from "icon:close";
import offlineIcon from "icon:cloud_off";
import internet from "icon:language";
import { html, nothing } from "lit-html";
import { deviceManager } from "../../../../corvex-lib/device-manager";
import { devicelist } from "../../../../extensions/models/devicelist";
import type { NodeModel } from "../../../../extensions/models/devicelist/nodes";
import { firmwareUpdateCheck } from "../../../../extensions/models/firmwareUpdateModel";
import { updateModelNumber } from "../../../../extensions/productConfig/families";
import { PageBaseView } from "../../../../extensions/views/pageBaseView";
import { icon } from "../../../../partials/icon";
import { readState } from "../../../../partials/readState";
import { globalEvent } from "../../../../runtime/globalEvent";
import { t } from "../../../../runtime/text/translate";
import { postSetupMachine } from "../../../../shared/machines/postSetupMachine";
import { FirmwareOffer } from "../firmware";
import { backhaulParentOf, readNodes } from "./readNodes";
import { type RowNode, routerRow } from "./routerRow";
import { type Branch, buildTree, type Linked } from "./tree";

const { nodesCollection, deviceCollection } = devicelist;

/** `link` is also the class that colours the line to the node's parent. */
interface TreeNode extends Linked {
  /**
   * The first three grade the signal of an online node. "lost" covers both a listed node that is
   * offline and a new one whose grace period has run out.
   */
  link: "good" | "fair" | "weak" | "joining" | "lost";
  row: unknown;
}

/** The mesh as a picture: which node connects through which, how well, and which are offline. */
export class NodeTree extends PageBaseView {
  override viewName = "nodes";
  override headerText = "Nodes";
  override restart = true;
  readonly #firmware = new FirmwareOffer(this);
  override callable = this.#firmware.callable;
  #isWelcomeClosed = false;
  #hasReadFailed = false;

  override events = {
    "tap .closeWelcome": () => {
      this.#isWelcomeClosed = true;
      this.update();
    },
  };

  override afterOpen(): void {
    this.#firmware.isDisabled = false;
    pollUnlessWaiting();
    void this.#read();
  }

  override listen(): void {
    const update = () => this.update();
    this.listenTo(nodesCollection, "collectionSync", update);
    this.listenTo(firmwareUpdateCheck, "change", update);
    this.listenTo(globalEvent, "postSetupWaitingForChildren", () => {
      // The event may mean that the waiting is over, so polling gets another chance to start
      // before the redraw.
      pollUnlessWaiting();
      update();
    });
    // Only in a mesh do the nodes follow the device list by themselves.
    if (!this.sandbox.connectivity.isNodesRouter) {
      this.listenTo(deviceCollection, "collectionSync", () => nodesCollection.fetch().catch(() => {}));
    }
  }

  override onResume(): void {
    void this.#read();
  }

  override headerAction() {
    return html`<button class="navigate" data-view="vantrel_router_admin/nodeSettings">${t("Settings")}</button>`;
  }

  override banners() {
    if (this.#isWelcomeClosed || !isWaitingForChildren()) return super.banners();
    return html`
      <div class="herald welcome">
        <p>${t("Congrats on the new nodes!")} <span>${t("After setup, your nodes need a minute to settle in.")}</span></p>
        <button class="iconButton closeWelcome" aria-label=${t("Close")}>${icon(close)}</button>
      </div>
      ${super.banners()}
    `;
  }

  override content() {
    // An empty collection means that the read is still running or has failed. The flag tells the
    // two apart, and the callback lets the user read again.
    if (nodesCollection.length === 0) {
      return readState(this.#hasReadFailed && t("Your nodes could not be loaded."), () => this.#read());
    }
    const nodes = [...nodesCollection.map((model) => this.#listed(model)), ...waitingNodes()];
    // Chosen by link and not by isOnline, because waiting nodes have no isOnline. These are drawn
    // without children, so an online child of a lost node still belongs to the tree above.
    const offline = nodes.filter(({ link }) => link === "lost");
    const master = nodesCollection.find((model) => model.get("isAuthority"));
    const online = buildTree(
      nodes.filter((node) => !offline.includes(node)),
      master?.id,
    );
    return html`
      ${this.#firmware.row()}
      <div class="card tree">
        <h2 class="row root"><span class="disc">${icon(internet)}</span> ${t("Internet")}</h2>
        ${branches(online)}
      </div>
      ${
        offline.length === 0
          ? nothing
          : html`
            <div class="card offlineTree">
              <h2 class="row root"><span class="disc">${icon(offlineIcon)}</span> ${t("Offline")}</h2>
              ${branches(offline.map((node) => ({ node, children: [] })))}
            </div>
          `
      }
    `;
  }

  async #read(): Promise<void> {
    // Cleared and redrawn before the read, so that a second try does not keep showing the old
    // failure.
    this.#hasReadFailed = false;
    this.update();
    // A read that succeeds but leaves no nodes counts as a failure too. Otherwise the screen would
    // go on looking as if it were loading.
    this.#hasReadFailed = !(await readNodes()) || nodesCollection.length === 0;
    this.update();
  }

  #listed(model: NodeModel): TreeNode {
    const node = model.attributes;
    // An absent index, as on a link without wireless data, becomes 3 and so counts as good.
    const strength = node.preferredConnection?.wireless?.signalStrengthIndex ?? 3;
    // The index picks from the pair: 0 gives "weak", 1 gives "fair", and 2 or more falls outside
    // it and gives "good". An offline node is "lost" whatever its last signal was.
    const link = node.isOnline ? ((["weak", "fair"] as const)[strength] ?? "good") : "lost";
    const status = node.isOnline ? undefined : t("Offline");
    const row = routerRow(node, { status, open: this.#opener(model) });
    return { id: node.deviceID, parentId: backhaulParentOf(node)?.deviceID, link, row };
  }

  /** An offline node leads to troubleshooting. */
  #opener(model: NodeModel): () => void {
    const { connectivity } = this.sandbox;
    const { isOnline, isAuthority, deviceID, deviceName, unit } = model.attributes;
    // Outside a mesh even an offline router opens its details. Only offline mesh nodes go on to
    // the troubleshooting below, where the parent node and the children have different screens.
    if (isOnline || !connectivity.isNodesRouter)
      return () => this.navigate("vantrel_router_admin/routerDetails", { model });
    const networkDevice = {
      friendlyName: deviceName,
      ssid: connectivity.getCurrentRadio()?.settings.ssid ?? "",
      uuid: deviceID,
      serialNumber: unit.serialNumber,
      modelNumber: updateModelNumber(model.get("model.modelNumber")),
    };
    const additionalData = { networkDevice, backButton: true, path: "vantrel_router_admin" } as const;
    return isAuthority
      ? () => this.navigate("vantrel_nodes_parent_troubleshooting", { additionalData })
      : () => this.navigate("vantrel_troubleshooting/offlineTips", { additionalData, deviceName });
  }
}

function isWaitingForChildren(): boolean {
  const { waitingChildren, hasGracePeriodExpired } = postSetupMachine.context;
  return waitingChildren.length > 0 && !hasGracePeriodExpired;
}

function pollUnlessWaiting(): void {
  // The setup event calls this again, so a start that is skipped here is made up for once the
  // children are in or the grace period ends.
  if (!isWaitingForChildren()) devicelist.startPolling();
}

/** The nodes that a setup has added, until the router lists them */
function waitingNodes(): TreeNode[] {
  const { waitingChildren, hasGracePeriodExpired } = postSetupMachine.context;
  const listed = deviceManager.nodes.getSlaves();
  return waitingChildren.flatMap(({ macAddress, deviceID, deviceName, deviceLocation, model }) => {
    // Either the device ID or the MAC address is enough for a match, so a node that has just
    // appeared in the device list is not drawn twice.
    const isListed = listed.some(
      (node) => node.deviceID === deviceID || node.knownMACAddresses.includes(macAddress ?? ""),
    );
    // The MAC address serves as the row's id below, so a child without one is left out.
    if (!macAddress || isListed) return [];
    const node: RowNode = { deviceName: deviceName ?? deviceLocation ?? t("Node"), model };
    const row = routerRow(node, { status: hasGracePeriodExpired ? t("Not connected") : t("Connecting...") });
    // No parentId is given, since the link is not known yet. Once the grace period is over, the
    // same node moves from the tree to the offline card.
    return { id: macAddress, link: hasGracePeriodExpired ? "lost" : "joining", row };
  });
}

function branches(list: readonly Branch<TreeNode>[]): unknown {
  // Ends the recursion at a leaf, and keeps an empty list element out of the page.
  if (list.length === 0) return nothing;
  return html`<ul>${list.map(({ node, children }) => html`<li class=${node.link}>${node.row} ${branches(children)}</li>`)}</ul>`;
}
