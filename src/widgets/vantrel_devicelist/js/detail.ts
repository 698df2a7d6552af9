import { html } from "lit-html";
import { readReservations } from "../../../corvex-lib/device-manager/reservations";
import { devicelist } from "../../../extensions/models/devicelist";
import { type DeviceModel, DhcpModel } from "../../../extensions/models/devicelist/deviceModel";
import type { SaveResult } from "../../../extensions/saving/runSave";
import { fieldHasFocus } from "../../../extensions/views/fields";
import { SettingsPage } from "../../../extensions/views/settingsPage";
import { create } from "../../../runtime/create";
import { navigate } from "../../../runtime/navigate";
import type { OptionsArgument, OptionsOf, ScreenPath } from "../../../runtime/screenPaths";
import { releaseAddress, reserveAddress } from "./changeAddress";
import { connections, deviceDetails, presence, reservationOf, settingsRows } from "./detailTemplate";
import { picture } from "./picture";

const { deviceCollection } = devicelist;

/** One device: its name and icon, how it is connected, and its addresses. */
export class DeviceDetail extends SettingsPage<DeviceModel, OptionsOf<"vantrel_devicelist/detail">> {
  override viewName = "detail";
  override restart = true;
  override holdsPolling = true;
  /** The tap under way began by leaving the name, and is not meant for anything else. */
  #leavesField = false;

  override events = {
    mousedown: (event: Event) => {
      const isElsewhere = !(event.target as Element).closest(".field");
      this.#leavesField = isElsewhere && fieldHasFocus();
    },
    "tap .changeIcon": this.#unlessTyping(() => this.editIcon()),
    "tap .priority": this.#unlessTyping(() =>
      this.#leaveTo("vantrel_prioritization", { isComingFromDeviceList: true }),
    ),
    "tap .parentalControls": this.#unlessTyping(() =>
      this.#leaveTo("vantrel_parental_controls/deviceHandle", {
        model: this.#device,
        parentPath: "vantrel_devicelist/detail",
      }),
    ),
    "tap .reserve": this.#unlessTyping((index) => this.reserve(index)),
    "tap .undo": this.#unlessTyping((index) => this.removeReservation(index)),
    "tap .reserved": this.#unlessTyping((index) => this.editReservation(index)),
  };

  override beforeRender(): void {
    this.isEditable = !this.model.get("isGuest");
  }

  /** Not what is being typed */
  override title() {
    return this.#device.get("deviceName");
  }

  override content() {
    const { model } = this;
    const device = model.attributes;
    const { isGuest, isAuthority } = device;
    return html`
      ${picture(device.deviceIcon, !isGuest && !isAuthority)}
      <div class="card">
        ${isGuest ? html`<div class="row"><span class="text"><bdi>${device.deviceName}</bdi></span></div>` : this.form.build(["deviceName"])}
      </div>
      ${isAuthority ? "" : html`${presence(device)} ${isGuest ? "" : settingsRows(device)} ${connections(model)}`}
      ${deviceDetails(device)}
    `;
  }

  /** The shared model. `model` is the draft of it. */
  get #device(): DeviceModel {
    return this.model.source ?? this.model;
  }

  /** The device itself comes with the list. */
  protected override async read(): Promise<void> {
    await readReservations();
  }

  override finishOpen(): void {
    const { isComingFromMotionManageDevices: isFromMotion, ...options } = this.options;
    this.options = options;
    const origin = isFromMotion ? "vantrel_monitoring/manageDevices" : "vantrel_devicelist";
    this.setBackButton(() => this.sandbox.history.back(origin));
  }

  editIcon(): void {
    this.navigate("vantrel_devicelist/editDeviceIcon", { model: this.model });
  }

  async reserve(index: number): Promise<void> {
    this.#showOutcome(await reserveAddress(this.#device, index));
  }

  async removeReservation(index: number): Promise<void> {
    this.#showOutcome(await releaseAddress(this.#device, index));
  }

  editReservation(index: number): void {
    const reservation = reservationOf(this.model, index);
    if (!reservation) return;
    const model = create(DhcpModel, { ...reservation, index });
    this.#leaveTo("vantrel_devicelist/reserved", { model, deviceModel: this.#device });
  }

  /** The device moves to where its new name belongs in the list. */
  protected override afterSave(): void {
    deviceCollection.sort();
    devicelist.sortedDevices = deviceCollection;
  }

  #showOutcome({ message }: SaveResult): void {
    this.showFailure(message);
    this.update();
  }

  #leaveTo<Path extends ScreenPath>(path: Path, ...options: OptionsArgument<Path>): void {
    this.cancel();
    navigate(path, ...options);
  }

  /** For the connection that the tapped element belongs to, if any */
  #unlessTyping(act: (index: number) => unknown) {
    return (_: Event, { dataset }: HTMLElement): void => {
      const leavesField = this.#leavesField;
      this.#leavesField = false;
      if (!leavesField && !fieldHasFocus()) void act(Number(dataset["index"]));
    };
  }
}
