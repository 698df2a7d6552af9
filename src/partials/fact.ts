import { html, nothing } from "lit-html";

/** A line of a card to read and to copy, laid out like a field. */
export const fact = (label: string, value: unknown, more: unknown = nothing) => html`
  <div class="row fact">
    <div class="text">
      <span class="subtitle"><bdi>${label}</bdi></span>
      <bdi class="selectable">${value || nothing}</bdi>
    </div>
    ${more}
  </div>
`;
