import { html } from "lit-html";
import { t } from "../runtime/text/translate";

/** Stands in for content that is being read. With a `failure` text it says so and offers another try. */
export const readState = (failure: string | false, retry: () => unknown) =>
  failure
    ? html`
      <p class="empty" role="alert">${failure}</p>
      <button class="button readAgain" @click=${retry}>${t("Try again")}</button>
    `
    : html`<div class="loading" role="status" aria-label=${t("Loading...")}><div class="spinner"></div></div>`;
