import chevronRight from "icon:chevron_right";
import { html, nothing, type SVGTemplateResult } from "lit-html";
import type { PlainPath } from "../runtime/screenPaths";
import { icon } from "./icon";

export interface TileOptions {
  drawing: SVGTemplateResult;
  /** Already translated, like every text here. */
  title: unknown;
  /** How the feature stands, in a few words. */
  status?: unknown;
  /** Colours the icon and the status: `off` for what rests, `bad` for what needs help. */
  tone?: "on" | "off" | "bad";
  /** The screen that a tap opens. */
  view?: PlainPath;
  /** A switch or a button beside the way to the screen. */
  control?: unknown;
  /** What belongs to the feature, one `tileLine` each. */
  lines?: unknown;
}

/** A card on the dashboard. */
export function tile({ drawing, title, status, tone = "on", view, control, lines }: TileOptions) {
  const inside = html`
    <span class="disc">${icon(drawing)}</span>
    <span class="text">
      <span class="title">${title}</span>
      ${status ? html`<span class="subtitle">${status}</span>` : nothing}
    </span>
    ${view === undefined || control ? nothing : icon(chevronRight, { directed: true })}
  `;
  const hasLines = Array.isArray(lines) ? lines.length > 0 : lines && lines !== nothing;
  return html`
    <div class="head ${tone}">
      ${
        view === undefined
          ? html`<div class="row">${inside}</div>`
          : html`<button class="row navigate" data-view=${view}>${inside}</button>`
      }
      ${control ? html`<div class="control">${control}</div>` : nothing}
    </div>
    ${hasLines ? html`<ul class="lines">${lines}</ul>` : nothing}
  `;
}

export interface TileLineOptions {
  title: unknown;
  /** A smaller word below the title, such as a band. */
  note?: unknown;
  /** The screen that a tap opens. */
  view?: PlainPath;
  /** A button at the end of the line: give it an `aria-label` that names the line. */
  action?: unknown;
}

export function tileLine({ title, note, view, action }: TileLineOptions) {
  const inside = html`
    <span class="text">
      <span class="title"><bdi>${title}</bdi></span>
      ${note ? html`<span class="subtitle">${note}</span>` : nothing}
    </span>
  `;
  return html`
    <li>
      ${
        view === undefined
          ? html`<div class="row">${inside}</div>`
          : html`<button class="row navigate" data-view=${view}>${inside}</button>`
      }
      ${action ? html`<div class="control">${action}</div>` : nothing}
    </li>
  `;
}
