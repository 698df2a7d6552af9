import { html } from "lit-html";
import { helpLink } from "../../../extensions/ui/help";
import { t } from "../../../runtime/text/translate";
import { getUrlForKbByArticle, linkToExternalWebsite } from "../../../shared/sharedFunctions/webPages";

export const openHelp = (): void => linkToExternalWebsite(getUrlForKbByArticle(317706));

export const learnMore = () => helpLink(t("Learn more about Network Security"), "NetworkSecurityLearnMore");

export const serverTrouble = (): string =>
  t("We're having trouble communicating with the server. Please try again later.");

export const needsAccount = () =>
  html`<p class="empty">${t("Log in with your Vantrel account to see what has been blocked.")}</p>`;

export const readFailed = () => html`
  <p class="empty" role="alert">${serverTrouble()}</p>
  <button class="button readAgain">${t("Try again")}</button>
`;

export const spinner = (title: string) => ({ title, classes: { header: "mediumTextHeader" } });
