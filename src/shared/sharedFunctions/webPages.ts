import { open } from "../../extensions/utils/inAppBrowser";
import { settings } from "../../runtime/settings";
import { currentLanguage, type Language } from "../../runtime/text/languages";

/** Languages whose region the cloud knows too */
const withRegion: readonly Language[] = ["en-US", "es-AR", "fr-CA", "pt-PT"];

/** The app's language as accounts have it. */
export function getCurrentLanguage(): string {
  const language = currentLanguage() ?? "en-US";
  return withRegion.includes(language) ? language : languageOf(language);
}

const languageOf = (tag: string): string => tag.split("-")[0] ?? tag;

/** The maker's pages exist in these languages. The country comes last, but for Canada. */
const editions: Readonly<Record<string, string>> = {
  "fr-CA": "ca-fr",
  de: "de-de",
  fr: "fr-fr",
  it: "it-it",
  nl: "nl-nl",
};

function getUrlForEmbedded(page: string): string {
  const language = currentLanguage() ?? "";
  const edition = editions[language] ?? editions[languageOf(language)] ?? "en-us";
  return `${settings.website}/embed/tovn/${edition}/${page}/`;
}

export const getUrlForPrivacyPolicy = (): string => getUrlForEmbedded("privacy-policy");
export const getUrlForTermsOfService = (): string => getUrlForEmbedded("terms");
export const getUrlForEula = (): string => `${settings.website}/us/end-user-license-agreement/`;

/** `articleNumber` may end in an anchor: "317805#e". */
export const getUrlForKbByArticle = (articleNumber: string | number = ""): string =>
  `${settings.website}/us/support-article?articleNum=${articleNumber}`;

/** Opens an address, or the one that a tapped element carries as `data-url`, over the app. */
export function linkToExternalWebsite(target: string | HTMLElement): void {
  const address = typeof target === "string" ? target : target.dataset["url"];
  if (address) open(address);
}
