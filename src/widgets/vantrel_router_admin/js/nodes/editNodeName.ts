import bulb from "icon:lightbulb";
import { html, nothing } from "lit-html";
import { isArdentMesh } from "../../../../corvex-lib/corvex-util/nodes";
import { vrex } from "../../../../corvex-lib/corvex-vrex";
import { deviceCollection } from "../../../../extensions/models/devicelist/deviceCollection";
import type { NodeModel } from "../../../../extensions/models/devicelist/nodes";
import type { SaveResult } from "../../../../extensions/saving/runSave";
import { SettingsPage } from "../../../../extensions/views/settingsPage";
import { icon } from "../../../../partials/icon";
import type { OptionsOf } from "../../../../runtime/screenPaths";
import { t, text } from "../../../../runtime/text/translate";
import { Blink } from "./blink";

const blinkLabels = {
  off: text("Blink node light"),
  starting: text("Blinking..."),
  on: text("Stop blinking"),
};

const canBlink = () => vrex.isServiceSupported("/nodes/setup/Setup9");

/** Renames one node, and helps to find it. */
export class EditNodeName extends SettingsPage<NodeModel, OptionsOf<"vantrel_router_admin/editNodeName">> {
  override viewName = "editNodeName";
  override headerText = "Node Name";
  override restart = true;
  override holdsPolling = true;
  /** Save and Cancel stand below the field. */
  override isEditable = false;
  readonly #blink = new Blink(() => this.update());

  override events = {
    "tap .blink": () => this.#blink.toggle(this.model.get("deviceID")),
    "tap .leave": () => this.leaveWithEdits(),
  };

  override afterOpen(): void {
    if (canBlink()) void this.#blink.stop();
  }

  override afterClose(): void {
    void this.#blink.stop();
  }

  override leaveWithEdits(): void {
    if (this.isSaving) return;
    this.cancel();
    this.backButtonCallback();
  }

  /** Devices show the name of their node. */
  protected override afterSave({ outcome }: SaveResult): void {
    if (outcome === "saved") deviceCollection.forceUpdate().catch(() => {});
  }

  override content() {
    return html`
      <div class="card">${this.form.build(["deviceName"])}</div>
      ${this.#blinkButton()}
      <button class="button primary save" ?disabled=${!this.isEditing}>${t("Save")}</button>
      <button class="button plain leave">${t("Cancel")}</button>
    `;
  }

  #blinkButton() {
    const { isOnline, model } = this.model.attributes;
    if (!isOnline || !canBlink() || !isArdentMesh(model.modelNumber)) return nothing;
    const { state } = this.#blink;
    return html`<button class="button blink" aria-busy=${state === "starting" ? "true" : "false"}>${icon(bulb)} ${t(blinkLabels[state])}</button>`;
  }
}
