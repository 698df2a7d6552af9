import { html } from "lit-html";
import { unbroken } from "./unbroken";

/** What a feature is, in a few paragraphs. */
export const helpText = (feature: string, ...paragraphs: string[]) => html`
  <div class="card padded prose">
    <h2>${unbroken(feature)}</h2>
    ${paragraphs.map((paragraph) => html`<p>${unbroken(paragraph)}</p>`)}
  </div>
`;
