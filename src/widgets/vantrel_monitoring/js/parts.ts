import { html } from "lit-html";
import "../css/parts.css";

export const illustration = (picture: string) =>
  html`<img class="motionPicture" src=${picture} alt="" width="320" height="200" />`;

/** Sections that are dimmed and take no taps while the engine does not run */
export const lockedUnless = (isEnabled: boolean, sections: unknown) =>
  html`<div class="group ${isEnabled ? "" : "motion-group-disabled"}" ?inert=${!isEnabled}>${sections}</div>`;
