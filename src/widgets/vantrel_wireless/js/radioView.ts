import { html, nothing } from "lit-html";
import type { Radio } from "../../../extensions/models/wireless/radio";
import { row } from "../../../partials/row";
import { t } from "../../../runtime/text/translate";
import { FormSection } from "../../../shared/wifiSave/formSection";
import { shareRadios } from "./share";

const ssid = "settings.ssid";

/** One network: its name, its password, and the way to everything else. */
export class RadioView extends FormSection<Radio> {
  /** In wireless bridge mode the band leads to the main router and carries no network. */
  isBridge = false;

  override template() {
    const band = this.model.getRadioString();
    const isOff = !this.model.get("settings.isEnabled");
    const offNote = band ? t("Wi-Fi on {0} is turned off", [band]) : t("Wi-Fi is turned off");
    return html`
      ${band ? html`<h2 class="sectionTitle">${band}</h2>` : nothing}
      <div class="card ${isOff ? "off" : ""}">
        ${this.isBridge ? bridgeNote() : [this.formBuilder.build([ssid]), this.showSecuritySettings(band)]}
        ${row({
          title: t("Advanced Wi-Fi Settings"),
          subtitle: isOff ? offNote : undefined,
          view: "vantrel_wireless/advancedSettings",
          class: "advancedSettings",
          id: this.model.get("radioID"),
        })}
      </div>
    `;
  }

  /** The password, or why there is none to see */
  showSecuritySettings(band: string): unknown {
    const security = this.model.get("settings.security");
    if (/personal/i.test(security)) {
      return this.formBuilder.build(["settings.wpaPersonalSettings.passphrase"]);
    }
    if (security === "WEP") {
      const key = (this.model.get("settings.wepSettings.txKey") ?? "1") as "1" | "2" | "3" | "4";
      return this.formBuilder.build([`settings.wepSettings.key${key}`]);
    }
    const label = band ? t("{0} Wi-Fi Password", [band]) : t("Wi-Fi Password");
    const value = /enterprise/i.test(security)
      ? t("Using RADIUS authentication")
      : t("None. Open to the public.");
    return html`
      <div class="field"><span class="label">${label}</span><span class="value">${value}</span></div>
    `;
  }

  optionalLinkCb(): void {
    shareRadios(this.sandbox, this.model);
  }
}

const bridgeNote = () => html`
  <p class="bridgeNote">
    ${t("These bands are being used exclusively for communication with your main router while your router is in wireless bridge mode.")}
  </p>
`;
