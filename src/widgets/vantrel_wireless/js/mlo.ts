import { html, nothing } from "lit-html";
import { mlo, radioCollection } from "../../../extensions/models/wireless";
import type { DialogOptions } from "../../../extensions/ui/dialogs/dialog";
import { unbroken } from "../../../partials/unbroken";
import { t } from "../../../runtime/text/translate";
import { FeatureSwitch } from "./featureSwitch";

function allowsMlo(band: string): boolean {
  const settings = radioCollection.find((radio) => radio.get("band") === band)?.get("settings");
  return settings?.isEnabled === true && settings.security.includes("WPA3") && settings.mode.includes("be");
}

const warning = () => html`
  <div class="card padded warning">
    <p>${t("Your bands do not share the same settings which will prevent Multi-Link Operation from working.")}</p>
    <p>${t("Go to Wi-Fi Settings and change the SSID and passwords to be the same.")}</p>
  </div>
`;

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
    const canWork = !radioCollection.doSplitRadios && allowsMlo("5GHz") && allowsMlo("6GHz");
    return html`
      ${canWork ? nothing : warning()}
      ${this.switchRow(html`${t("Multi-Link Operation (MLO)")} <span class="tag">${t("Beta")}</span>`)}
      <p class="explanation">${t("Allow devices to use multiple bands and frequency channels simultaneously.")}</p>
      <p class="explanation">${t("This increases speed, reduces latency, and makes for a more reliable connection.")}</p>
    `;
  }
}
