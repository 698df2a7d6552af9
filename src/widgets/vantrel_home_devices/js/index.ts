import devicesIcon from "icon:devices";
import { html } from "lit-html";
import { repeat } from "lit-html/directives/repeat.js";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { row } from "../../../partials/row";
import { t } from "../../../runtime/text/translate";
import { type HomeDevice, readDevices } from "./devices";

/** The devices of the home, as the router names them. */
export class HomeDevices extends PageBaseView {
  override viewName = "homeDevices";
  override headerText = "Devices at home";
  #devices: readonly HomeDevice[] | undefined;
  #failure = "";

  override events = {
    "tap .device": (_: Event, element: HTMLElement) => {
      const device = this.#devices?.find(({ deviceID }) => deviceID === element.dataset["id"]);
      this.navigate("vantrel_home_devices/device", { device });
    },
  };

  override listen(): void {
    void this.fetch();
  }

  override async fetch(): Promise<void> {
    try {
      this.#devices = await readDevices();
      this.#failure = "";
    } catch (error) {
      this.#failure = t("The router did not answer.");
      console.warn("reading the devices failed", (error as Error).message);
    }
    this.update();
  }

  override content() {
    if (this.#failure && !this.#devices) return html`<p class="empty">${this.#failure}</p>`;
    if (!this.#devices) return html`<p class="empty">${t("Asking the router…")}</p>`;
    return html`
      <ul class="card">
        ${repeat(
          this.#devices,
          ({ deviceID }) => deviceID,
          ({ deviceID, name, isOnline }) => html`
            <li>${row({ title: name, subtitle: isOnline ? t("Online") : t("Offline"), drawing: devicesIcon, class: "device", id: deviceID })}</li>
          `,
        )}
      </ul>
    `;
  }
}
