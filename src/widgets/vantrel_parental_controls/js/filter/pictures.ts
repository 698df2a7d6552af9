import backpack from "icon:backpack";
import headphones from "icon:headphones";
import globe from "icon:language";
import toys from "icon:toys";
import work from "icon:work";
import { html, type SVGTemplateResult } from "lit-html";
import { icon } from "../../../../partials/icon";

const drawings: Readonly<Record<string, SVGTemplateResult>> = {
  Child: toys,
  "Pre-Teen": backpack,
  Teen: headphones,
  Adult: work,
};

export const presetPicture = (filterName: string) =>
  html`<span class="presetPicture" data-preset=${filterName}>${icon(drawings[filterName] ?? globe)}</span>`;

/** A check mark while allowed, a dash while partly blocked, a slash while blocked. The styles choose. */
export const checkMark = html`
  <svg viewBox="0 0 32 32" aria-hidden="true">
    <circle cx="16" cy="16" r="14" />
    <path class="allowed" pathLength="1" d="m10 16.5 4 4 8-8.5" />
    <path class="mixed" pathLength="1" d="M10 16h12" />
    <path class="blocked" pathLength="1" d="m6.5 6.5 19 19" />
  </svg>
`;
