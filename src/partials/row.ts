import chevronRight from "icon:chevron_right";
import { html, nothing, type SVGTemplateResult } from "lit-html";
import type { LinkPath } from "../runtime/screenPaths";
import { icon } from "./icon";

export interface RowOptions {
  title: unknown;
  subtitle?: unknown;
  value?: unknown;
  drawing?: SVGTemplateResult;
  /** In place of a drawing: one in a disc, as devices have it */
  picture?: SVGTemplateResult;
  /** The view that a tap opens; the row then ends in an arrow. */
  view?: LinkPath;
  /** The arrow alone, for a row whose tap the screen answers itself. */
  arrow?: boolean;
  /** Classes by which the screen hears the row's taps. */
  class?: string;
  /** Tells the screen which row was tapped, as `data-id`. */
  id?: string;
  /** A switch or another control at the end of the row. */
  control?: unknown;
}

/** One line of a card. A row that leads somewhere is a button. */
export function row(options: RowOptions) {
  const {
    title,
    subtitle,
    value,
    drawing,
    picture,
    view,
    arrow = view !== undefined,
    class: name = "",
    id,
    control,
  } = options;
  const inside = html`
    ${drawing ? icon(drawing) : nothing}
    ${picture ? html`<span class="disc">${icon(picture)}</span>` : nothing}
    <span class="text">
      <span class="title"><bdi>${title}</bdi></span>
      ${subtitle ? html`<span class="subtitle">${subtitle}</span>` : nothing}
    </span>
    ${value ? html`<span class="value"><bdi>${value}</bdi></span>` : nothing}
    ${control ?? nothing}
  `;
  if (control !== undefined) return html`<label class="row ${name}">${inside}</label>`;
  if (view === undefined && !name) return html`<div class="row">${inside}</div>`;
  return html`
    <button class="row ${name} ${view === undefined ? "" : "navigate"}" data-view=${view ?? nothing} data-id=${id ?? nothing}>
      ${inside} ${arrow ? icon(chevronRight, { directed: true }) : nothing}
    </button>
  `;
}
