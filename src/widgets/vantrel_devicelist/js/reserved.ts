import { html } from "lit-html";
import { getLANSettings } from "../../../corvex-lib/corvex-util/lan";
import { ruleSet } from "../../../corvex-lib/validation";
import type { DeviceModel, DhcpModel } from "../../../extensions/models/devicelist/deviceModel";
import type { SaveResult } from "../../../extensions/saving/runSave";
import { SettingsPage } from "../../../extensions/views/settingsPage";
import type { OptionsOf } from "../../../runtime/screenPaths";
import { t } from "../../../runtime/text/translate";
import { releaseAddress, reserveAddress } from "./changeAddress";

/** The address that the router keeps for a device: another one, or none any more */
export class ReservedAddress extends SettingsPage<DhcpModel, OptionsOf<"vantrel_devicelist/reserved">> {
  override viewName = "reserved";
  override headerText = "Reserved IP";
  protected override confirmsSave = false;
  #device!: DeviceModel;

  override events = { "tap .removeReservation": () => this.removeReservation() };

  override beforeRender(): void {
    // The way back from a screen that covered this one may bring no options.
    this.#device = this.options.deviceModel ?? this.#device;
    this.form.setEvents({ ipAddress: { input: this.#keepPrefix } });
  }

  override content() {
    return html`
      <div class="card">${this.form.build(["ipAddress"])}</div>
      <button class="button danger removeReservation">${t("Remove Reservation")}</button>
    `;
  }

  /** With an address from elsewhere, or the router's own, the device would lose its connection. */
  protected override async read(): Promise<void> {
    const localClientAddress = await getLANSettings();
    this.model.validation = { ipAddress: { ...ruleSet.ipAddressRequired, localClientAddress } };
  }

  get #index(): number {
    return this.model.get("index") ?? 0;
  }

  protected override send(): Promise<SaveResult> {
    return reserveAddress(this.#device, this.#index, this.model.get("ipAddress"));
  }

  protected override afterSave({ outcome }: SaveResult): void {
    if (outcome === "saved" && this.isOpen) this.sandbox.history.back();
  }

  async removeReservation(): Promise<void> {
    const result = await releaseAddress(this.#device, this.#index);
    this.showFailure(result.message);
    this.afterSave(result);
  }

  /** The network's own part of the address stays. */
  readonly #keepPrefix = (): void => {
    const prefix = (this.model.source?.get("ipAddress") ?? "").split(".", 2).join(".").concat(".");
    const typed = this.model.get("ipAddress") ?? "";
    if (typed.length < prefix.length) this.model.set("ipAddress", prefix);
  };
}
