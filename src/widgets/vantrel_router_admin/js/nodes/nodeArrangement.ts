import { html, nothing } from "lit-html";
import type { TopologyNode } from "../../../../corvex-lib/corvex-vrex/actions/nodes/ardentmesh";
import { nodesCollection } from "../../../../extensions/models/devicelist/nodes";
import { networkTopologyModel } from "../../../../extensions/models/networkTopologyInfoModel";
import type { SaveResult } from "../../../../extensions/saving/runSave";
import { choice } from "../../../../partials/choice";
import { row } from "../../../../partials/row";
import { sleep } from "../../../../runtime/sleep";
import { t } from "../../../../runtime/text/translate";
import { AlwaysSaveablePage } from "../alwaysSaveablePage";
import { awaitArrangement } from "./awaitArrangement";
import { backhaulParentOf, readNodes } from "./readNodes";
import { isInLoop } from "./tree";

const nameOf = (id: string | undefined) => nodesCollection.get(id ?? "")?.get("deviceName");
const towards = (name: string) => html`<span class="towards" aria-hidden="true">⟶</span> <bdi>${name}</bdi>`;

/** Lets the user choose each node's parent. The feature is in beta, and its own texts are not translated. */
export class NodeArrangement extends AlwaysSaveablePage<typeof networkTopologyModel> {
  override viewName = "nodeArrangement";
  override headerText = "Node Arrangement";
  override holdsPolling = true;
  override model = this.draftOf(networkTopologyModel);
  protected override confirmsSave = false;
  protected override saveSettings = { spinner: false as const };
  #isJustSaved = false;

  override events = {
    "tap .parent": (_: Event, { dataset }: HTMLElement) => this.#askForParent(dataset["id"] ?? ""),
  };

  override beforeRender(): void {
    this.#isJustSaved = false;
  }

  protected override get canSave(): boolean {
    return super.canSave && (!this.#isJustSaved || this.hasEdits);
  }

  protected override async read(): Promise<void> {
    await Promise.all([super.read(), readNodes()]);
  }

  override content() {
    const isCustom = this.model.get("configurationMode") !== "Automatic";
    return html`
      <div class="card" role="radiogroup">
        ${choice({
          title: "Automatic",
          subtitle: "Nodes connect to each other automatically based on RSSI, speed, and other parameters",
          isSelected: !isCustom,
          select: () => this.model.set("configurationMode", "Automatic"),
        })}
        ${choice({
          title: "Custom",
          subtitle: "Ardent Experience Beta",
          isSelected: isCustom,
          select: () => this.model.set("configurationMode", "Custom"),
        })}
      </div>
      ${isCustom ? this.#lines() : nothing}
    `;
  }

  #lines() {
    const lines = this.#entries.map(({ deviceUUID, parentNodeUUID }) => {
      const [child, parent] = [nameOf(deviceUUID), nameOf(parentNodeUUID)];
      if (child === undefined || parent === undefined) return nothing;
      return row({ title: child, value: towards(parent), id: deviceUUID, class: "parent", arrow: true });
    });
    return html`
      <h2 class="sectionTitle">Choose how your nodes connect to each other.</h2>
      <div class="card">${row({ title: nodesCollection.models[0]?.get("deviceName"), value: towards(t("Internet")) })} ${lines}</div>
    `;
  }

  /** Until an arrangement has been saved, the nodes stand as they are connected now. */
  get #entries(): readonly TopologyNode[] {
    const entries = this.model.get("networkNodes");
    if (entries.length > 0) return entries;
    return nodesCollection.map(({ attributes }) => {
      const parent = backhaulParentOf(attributes);
      return { deviceUUID: attributes.deviceID, ...(parent && { parentNodeUUID: parent.deviceID }) };
    });
  }

  #askForParent(child: string): void {
    const options = nodesCollection
      .map(({ attributes }) => attributes)
      .filter(({ isOnline, deviceID }) => isOnline && deviceID !== child)
      .map(({ deviceID, deviceName }) => ({ optVal: deviceID, value: deviceName }));
    const passSelectedValuetoView = (parentNodeUUID: string) => {
      if (!parentNodeUUID) return;
      const moved = (entry: TopologyNode) =>
        entry.deviceUUID === child ? { ...entry, parentNodeUUID } : entry;
      this.model.set("networkNodes", this.#entries.map(moved));
    };
    const sheet = new this.sandbox.dialog.ButtonsSheet({
      title: nameOf(child) ?? "",
      options: [...options, { optVal: "", value: t("Cancel") }],
      passSelectedValuetoView,
      render: (scrim) => scrim.addEventListener("click", ({ target }) => target === scrim && sheet.clear()),
    });
    void sheet.open();
  }

  protected override async confirmSave(): Promise<boolean> {
    const links = this.#entries.map(({ deviceUUID, parentNodeUUID }) => ({
      id: deviceUUID,
      parentId: parentNodeUUID,
    }));
    if (links.some(({ id }) => isInLoop(id, links))) {
      this.hideConfirmationMsg();
      this.showFailure("The custom topology has a loop, please check again");
      return false;
    }
    return this.sandbox.dialog.alert({
      title: t("This change requires restarting your nodes"),
      message: t("Devices will temporarily lose connection to the internet."),
      buttonLabels: { cancel: t("Cancel"), confirm: t("Continue") },
      nodesPopup: true,
    });
  }

  protected override send(): Promise<SaveResult> {
    this.model.set("networkNodes", [...this.#entries]);
    const chosen = this.model.attributes;
    return this.sandbox.uiInterface.during(t("Restarting nodes..."), async (): Promise<SaveResult> => {
      const result = await super.send();
      const failed = { ...result, message: "Error - Node settings not saved" };
      if (result.outcome !== "saved") return result.outcome === "refused" ? failed : result;
      if (await awaitArrangement()) {
        void readNodes();
        await sleep(1000);
        return result;
      }
      // The shared model goes back to what the router holds; the user's choice stays for another try.
      await networkTopologyModel.reread().catch(() => {});
      this.model.rebase();
      this.model.set(chosen);
      return { ...failed, outcome: "refused" };
    });
  }

  protected override afterSave({ outcome }: SaveResult): void {
    this.#isJustSaved = outcome === "saved";
    if (this.#isJustSaved) this.showConfirmationMsg("Node settings saved");
  }
}
