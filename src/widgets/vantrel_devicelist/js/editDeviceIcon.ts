import { html, nothing } from "lit-html";
import type { DeviceModel } from "../../../extensions/models/devicelist/deviceModel";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { icon } from "../../../partials/icon";
import type { OptionsOf } from "../../../runtime/screenPaths";
import { t } from "../../../runtime/text/translate";
import { deviceIcons } from "../../../shared/deviceIcons";
import { picture } from "./picture";

/** All icons there are. The chosen one goes back to the device's screen, which saves it. */
export class EditDeviceIcon extends PageBaseView<
  OptionsOf<"vantrel_devicelist/editDeviceIcon">,
  DeviceModel
> {
  override viewName = "editDeviceIcon";
  override headerText = "Change Icon";
  override restart = true;
  #chosen = "";

  override events = {
    "tap [data-icon]": (_: Event, { dataset }: HTMLElement) => this.selectDeviceIcon(dataset["icon"] ?? ""),
  };

  override beforeRender(): void {
    this.#chosen = this.options.unsavedChanges.deviceIcon;
  }

  override content() {
    return html`
      ${picture(this.#chosen)}
      <div class="iconGrid card">
        ${Object.entries(deviceIcons).map(
          ([key, [drawing, label]]) => html`
            <button
              data-icon=${key}
              aria-label=${t(label)}
              aria-pressed=${String(key === this.#chosen)}
            >
              ${icon(drawing)} ${isModel(key) ? html`<span>${label}</span>` : nothing}
            </button>
          `,
        )}
      </div>
    `;
  }

  override afterRender(): void {
    const content = this.$(".content");
    // The icons pass beneath the large one.
    const mark = () => content?.classList.toggle("scrolled", content.scrollTop > 0);
    content?.addEventListener("scroll", mark, { passive: true });
  }

  override finishOpen(): void {
    this.setBackButton(() => this.#goBack());
  }

  selectDeviceIcon(key: string): void {
    this.#chosen = key;
    this.updateNow();
    this.#goBack();
  }

  #goBack(): void {
    const unsavedChanges = { ...this.options.unsavedChanges, deviceIcon: this.#chosen };
    this.sandbox.history.back("vantrel_devicelist/detail", { model: this.model, unsavedChanges });
  }
}

/** The maker's products look much alike. */
const isModel = (key: string): boolean => /^router-.*\d/.test(key);
