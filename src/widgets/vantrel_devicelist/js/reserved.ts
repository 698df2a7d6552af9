import { html } from "lit-html";
import { type DeviceModel, DhcpModel } from "../../../extensions/models/devicelist/deviceModel";
import { FormBuilder } from "../../../extensions/ui/forms/formBuilder";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { create } from "../../../runtime/create";
import type { OptionsOf } from "../../../runtime/screenPaths";
import { t } from "../../../runtime/text/translate";
import { changeAddress, releasing, reserving } from "./changeAddress";

/** The address that the router keeps for a device: another one, or none any more */
export class ReservedAddress extends PageBaseView<OptionsOf<"vantrel_devicelist/reserved">, DeviceModel> {
  override viewName = "reserved";
  override headerText = "Reserved IP";
  override restart = true;
  override isEditable = true;
  declare formBuilder: FormBuilder<DhcpModel>;
  #dhcpModel!: DhcpModel;

  override events = { "tap .removeReservation": () => this.removeReservation() };

  override beforeRender(): void {
    const { reservation } = this.options;
    this.#dhcpModel = create(DhcpModel, reservation);
    this.#dhcpModel.preserveState();
    this.formBuilder = new FormBuilder(this, { model: this.#dhcpModel, save: () => this.reserveDHCP() });
    this.formBuilder.setEvents({ ipAddress: { input: () => this.#keepPrefix(reservation.ipAddress) } });
  }

  override content() {
    return html`
      <div class="card">${this.formBuilder.build(["ipAddress"])}</div>
      <button class="button danger removeReservation">${t("Remove Reservation")}</button>
    `;
  }

  async reserveDHCP(): Promise<void> {
    const { formBuilder } = this;
    this.hideKeyboard();
    const errors = formBuilder.validate();
    formBuilder.formValidation.lastSaveEventTimestamp = Date.now();
    if (errors) {
      formBuilder.showErrors(errors);
      return;
    }
    const ipAddress = this.#dhcpModel.get("ipAddress");
    await this.#change(reserving, (index) => this.model.reserve(index, ipAddress));
  }

  async removeReservation(): Promise<void> {
    await this.#change(releasing, (index) => this.model.removeReservation(index));
  }

  async #change(texts: typeof reserving, action: (index: number) => Promise<unknown>): Promise<void> {
    const { index } = this.options.reservation;
    if (!(await changeAddress(this.sandbox.uiInterface, texts, () => action(index)))) return;
    this.formBuilder.hideFormControls();
    if (this.isOpen) this.sandbox.history.back();
  }

  /** The network's own part of the address stays. */
  #keepPrefix(ipAddress: string): void {
    const prefix = ipAddress.split(".", 2).join(".").concat(".");
    const typed = this.#dhcpModel.get("ipAddress") ?? "";
    if (typed.length < prefix.length) this.#dhcpModel.set("ipAddress", prefix);
  }
}
