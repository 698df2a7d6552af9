import { html, render } from "lit-html";
import { guard } from "lit-html/directives/guard.js";
import { delegate } from "../../../runtime/mvc/gestures";
import { type MarkupText, markup, t } from "../../../runtime/text/translate";
import { getUrlForKbByArticle, linkToExternalWebsite } from "../../../shared/sharedFunctions/webPages";
import "../../../extensions/ui/help.css";

export const openHelp = (): void => linkToExternalWebsite(getUrlForKbByArticle(317706));

export const learnMore = () => html`
  <button class="helpContain" data-splunk="sendEvent" data-splunk-action="NetworkSecurityLearnMore">
    ${t("Learn more about Network Security")}
  </button>
`;

export const serverTrouble = (): string =>
  t("We're having trouble communicating with the server. Please try again later.");

export const needsAccount = () =>
  html`<p class="empty">${t("Log in with your Vantrel account to see what has been blocked.")}</p>`;

export const readFailed = () => html`
  <p class="empty" role="alert">${serverTrouble()}</p>
  <button class="button readAgain">${t("Try again")}</button>
`;

export const whiteSpinner = (title: string) => ({
  title,
  classes: { main: "SetUpSpinner", header: "mediumTextHeader" },
});

/** A text whose marked words are a link, also for the keyboard and for screen readers. */
export const withLink = (text: MarkupText, follow: () => void) =>
  guard([text], () => {
    const holder = document.createElement("span");
    render(markup(text), holder);
    for (const link of holder.querySelectorAll("span")) {
      link.setAttribute("role", "link");
      link.tabIndex = 0;
      link.onkeydown = ({ key }) => void (key === "Enter" && link.click());
    }
    delegate(holder, { "tap [role=link]": follow });
    return holder;
  });
