import { html } from "lit-html";
import { PageBaseView } from "../../../../extensions/views/pageBaseView";
import { t } from "../../../../runtime/text/translate";

/** Explains Multi-Link Operation. */
export class MloDescription extends PageBaseView {
  override viewName = "mloDescription";
  override headerText = "Multi-Link Operation (MLO)";

  override content() {
    return html`
      <div class="card padded prose">
        <p>${t("Multi-Link Operation (MLO) allows devices to use multiple bands and frequency channels simultaneously.")}</p>
        <p>${t("This increases speed, reduces latency, and makes for a more reliable connection.")}</p>
      </div>
    `;
  }
}
