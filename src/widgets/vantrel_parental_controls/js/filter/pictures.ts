import globe from "icon:language";
import { html } from "lit-html";
import { icon } from "../../../../partials/icon";
import { badges } from "../presetBadge";

const drawingOf = (filterName: string) => badges.find(({ name }) => name === filterName)?.drawing ?? globe;

export const presetPicture = (filterName: string) =>
  html`<span class="disc large" data-preset=${filterName}>${icon(drawingOf(filterName))}</span>`;

/** A check mark while allowed, a dash while partly blocked, a slash while blocked. The styles choose. */
export const checkMark = html`
  <svg viewBox="0 0 32 32" aria-hidden="true">
    <circle cx="16" cy="16" r="14" />
    <path class="allowed" pathLength="1" d="m10 16.5 4 4 8-8.5" />
    <path class="mixed" pathLength="1" d="M10 16h12" />
    <path class="blocked" pathLength="1" d="m6.5 6.5 19 19" />
  </svg>
`;
