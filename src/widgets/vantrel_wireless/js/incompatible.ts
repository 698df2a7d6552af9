import { html, nothing } from "lit-html";
import { t } from "../../../runtime/text/translate";

/** What the radio knows, but not together with its other settings */
export const incompatibleList = (label: string, values: readonly string[]) =>
  values.length === 0
    ? nothing
    : html`
        <details class="card incompatible">
          <summary class="row">
            <span class="text">${label}</span>
            <span class="whenClosed">${t("Show")}</span> <span class="whenOpen">${t("Hide")}</span>
          </summary>
          <ul>${values.map((value) => html`<li class="row">${value}</li>`)}</ul>
        </details>
      `;
