import wifiOff from "icon:wifi_off";
import { html, nothing } from "lit-html";
import { live } from "lit-html/directives/live.js";
import {
  guestNetworksCollection,
  guestNetworksModel,
  sharedSettings,
} from "../../../extensions/models/guestNetwork";
import { radioCollection } from "../../../extensions/models/wireless/radioCollection";
import { helpLink } from "../../../extensions/ui/help";
import { fieldHasFocus } from "../../../extensions/views/fields";
import { icon } from "../../../partials/icon";
import { row } from "../../../partials/row";
import { unbroken } from "../../../partials/unbroken";
import { create } from "../../../runtime/create";
import type { OptionsArgument, ScreenPath } from "../../../runtime/screenPaths";
import { t } from "../../../runtime/text/translate";
import { offerSave } from "../../../shared/wifiSave/editing";
import { scheduleNotice } from "../../../shared/wifiSave/schedule";
import { WifiPage } from "../../../shared/wifiSave/wifiPage";
import { saveWifi } from "../../../shared/wifiSave/wifiSave";
import { hasEdits, networksOf, preserveNetwork, restoreNetwork, shareGuestNetwork } from "./network";
import { RadioView } from "./radioView";
import { SharedView } from "./sharedView";

/** Turns the guest Wi-Fi on and off, names it and gives it a password. */
export class GuestAccess extends WifiPage {
  override viewName = "guestAccess";
  override headerText = "Guest Access";
  override shouldReinitialize = "forward" as const;
  #shared!: SharedView;
  #weighing: ReturnType<typeof setTimeout> | undefined;

  override events = {
    "change .guestSwitch": () => this.toggleGuestAccess(),
    "tap .wifiSettings": () => this.#leaveFor("vantrel_wireless"),
    "tap .wifiRadio": (_: Event, row: HTMLElement) =>
      this.#leaveFor("vantrel_wireless/advancedSettings", {
        model: radioCollection.get(row.dataset["id"]),
      }),
    "tap .guestsOptions": () =>
      this.#leaveFor("vantrel_guest_access/guestsOptions", { model: sharedSettings }),
  };

  override beforeRender(): void {
    super.beforeRender();
    const { sandbox } = this;
    this.#shared = create(SharedView, { sandbox, model: sharedSettings, share: () => this.share() });
  }

  get #isMesh(): boolean {
    return this.sandbox.connectivity.isNodesRouter;
  }

  /** The switch of a single guest radio does for both. */
  get #isOnly(): boolean {
    return !this.#isMesh && guestNetworksCollection.length === 1;
  }

  get displayShareIcon(): boolean {
    const isOn = guestNetworksModel.get("isGuestNetworkEnabled");
    const hasPassword = sharedSettings.getPassword() !== "";
    return isOn && hasPassword && guestNetworksCollection.models.some((radio) => radio.get("isEnabled"));
  }

  override content() {
    if (this.isEmpty) return nothing;
    this.collectionSync();
    const isOn = guestNetworksModel.get("isGuestNetworkEnabled");
    const forms = this.sections.map(({ el }) => el);
    return html`
      ${scheduleNotice(this.lastKnownSchedule)} ${this.#radiosOffNotice()}
      ${
        this.#isOnly
          ? nothing
          : html`
              <div class="card">
                ${row({
                  title: t("Guest Access"),
                  class: "guestSwitch",
                  control: html`<input class="switch" type="checkbox" role="switch" .checked=${live(isOn)} />`,
                })}
              </div>
            `
      }
      ${(this.#isMesh ? [forms] : forms).map((form) => html`<div class="card">${form}</div>`)}
      ${helpLink(t("Learn more about Guest Access"))}
    `;
  }

  /** A form for each guest network. One that stays keeps its fields as they are. */
  collectionSync(): void {
    const known = new Map(this.sections.map((section) => [section.model, section]));
    const { sandbox } = this;
    const isLocked = !this.#isOnly && !guestNetworksModel.get("isGuestNetworkEnabled");
    const radios = networksOf(this.#isMesh).map((model) => {
      const view = (known.get(model) ?? create(RadioView, { sandbox, model })) as RadioView;
      view.isLocked = isLocked;
      return view;
    });
    this.#shared.displayShareIcon = this.displayShareIcon;
    const sections = [...radios, this.#shared];
    for (const section of sections) section.update();
    const isSame =
      sections.length === this.sections.length && sections.every((each) => known.has(each.model));
    if (!isSame) this.sections = sections;
  }

  #radiosOffNotice(): unknown {
    const isOff = !this.#isMesh && radioCollection.length > 0 && radioCollection.areAllRadiosOff();
    if (!isOff) return nothing;
    return html`
      <button class="notice warning wifiSettings">
        ${icon(wifiOff)}
        <span class="text">
          ${unbroken(t("Guest Access is only available when Wi-Fi networks are on."))}
          <span class="link">${t("Go to Wi-Fi Settings")}</span>
        </span>
      </button>
    `;
  }

  // Reading

  protected override get isRead(): boolean {
    return guestNetworksModel.isRead;
  }
  protected override get isEmpty(): boolean {
    return guestNetworksCollection.length === 0;
  }
  protected override readonly readAction = guestNetworksModel.readAction;

  protected override async take(): Promise<void> {
    await guestNetworksCollection.init();
    this.checkIfDefaultPassword();
  }

  override afterOpen(): void {
    if (!this.formBuilderController.formControlsAreVisible) this.checkIfDefaultPassword();
    super.afterOpen();
  }

  override listen(): void {
    super.listen();
    for (const edited of [guestNetworksModel, sharedSettings, guestNetworksCollection]) {
      this.listenTo(edited, "change", () => this.showHideControls());
    }
  }

  override finishOpen(): void {
    this.showHideControls();
  }

  /** Everybody knows the password that routers leave the factory with: its owner is to choose another one. */
  checkIfDefaultPassword(): void {
    if (guestNetworksModel.isDefaultPassword()) this.#exchangePassword("");
  }

  override afterClose(): void {
    super.afterClose();
    if (this.formBuilderController.formControlsAreVisible || sharedSettings.getPassword()) return;
    this.#exchangePassword(guestNetworksModel.getOriginalStatePassword());
  }

  /** That is no edit of the user's, and leaves those that there are. */
  #exchangePassword(password: string): void {
    const repeatEdits = sharedSettings.noteEdits();
    sharedSettings.undo();
    sharedSettings.setPassword(password);
    sharedSettings.preserveState();
    repeatEdits();
  }

  // Editing

  toggleGuestAccess(): void {
    guestNetworksModel.set("isGuestNetworkEnabled", !guestNetworksModel.get("isGuestNetworkEnabled"));
  }

  /** Once for all changes of this turn */
  showHideControls(): void {
    clearTimeout(this.#weighing);
    this.#weighing = setTimeout(() => {
      if (this.isOpen) offerSave(this, this.formBuilderController, hasEdits());
      this.update();
    });
  }

  #leaveFor<Path extends ScreenPath>(path: Path, ...options: OptionsArgument<Path>): void {
    if (!fieldHasFocus()) this.navigate(path, ...options);
  }

  share(): void {
    const shared = guestNetworksCollection.filter((radio) => radio.get("isEnabled"));
    // With one password for all, networks of the same name are one to a guest.
    const names = new Set(shared.map((radio) => radio.get("guestSSID")));
    if (this.#isMesh || this.#isOnly || names.size === 1) {
      shareGuestNetwork(this.sandbox, this.#isMesh ? networksOf(true)[0] : shared[0]);
      return;
    }
    const choice = new this.sandbox.dialog.Alert({
      title: t("Choose a network to share:"),
      message: html`
        ${shared.map((radio) => html`<button class="button network" data-id=${radio.id}>${radio.get("guestSSID")}</button>`)}
      `,
      classes: { message: "vantrel_guest_access networks", buttons: "vantrel_guest_access quiet" },
      buttonLabels: { cancel: t("Cancel") },
      customEvents: [
        {
          el: ".network",
          cb: ({ target }) => {
            choice.clear();
            const id = (target as HTMLElement).closest<HTMLElement>(".network")?.dataset["id"];
            shareGuestNetwork(this.sandbox, guestNetworksCollection.get(id));
          },
        },
      ],
    }).open();
  }

  // Saving

  async save(): Promise<void> {
    this.hideKeyboard();
    if (!this.isValid()) return;
    this.#alignSwitches();
    const outcome = await saveWifi(this.sandbox, "guestAccess", () => guestNetworksModel.save());
    if (outcome === "failed") {
      this.tellRefusal(guestNetworksModel.errorHandler);
      return;
    }
    preserveNetwork();
    this.formBuilderController.finishSave();
  }

  /** Where there is one switch, the router has two. */
  #alignSwitches(): void {
    const [first] = networksOf(this.#isMesh);
    if (this.#isMesh) first?.set("isEnabled", guestNetworksModel.get("isGuestNetworkEnabled"));
    else if (this.#isOnly && first) guestNetworksModel.set("isGuestNetworkEnabled", first.get("isEnabled"));
  }

  finishSave(): void {
    this.showConfirmationMsg(t("Saved."));
  }

  cancel(): void {
    restoreNetwork();
    this.update();
  }
}
