/*
 * Keeps the status region in the page even when it is empty, so that a screen reader notices the
 * message when it appears.
 */
import checkCircle from "icon:check_circle";
import { html, nothing } from "lit-html";
import { icon } from "../../partials/icon";
import { t } from "../../runtime/text/translate";

export const ejectHerald = (isShown: boolean) => html`
  <div role="status">
    ${
      isShown
        ? html`<p class="confirmationMsg herald">${icon(checkCircle)} ${t("The storage device can now be safely removed.")}</p>`
        : nothing
    }
  </div>
`;
