import { html, nothing } from "lit-html";
import type { Radio } from "../../../extensions/models/wireless/radio";
import type { RadioCollection } from "../../../extensions/models/wireless/radioCollection";
import type { FormBuilder } from "../../../extensions/ui/forms/formBuilder";
import { row } from "../../../partials/row";
import { t } from "../../../runtime/text/translate";

/**
 * One network: its name, its password, and the way to everything else. No form: in wireless bridge mode the band leads
 * to the main router and carries no network.
 */
export function radioView(
  radio: Radio,
  radios: Pick<RadioCollection, "areAllRadiosOff">,
  form: FormBuilder<Radio> | undefined,
) {
  const band = radio.getRadioString();
  // A network without a band of its own is on as long as one radio carries it.
  const isOff = band ? !radio.get("settings.isEnabled") : radios.areAllRadiosOff();
  const offNote = band ? t("Wi-Fi on {0} is turned off", [band]) : t("Wi-Fi is turned off");
  return html`
    <section class="radio">
      ${band ? html`<h2 class="sectionTitle">${band}</h2>` : nothing}
      <div class="card ${isOff ? "off" : ""}">
        ${form ? [form.build(["settings.ssid"]), showSecuritySettings(radio, form, band)] : bridgeNote()}
        ${row({
          title: t("Advanced Wi-Fi Settings"),
          subtitle: isOff ? offNote : undefined,
          arrow: true,
          class: "advancedSettings",
          id: radio.get("radioID"),
        })}
      </div>
    </section>
  `;
}

/** The password, or why there is none to see */
function showSecuritySettings(radio: Radio, form: FormBuilder<Radio>, band: string): unknown {
  const security = radio.get("settings.security");
  if (/personal/i.test(security)) return form.build(["settings.wpaPersonalSettings.passphrase"]);
  if (security === "WEP") {
    const key = (radio.get("settings.wepSettings.txKey") ?? "1") as "1" | "2" | "3" | "4";
    return form.build([`settings.wepSettings.key${key}`]);
  }
  const label = band ? t("{0} Wi-Fi Password", [band]) : t("Wi-Fi Password");
  const value = /enterprise/i.test(security)
    ? t("Using RADIUS authentication")
    : t("None. Open to the public.");
  return html`<div class="field"><span class="label">${label}</span><span class="value">${value}</span></div>`;
}

const bridgeNote = () => html`
  <p class="bridgeNote">
    ${t("These bands are being used exclusively for communication with your main router while your router is in wireless bridge mode.")}
  </p>
`;
