import wifiOff from "icon:wifi_off";
import { html, nothing } from "lit-html";
import { live } from "lit-html/directives/live.js";
import { guestNetworksModel } from "../../../extensions/models/guestNetwork";
import { radioCollection } from "../../../extensions/models/wireless/radioCollection";
import { saveSpinners } from "../../../extensions/saving/saveSpinners";
import { helpLink } from "../../../extensions/ui/help";
import { fieldHasFocus } from "../../../extensions/views/fields";
import { icon } from "../../../partials/icon";
import { row } from "../../../partials/row";
import { unbroken } from "../../../partials/unbroken";
import { navigate } from "../../../runtime/navigate";
import type { OptionsArgument, ScreenPath } from "../../../runtime/screenPaths";
import { t, text } from "../../../runtime/text/translate";
import { scheduleNotice } from "../../../shared/wifiSave/schedule";
import { WifiPage } from "../../../shared/wifiSave/wifiPage";
import { networksOf, shareGuestNetwork } from "./network";
import { meshSection, radioSection, sharedSection } from "./sections";

/** Turns the guest Wi-Fi on and off, names it and gives it a password. */
export class GuestAccess extends WifiPage<typeof guestNetworksModel> {
  override viewName = "guestAccess";
  override headerText = "Guest Access";
  override confirmationMessage = text("Saved.");
  override model = this.draftOf(guestNetworksModel);
  protected override saveSettings = { spinner: saveSpinners.guestAccess };

  override events = {
    "change .guestSwitch": () => this.toggleGuestAccess(),
    "change .radioSwitch .switch": (_: Event, { dataset }: HTMLElement) => this.toggleRadio(dataset["id"]),
    "tap .wifiSettings": () => this.#leaveFor("vantrel_wireless"),
    "tap .wifiRadio": (_: Event, row: HTMLElement) =>
      this.#leaveFor("vantrel_wireless/advancedSettings", {
        model: radioCollection.get(row.dataset["id"]),
      }),
    "tap .guestsOptions": () =>
      this.#leaveFor("vantrel_guest_access/guestsOptions", { model: this.model.sharedSettings }),
  };

  /** What the dashboard's switch has begun: saved with a password of the owner's own */
  override callable = { turnOn: () => this.model.turn(true) };

  get #isMesh(): boolean {
    return this.sandbox.connectivity.isNodesRouter;
  }

  /** The switch of a single guest radio does for both. */
  get #isOnly(): boolean {
    return !this.#isMesh && this.model.guestRadios.length === 1;
  }

  get displayShareIcon(): boolean {
    const { model } = this;
    const isOn =
      model.get("isGuestNetworkEnabled") && model.guestRadios.some((radio) => radio.get("isEnabled"));
    return isOn && model.sharedSettings.getPassword() !== "";
  }

  override content() {
    const { model } = this;
    const isMesh = this.#isMesh;
    const isOn = model.get("isGuestNetworkEnabled");
    const forms = [
      ...networksOf(model, isMesh).map((radio) =>
        isMesh
          ? meshSection(this.formOf(radio))
          : radioSection(radio, this.formOf(radio), !this.#isOnly && !isOn),
      ),
      sharedSection(model, this.formOf(model.sharedSettings), { isMesh, canShare: this.displayShareIcon }),
    ];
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

  toggleGuestAccess(): void {
    this.model.turn(!this.model.get("isGuestNetworkEnabled"));
  }

  toggleRadio(radioID: string | undefined): void {
    const radio = this.model.guestRadios.find(({ id }) => id === radioID);
    const isOn = !radio?.get("isEnabled");
    radio?.set("isEnabled", isOn);
    // The two may differ: where the main radio is off, the guest radio is too.
    if (this.#isOnly) this.model.set("isGuestNetworkEnabled", isOn);
  }

  #leaveFor<Path extends ScreenPath>(path: Path, ...options: OptionsArgument<Path>): void {
    if (!fieldHasFocus()) navigate(path, ...options);
  }

  /** The icon beside the password shares the network. */
  optionalLinkCb(): void {
    const { sandbox, model } = this;
    const shared = model.guestRadios.filter((radio) => radio.get("isEnabled"));
    // With one password for all, networks of the same name are one to a guest.
    const names = new Set(shared.map((radio) => radio.get("guestSSID")));
    if (this.#isMesh || this.#isOnly || names.size === 1) {
      shareGuestNetwork(sandbox, model, (this.#isMesh ? networksOf(model, true) : shared)[0]?.id);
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
            shareGuestNetwork(sandbox, model, id);
          },
        },
      ],
    }).open();
  }
}
