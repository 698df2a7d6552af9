/*
 * Shows the chosen icon large above a grid with one button for each entry of deviceIcons. A tap
 * carries the button's data-icon key to selectDeviceIcon, which writes it to the model, redraws
 * and goes back to the detail screen. The back button takes the same way without writing, so the
 * model keeps the icon it had.
 */
import { html, nothing } from "lit-html";
import type { DeviceModel } from "../../../extensions/models/devicelist/deviceModel";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { icon } from "../../../partials/icon";
import { t } from "../../../runtime/text/translate";
import { deviceIcons } from "../../../shared/deviceIcons";
import { picture } from "./picture";

/** All icons there are. The chosen one goes into the draft of the device's screen, which saves it. */
export class EditDeviceIcon extends PageBaseView<object, DeviceModel> {
  override viewName = "editDeviceIcon";
  override headerText = "Change Icon";
  override restart = true;

  override events = {
    "tap [data-icon]": (_: Event, { dataset }: HTMLElement) => this.selectDeviceIcon(dataset["icon"] ?? ""),
  };

  /**
   * Each label is read out through aria-label, but is visible only where isModel accepts the key:
   * "router-a1" shows its label, "router-a" has no digit and shows the drawing alone.
   */
  override content() {
    const chosen = this.model.get("deviceIcon");
    return html`
      ${picture(chosen)}
      <div class="iconGrid card">
        ${Object.entries(deviceIcons).map(
          ([key, [drawing, label]]) => html`
            <button
              data-icon=${key}
              aria-label=${t(label)}
              aria-pressed=${String(key === chosen)}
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
    // Passive, since mark never cancels the scrolling and the browser need not wait for it.
    content?.addEventListener("scroll", mark, { passive: true });
  }

  override finishOpen(): void {
    this.setBackButton(() => this.#goBack());
  }

  selectDeviceIcon(key: string): void {
    this.model.set("deviceIcon", key);
    this.updateNow();
    this.#goBack();
  }

  #goBack(): void {
    this.sandbox.history.back("vantrel_devicelist/detail");
  }
}

/** The maker's products look much alike. */
const isModel = (key: string): boolean => /^router-.*\d/.test(key);
