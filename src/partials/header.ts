import arrowBack from "icon:arrow_back";
import { html, nothing } from "lit-html";
import { t } from "../runtime/text/translate";
import { icon } from "./icon";

export interface HeaderOptions {
  /** Already translated. */
  title: unknown;
  /** A light header with dark text. */
  dark?: boolean;
  /** An arrow that does what the back key does. */
  back?: boolean;
  /** Stands in place of the arrow. */
  start?: unknown;
  /** What stands on the far side: a save button, a help link. */
  action?: unknown;
}

const backButton = () =>
  html`<button class="backButton" aria-label=${t("Back")}>${icon(arrowBack, { directed: true })}</button>`;

/** The top of every screen. */
export const header = ({ title, dark = false, back = true, start, action = nothing }: HeaderOptions) => html`
  <header class="pageHeader ${dark ? "dark" : ""}">
    <div class="side">
      ${start ?? (back ? backButton() : nothing)}
    </div>
    <h1 class="hdTxt" aria-hidden=${title === nothing ? "true" : nothing}>${title}</h1>
    <div class="side">${action}</div>
  </header>
`;
