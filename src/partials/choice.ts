import check from "icon:check";
import { html, nothing } from "lit-html";
import { icon } from "./icon";

interface Choice {
  title: string;
  subtitle?: string;
  isSelected: boolean;
  select(): void;
}

/** One row of a radio group, for a choice that is not a single attribute of a model. */
export const choice = ({ title, subtitle, isSelected, select }: Choice) => html`
  <button class="row" role="radio" aria-checked=${isSelected ? "true" : "false"} @click=${select}>
    <span class="text">
      <span class="title">${title}</span>
      ${subtitle ? html`<span class="subtitle">${subtitle}</span>` : nothing}
    </span>
    ${isSelected ? icon(check) : nothing}
  </button>
`;
