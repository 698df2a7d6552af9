import { html, nothing, type SVGTemplateResult } from "lit-html";
import { icon } from "../../../partials/icon";
import "./notice.css";

/** Says what is gone and what to do: an emblem, a title where the screen has none yet, a few short texts. */
export const notice = (drawing: SVGTemplateResult, title: unknown, ...texts: unknown[]) => html`
  <div class="lossNotice">
    <div class="emblem">${icon(drawing)}</div>
    ${title === nothing ? nothing : html`<h1>${title}</h1>`}
    ${texts.map((text) => html`<p>${text}</p>`)}
  </div>
`;
