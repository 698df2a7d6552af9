import { html, nothing, type SVGTemplateResult } from "lit-html";
import { icon } from "../../../partials/icon";
import "./notice.css";

/** The body of an error notice: a drawing, a title if the screen has none, and a few short texts. */
export const notice = (drawing: SVGTemplateResult, title: unknown, ...texts: unknown[]) => html`
  <div class="lossNotice">
    <div class="emblem">${icon(drawing)}</div>
    ${title === nothing ? nothing : html`<h1>${title}</h1>`}
    ${texts.map((text) => html`<p>${text}</p>`)}
  </div>
`;
