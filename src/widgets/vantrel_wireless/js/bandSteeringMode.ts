import { html } from "lit-html";
import { WanSettings } from "../../../extensions/models/WANSettingsModel";
import type { BandSteeringSettings } from "../../../extensions/models/wireless/bandSteering";
import { radioCollection } from "../../../extensions/models/wireless/radioCollection";
import { ListBuilder } from "../../../extensions/ui/forms/listBuilder";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import type { OptionsOf } from "../../../runtime/screenPaths";
import { t } from "../../../runtime/text/translate";

/** Which radios share one network. The Wi-Fi page saves the choice. */
export class BandSteeringMode extends PageBaseView<
  OptionsOf<"vantrel_wireless/bandSteeringMode">,
  BandSteeringSettings
> {
  override viewName = "bandSteeringMode";
  override headerText = "Band Steering";
  override restart = true;
  #list!: ListBuilder<BandSteeringSettings>;

  override beforeRender(): void {
    const off = radioCollection.find((radio) => !radio.get("settings.isEnabled"));
    if (off || WanSettings.get("wanType") === "Bridge") this.model.bridgeModeChange();
    else this.model.showFullList();
    this.#list = new ListBuilder(this, { attr: "bandSteeringMode" });
  }

  override content() {
    return html`
      <h2 class="sectionTitle">${t("Band Steering")}</h2>
      <p class="explanation">
        ${t("Band Steering assigns wireless devices to the Wi-Fi band that will provide the best performance.")}
      </p>
      ${this.#list.build()}
    `;
  }
}
