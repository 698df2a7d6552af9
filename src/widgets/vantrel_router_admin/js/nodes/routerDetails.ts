/*
 * Shows one router's connection, hardware facts, firmware state and addresses, and lets a single
 * router be renamed. Almost all of it is drawn from the attributes of the source model, so an edit
 * in progress does not leak into the page, while the name form works on the model itself. The
 * parent node's WAN address is the exception: it is requested after the normal read and added when
 * it arrives. Firmware and node changes redraw the page, so it follows the router while open.
 */
import { html, nothing } from "lit-html";
import { getRouterModelLabel } from "../../../../corvex-lib/corvex-util/nodes";
import { vrex } from "../../../../corvex-lib/corvex-vrex";
import type { DeviceModel } from "../../../../extensions/models/devicelist/deviceModel";
import { NodeModel, nodesCollection } from "../../../../extensions/models/devicelist/nodes";
import { firmwareUpdateCheck } from "../../../../extensions/models/firmwareUpdateModel";
import { getSeriesModel } from "../../../../extensions/productConfig/templateVars";
import { SettingsPage } from "../../../../extensions/views/settingsPage";
import { fact } from "../../../../partials/fact";
import { row } from "../../../../partials/row";
import type { OptionsOf } from "../../../../runtime/screenPaths";
import { t } from "../../../../runtime/text/translate";
import { connectionIcon } from "../../../../shared/listDevice";
import { FirmwareOffer } from "../firmware";
import { backhaulParentOf, parentAddressOf } from "./readNodes";
import { routerMark } from "./routerRow";

/** One node of a mesh, or the single router, which can be renamed here. */
export class RouterDetails extends SettingsPage<
  NodeModel | DeviceModel,
  OptionsOf<"vantrel_router_admin/routerDetails">
> {
  override viewName = "routerDetails";
  override restart = true;
  readonly #firmware = new FirmwareOffer(this);
  #wanAddress: string | undefined;

  override events = {
    "tap .update": () => this.#firmware.start({ viewToNavigate: "vantrel_router_admin" }),
  };

  override beforeRender(): void {
    // In a mesh the page only shows facts. Editing is for a single router, and content() draws the
    // name form under the same condition.
    this.isEditable = !this.#isMesh;
    this.#firmware.isDisabled = false;
    // Cleared so that an address from an earlier opening is not shown while the new one is being
    // read.
    this.#wanAddress = undefined;
  }

  override listen(): void {
    this.listenTo(firmwareUpdateCheck, "change", () => this.update());
    this.listenTo(nodesCollection, "collectionSync", () => this.update());
  }

  protected override async read(): Promise<void> {
    await super.read();
    // This runs after the base read, since whether the node is the parent is taken from the model.
    // Other nodes have no WAN section and need no request.
    if (!this.#isMesh || !this.#shown.isAuthority) return;
    // Not awaited, so the page does not wait for the WAN status. After a failure the address stays
    // undefined and the section is left out.
    vrex.send("/router/GetWANStatus").then(
      ({ output }) => {
        this.#wanAddress = output.wanConnection?.ipAddress;
        this.update();
      },
      () => {},
    );
  }

  override title() {
    return this.#shown.deviceName;
  }

  override content() {
    const { availableUpdate, model, unit } = this.#shown;
    const { modelNumber = "" } = model;
    // A mesh node shows its series, or a general label if no series is found. A single router
    // shows its plain model number, which is empty when unknown.
    const label = this.#isMesh
      ? (getSeriesModel(modelNumber) ?? getRouterModelLabel({ model }))
      : modelNumber;
    // The absence of an update is not enough. Until a check has given a status, the page makes no
    // claim that the firmware is up to date.
    const isUpToDate = firmwareUpdateCheck.get("firmwareUpdateStatus") && !availableUpdate;
    return html`
      ${routerMark(this.#shown, "large")}
      ${this.#isMesh ? nothing : html`<div class="card">${this.formOf(this.model as DeviceModel).build(["deviceName"])}</div>`}
      <div class="card">${this.#connection()}</div>
      <div class="card">
        ${fact(t("Serial Number"), unit.serialNumber)} ${fact(t("Model Number"), label)}
        ${fact(t("Firmware Version"), unit.firmwareVersion, isUpToDate ? t("Up to date") : nothing)}
      </div>
      ${this.#updateButton()} ${this.#addresses()}
    `;
  }

  get #isMesh(): boolean {
    return this.sandbox.connectivity.isNodesRouter;
  }

  /** What the router said, without the name that is being typed */
  get #shown() {
    // A model without a source is read directly.
    return (this.model.source ?? this.model).attributes;
  }

  get #node() {
    const { source } = this.model;
    // The instance check narrows the type to a node's attributes, which the parent lookup needs.
    // For a plain device the result is undefined, and the lines that depend on it get no value.
    return source instanceof NodeModel ? source.attributes : undefined;
  }

  #connection() {
    const { isAuthority, isOnline, preferredConnection, backhaulInfo } = this.#shown;
    const title = t("Connected to");
    if (isAuthority)
      return fact(title, preferredConnection?.interfaceType === "Wired" && t("Internet source"));
    const node = this.#node;
    const decibels = preferredConnection?.wireless?.signalDecibels;
    // Compared with undefined and not tested for truth, because 0 dBm is a reading that has to be
    // shown.
    const signal = html`<span class="signal">${connectionIcon(this.#shown)} ${decibels === undefined ? nothing : html`<bdi dir="ltr">${decibels} dBm</bdi>`}</span>`;
    const details = html`<button class="button plain navigate" data-view="signalStrengthOverview">${t("Details")}</button>`;
    // The parent line has three outcomes: no value if the router cannot tell the address, "--" if
    // the address matches no listed node, and otherwise the parent's name.
    return html`
      ${fact(t("Signal Strength"), isOnline && signal, details)}
      ${fact(title, node && parentAddressOf(node) && (backhaulParentOf(node)?.deviceName ?? "--"))}
      ${backhaulInfo?.wirelessConnectionInfo?.isMultiLinkOperation ? row({ title: t("Connected with MLO"), view: "vantrel_router_admin/mloDescription" }) : nothing}
    `;
  }

  #updateButton() {
    if (!this.#shown.availableUpdate) return nothing;
    return html`
      <button class="button primary update" ?disabled=${this.#firmware.isDisabled}>
        ${this.#isMesh ? t("Update Router") : t("Update Available")}
      </button>
    `;
  }

  #addresses() {
    if (!this.#isMesh) return nothing;
    const section = (title: string, value: string | undefined) => html`
      <h2 class="sectionTitle">${title}</h2>
      <div class="card">${fact(t("IP Address"), value)}</div>
    `;
    // False for a child, and undefined until the WAN status has arrived. Both leave the section
    // out, while the LAN section is drawn in either case.
    const wan = this.#shown.isAuthority && this.#wanAddress;
    return html`${section(t("LAN"), this.#node?.connection.ipAddress)} ${wan ? section(t("WAN"), wan) : nothing}`;
  }
}
