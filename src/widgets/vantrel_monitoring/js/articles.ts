import { html } from "lit-html";
import { getUrlForKbByArticle, linkToExternalWebsite } from "../../../shared/sharedFunctions/webPages";

export const openArticle = (article: string): void => linkToExternalWebsite(getUrlForKbByArticle(article));

/** Words within a text that open a support article */
export const articleLink = (label: string, article: string) =>
  html`<button class="link" @click=${() => openArticle(article)}>${label}</button>`;
