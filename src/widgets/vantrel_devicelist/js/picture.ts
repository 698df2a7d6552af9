import { html } from "lit-html";
import { icon } from "../../../partials/icon";
import { t } from "../../../runtime/text/translate";
import { drawingOf } from "../../../shared/deviceIcons";

/** The device's icon, large. Where it can be changed, a tap leads to the others. */
export function picture(deviceIcon: string, canChange = false) {
  const drawing = html`<span class="disc large">${icon(drawingOf(deviceIcon))}</span>`;
  return canChange
    ? html`<button class="picture changeIcon">${drawing} <span>${t("Change Icon")}</span></button>`
    : html`<div class="picture">${drawing}</div>`;
}
