import { html, nothing } from "lit-html";
import { t } from "../../../../runtime/text/translate";
import type {
  InternetCheckContext,
  InternetCheckEvent,
} from "../../../../shared/machines/internetCheckMachine/context";
import { getUrlForKbByArticle } from "../../../../shared/sharedFunctions/webPages";
import { plain, SetupPage } from "../setupPage";

/** A screen of the internet check. The monitor opens a few of them too, with a context of its own. */
export abstract class LinePage extends SetupPage<InternetCheckEvent, InternetCheckContext> {}

export const lineStep = plain<InternetCheckEvent, InternetCheckContext>;

/**
 * The main button of a form, which Enter taps too, or of a screen that is not always ready for it. In a form it follows
 * the fields: at the foot it would take the room that a small phone's keyboard leaves them.
 */
export const nextButton = ({ isDisabled = false, isBusy = false } = {}) => html`
  <button
    class="button primary btnSubmit"
    data-event="NEXT"
    ?disabled=${isDisabled}
    aria-busy=${isBusy ? "true" : nothing}
  >
    ${isBusy ? html`<span class="spinner spinnerInline" role="img" aria-label=${t("Please wait")}></span>` : nothing}
    ${t("Next")}
  </button>
`;

/** Opens one of the maker's support articles. Without a label it shows the address. */
export function articleLink({ sandbox }: Pick<LinePage, "sandbox">, article: string, label?: string) {
  const url = getUrlForKbByArticle(article);
  const open = () => sandbox.util.inAppBrowser.open(url);
  return html`<button class="button plain article" role="link" @click=${open}>${label ?? url}</button>`;
}
