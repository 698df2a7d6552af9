import openInNew from "icon:open_in_new";
import { html } from "lit-html";
import { icon } from "../../../partials/icon";
import { checkIfWebsiteLink } from "../../../shared/sharedFunctions/helpItems";

/** A row that opens a web page over the app */
export const webLink = (title: string, url: string) => html`
  <button class="row webLink" data-url=${url}><span class="text">${title}</span> ${icon(openInNew, { directed: true })}</button>
`;

export const webLinkEvents = {
  "tap [data-url]": (_: Event, link: HTMLElement) => checkIfWebsiteLink(link),
};
