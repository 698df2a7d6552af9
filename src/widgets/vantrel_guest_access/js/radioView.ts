import { html, nothing } from "lit-html";
import { live } from "lit-html/directives/live.js";
import type { GuestRadio } from "../../../extensions/models/guestNetwork/guestRadio";
import { radioCollection } from "../../../extensions/models/wireless/radioCollection";
import { radios } from "../../../extensions/stringsMap/wireless";
import { row } from "../../../partials/row";
import { t, text } from "../../../runtime/text/translate";
import { FormSection } from "../../../shared/wifiSave/formSection";

const ssid = "guestSSID";

/** The guest network of one radio. On a mesh it stands for all radios, and has no switch of its own. */
export class RadioView extends FormSection<GuestRadio> {
  /** All guest networks together are off. */
  isLocked = false;

  override events = {
    "change .radioSwitch": () => this.toggleRadio(),
  };

  override template() {
    if (this.sandbox.connectivity.isNodesRouter) {
      return this.formBuilder.build([ssid], { [ssid]: { label: text("Wi-Fi Name") } });
    }
    const isOff = this.checkIfWirelessOff();
    if (isOff) this.formBuilder.disableTap(ssid);
    else this.formBuilder.enableTap(ssid);
    const { radioID, isEnabled } = this.model.attributes;
    return html`
      ${row({
        title: t(radios[radioID as keyof typeof radios] ?? ""),
        class: "radioSwitch",
        control: html`
          <input class="switch" type="checkbox" role="switch" .checked=${live(isEnabled)} ?disabled=${this.isLocked} />
        `,
      })}
      ${this.formBuilder.build([ssid])} ${isOff ? this.#wayToRadio(radioID) : nothing}
    `;
  }

  /** The main radio carries the guest network too. */
  checkIfWirelessOff(): boolean {
    return radioCollection.get(this.model.id)?.get("settings.isEnabled") === false;
  }

  toggleRadio(): void {
    this.model.set("isEnabled", !this.model.get("isEnabled"));
  }

  #wayToRadio(id: string): unknown {
    const title = id.includes("RADIO_5GHz")
      ? t("Go to 5 GHz Wi-Fi settings to enable Guest Wi-Fi")
      : id === "RADIO_2.4GHz"
        ? t("Go to 2.4 GHz Wi-Fi settings to enable Guest Wi-Fi")
        : t("Go to Wi-Fi Settings");
    return row({ title, id, view: "vantrel_wireless/advancedSettings", class: "wifiRadio" });
  }
}
