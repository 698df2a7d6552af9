import { html } from "lit-html";
import { t } from "../../../runtime/text/translate";
import "../css/parts.css";

export const loading = () =>
  html`<div class="loading" role="status" aria-label=${t("Please wait...")}><div class="spinner"></div></div>`;

export const retryButton = () =>
  html`<div class="loading"><button class="button retry">${t("Try again")}</button></div>`;

/** Sections that are dimmed and take no taps while the engine does not run */
export const lockedUnless = (isEnabled: boolean, sections: unknown) =>
  html`<div class="group ${isEnabled ? "" : "motion-group-disabled"}" ?inert=${!isEnabled}>${sections}</div>`;
