import { html, nothing, type SVGTemplateResult } from "lit-html";
import { icon } from "../../../../partials/icon";
import { t } from "../../../../runtime/text/translate";

/** What stands in place of the waves. */
export const notice = (drawing: SVGTemplateResult, title: string, rest: unknown = nothing) => html`
  <div class="liveNotice">
    <span class="mark">${icon(drawing)}</span>
    <div role="alert"><h2>${title}</h2></div>
    ${rest}
  </div>
`;

export const errorCodeLink = (vigilErrorCode: string) => html`
  <button class="button plain" data-article="317808#h">
    ${t("See what I can do (error code {vigilErrorCode})", { vigilErrorCode })}
  </button>
`;
