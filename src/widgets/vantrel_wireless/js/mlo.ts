import { html, nothing } from "lit-html";
import { mlo, radioCollection } from "../../../extensions/models/wireless";
import type { Radio } from "../../../extensions/models/wireless/radio";
import type { DialogOptions } from "../../../extensions/ui/dialogs/dialog";
import { unbroken } from "../../../partials/unbroken";
import { isEqual } from "../../../runtime/paths";
import { t } from "../../../runtime/text/translate";
import { FeatureSwitch } from "./featureSwitch";

const radioOn = (band: string) => radioCollection.find((radio) => radio.get("band") === band);

function allowsMlo(radio: Radio | undefined): boolean {
  const settings = radio?.get("settings");
  return settings?.isEnabled === true && settings.security.includes("WPA3") && settings.mode.includes("be");
}

const networkOf = (radio: Radio) => [radio.get("settings.ssid"), radio.getPassword()];

function warning(): unknown {
  const [high, highest] = [radioOn("5GHz"), radioOn("6GHz")];
  const areTwo = high && highest && !isEqual(networkOf(high), networkOf(highest));
  if (!areTwo && allowsMlo(high) && allowsMlo(highest)) return nothing;
  return html`
    <div class="card padded warning">
      <p>${t("Your bands do not share the same settings which will prevent Multi-Link Operation from working.")}</p>
      ${areTwo ? html`<p>${t("Go to Wi-Fi Settings and change the SSID and passwords to be the same.")}</p>` : nothing}
    </div>
  `;
}

/** Whether devices may use several bands at once. */
export class MloPage extends FeatureSwitch<typeof mlo> {
  override viewName = "mlo";
  override headerText = "MLO";
  override model = this.draftOf(mlo);

  protected get isOn(): boolean {
    return this.model.get("isMLOEnabled");
  }

  protected question(): DialogOptions {
    return {
      title: unbroken(t("Turning Multi-Link Operation on or off requires restarting your Wi-Fi")),
      message: t("Your devices will temporarily disconnect and reconnect."),
    };
  }

  protected saveSwitch(isOn: boolean): Promise<boolean> {
    return this.saveValue("isMLOEnabled", isOn);
  }

  override content() {
    return html`
      ${warning()}
      ${this.switchRow(html`${t("Multi-Link Operation (MLO)")} <span class="tag">${t("Beta")}</span>`)}
      <p class="explanation">${t("Allow devices to use multiple bands and frequency channels simultaneously.")}</p>
      <p class="explanation">${t("This increases speed, reduces latency, and makes for a more reliable connection.")}</p>
    `;
  }
}
