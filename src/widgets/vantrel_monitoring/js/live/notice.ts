import { html, nothing, type SVGTemplateResult } from "lit-html";
import { icon } from "../../../../partials/icon";
import { t } from "../../../../runtime/text/translate";

/** What stands in place of the waves. */
export const notice = (drawing: SVGTemplateResult, title: string, rest: unknown = nothing) => html`
  <div class="liveNotice">
    <span class="disc large">${icon(drawing)}</span>
    <div role="alert"><h2>${title}</h2></div>
    ${rest}
  </div>
`;

/** Opens the article on the error codes, or the general one for an error without a code. */
export const errorCodeLink = (vigilErrorCode: string) => html`
  <button class="button plain" data-article=${vigilErrorCode ? "317808#h" : "317804#f"}>
    ${vigilErrorCode ? t("See what I can do (error code {vigilErrorCode})", { vigilErrorCode }) : t("Learn more")}
  </button>
`;
