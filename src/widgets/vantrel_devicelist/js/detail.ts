import { html } from "lit-html";
import { devicelist } from "../../../extensions/models/devicelist";
import type { DeviceModel } from "../../../extensions/models/devicelist/deviceModel";
import { FormBuilder } from "../../../extensions/ui/forms/formBuilder";
import { fieldHasFocus } from "../../../extensions/views/fields";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { globalEvent } from "../../../runtime/globalEvent";
import { navigate } from "../../../runtime/navigate";
import type { OptionsArgument, OptionsOf, ScreenPath } from "../../../runtime/screenPaths";
import { changeAddress, releasing, reserving } from "./changeAddress";
import { connections, deviceDetails, presence, reservationOf, settingsRows } from "./detailTemplate";
import { picture } from "./picture";

const { deviceCollection } = devicelist;

/** What was changed of a device and not saved yet. It travels to the icons and back. */
export interface UnsavedChanges {
  deviceName: string;
  deviceIcon: string;
}

/** One device: its name and icon, how it is connected, and its addresses. */
export class DeviceDetail extends PageBaseView<OptionsOf<"vantrel_devicelist/detail">, DeviceModel> {
  override viewName = "detail";
  override restart = true;
  declare formBuilder: FormBuilder<DeviceModel>;
  #title = "";
  /** The tap under way began by leaving the name, and is not meant for anything else. */
  #leavesField = false;
  #release: (() => void) | undefined;
  /** The latest change of an address did not reach the router. */
  #isCutOff = false;

  /** A refused name has the form's banner. Whatever else fails here has none. */
  get tellsFailedSave(): boolean {
    return this.isEditing;
  }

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
        model: this.model,
        parentPath: "vantrel_devicelist/detail",
      }),
    ),
    "tap .reserve": this.#unlessTyping((index) => this.reserve(index)),
    "tap .undo": this.#unlessTyping((index) => this.removeReservation(index)),
    "tap .reserved": this.#unlessTyping((index) => this.editReservation(index)),
  };

  override beforeRender(): void {
    this.#isCutOff = false;
    this.isEditable = !this.model.get("isGuest");
    this.#title = this.model.get("deviceName");
    this.formBuilder = new FormBuilder(this, { onSave: regroup });
  }

  override title() {
    return this.#title;
  }

  override content() {
    const { model } = this;
    const device = model.attributes;
    const { isGuest, isAuthority } = device;
    return html`
      ${picture(device.deviceIcon, !isGuest && !isAuthority)}
      <div class="card">
        ${isGuest ? html`<div class="row"><span class="text"><bdi>${device.deviceName}</bdi></span></div>` : this.formBuilder.build(["deviceName"])}
      </div>
      ${isAuthority ? "" : html`${presence(device)} ${isGuest ? "" : settingsRows(device)} ${connections(model)}`}
      ${deviceDetails(device)}
    `;
  }

  override afterOpen(): void {
    this.#release ??= devicelist.holdPolling();
    const { unsavedChanges, ...options } = this.options;
    if (!unsavedChanges) return;
    this.options = options;
    this.model.set(unsavedChanges);
    this.#title = unsavedChanges.deviceName;
    this.updateNow();
  }

  override listen(): void {
    this.listenTo(this.model, "change", () => this.update());
    this.listenTo(globalEvent, "connectivity:clear", () => this.retry());
  }

  override finishOpen(): void {
    const { isComingFromMotionManageDevices: isFromMotion, ...options } = this.options;
    this.options = options;
    const origin = isFromMotion ? "vantrel_monitoring/manageDevices" : "vantrel_devicelist";
    this.setBackButton(() => this.sandbox.history.back(origin));
    if (!this.model.isUntouched) this.formBuilder.showFormControls();
  }

  /** What was not saved goes with the screen. */
  override afterClose(): void {
    if (!this.model.isUntouched) this.formBuilder.cancel();
    this.#release?.();
    this.#release = undefined;
  }

  editIcon(): void {
    const { deviceName, deviceIcon } = this.model.attributes;
    this.navigate("vantrel_devicelist/editDeviceIcon", {
      unsavedChanges: { deviceName, deviceIcon } satisfies UnsavedChanges,
    });
  }

  /** What lay over the screen has said that the router is away, not what became of the change. */
  retry(): void {
    if (this.#isCutOff) this.showFailMsg();
    this.#isCutOff = false;
  }

  async reserve(index: number): Promise<void> {
    await this.#change(reserving, () => this.model.reserve(index));
  }

  async removeReservation(index: number): Promise<void> {
    await this.#change(releasing, () => this.model.removeReservation(index));
  }

  editReservation(index: number): void {
    const reservation = reservationOf(this.model, index);
    if (!reservation) return;
    this.formBuilder.cancel();
    this.navigate("vantrel_devicelist/reserved", { reservation: { ...reservation, index } });
  }

  async #change(texts: typeof reserving, action: () => Promise<unknown>): Promise<void> {
    this.#isCutOff = !(await changeAddress(this.sandbox.uiInterface, texts, action));
    if (!this.#isCutOff) this.hideFailMsg();
    this.update();
  }

  #leaveTo<Path extends ScreenPath>(path: Path, ...options: OptionsArgument<Path>): void {
    this.formBuilder.cancel();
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

/** The device stands where its new name belongs. */
function regroup(): void {
  deviceCollection.sort();
  devicelist.sortedDevices = deviceCollection;
}
