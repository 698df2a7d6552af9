import { html } from "lit-html";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { row } from "../../../partials/row";
import { t } from "../../../runtime/text/translate";
import type { HomeDevice } from "./devices";

export class HomeDeviceDetails extends PageBaseView<{ device?: HomeDevice }> {
  override viewName = "homeDevice";
  override shouldReinitialize = "forward" as const;

  override title() {
    return this.options.device?.name;
  }

  override content() {
    const { device } = this.options;
    if (!device) return html`<p class="empty">${t("This device is no longer known.")}</p>`;
    return html`
      <div class="card">
        ${row({ title: t("Name"), value: device.name })}
        ${row({ title: t("Status"), value: device.isOnline ? t("Online") : t("Offline") })}
        ${row({ title: t("IP address"), value: device.ipAddress || "–" })}
      </div>
    `;
  }
}
