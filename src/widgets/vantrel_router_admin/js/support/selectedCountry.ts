/*
 * Draws the call centres, hours and support article of one region as cards with numbers to tap.
 * The region's key comes from the machine in the options if there is one, otherwise from the
 * options themselves, and regionOf turns it into an entry of supportNumbers, with the United
 * States as the fallback. regionOf and callCentre need no instance of the page, so other code can
 * use them too.
 */
import { html, nothing } from "lit-html";
import { PageBaseView } from "../../../../extensions/views/pageBaseView";
import type { OptionsOf } from "../../../../runtime/screenPaths";
import { settings } from "../../../../runtime/settings";
import { currentLanguage } from "../../../../runtime/text/languages";
import { markup, t } from "../../../../runtime/text/translate";
import { linkToExternalWebsite } from "../../../../shared/sharedFunctions/webPages";
import {
  type PhoneEntry,
  phoneLine,
  type RegionKey,
  type SupportRegion,
  supportNumbers,
} from "../../../../shared/supportNumbers";

/** The call centres of one region. */
export class SelectedCountry extends PageBaseView<OptionsOf<"vantrel_router_admin/selectedCountry">> {
  override viewName = "selectedCountry";
  override shouldReinitialize = "forward" as const;
  override events = {
    "tap .webPage": (event: Event, link: HTMLElement) => {
      // Keeps the web view from following the link itself; the address is opened through
      // linkToExternalWebsite instead.
      event.preventDefault();
      linkToExternalWebsite((link as HTMLAnchorElement).href);
    },
  };

  override content() {
    const { title, subtitle, subtitle2, phones, linkText, articleNum } = this.#region;
    // Only the language part goes into the address: "en-US" becomes "en", also when no language is
    // known.
    const language = (currentLanguage() ?? "en-US").slice(0, 2);
    return html`
      <h2 class="pageTitle">${t(title)}</h2>
      <p>${t(subtitle)}</p>
      ${subtitle2 ? html`<p><strong>${t(subtitle2)}</strong></p>` : nothing}
      ${phones.map(callCentre)}
      <p>${markup(linkText, { url: `${settings.website}/${language}/support-article?articleNum=${articleNum}` })}</p>
    `;
  }

  get #region(): SupportRegion {
    const { machine, selectedCountry } = this.options;
    // With a machine, only its context counts: a country in the options is ignored even if the
    // context has none.
    return regionOf((machine ? machine.context.selectedCountry : selectedCountry) ?? "", this);
  }
}

/** A setup is one of a mesh, which has a line of its own in the United States. */
export function regionOf(key: string, { machine, sandbox }: Pick<PageBaseView, "machine" | "sandbox">) {
  const { US } = supportNumbers;
  // Only own keys count. "constructor" is found on any object by inheritance, but gives the plain
  // US entry here.
  if (key !== "US") return Object.hasOwn(supportNumbers, key) ? supportNumbers[key as RegionKey] : US;
  const line = settings.supportLines[machine || sandbox.connectivity.isNodesRouter ? "mesh" : "routers"];
  // Copies the entries, so that the shared table keeps its own numbers for the next caller.
  return { ...US, phones: US.phones.map((entry) => ({ ...entry, ...phoneLine(line) })) };
}

export const callCentre = (entry: PhoneEntry) => html`
  <div class="card padded callCentre">
    <h3>${t(entry.title)}</h3>
    ${entry.language ? html`<p>${t("Language: {language}", { language: t(entry.language) })}</p>` : nothing}
    <p>${numbers(entry)}</p>
    <p>${markup(entry.hours)}</p>
    ${entry.liveChat ? html`<p>${t("Live Chat: {liveChat}", { liveChat: t(entry.liveChat) })}</p>` : nothing}
  </div>
`;

/**
 * The fixed direction keeps the digits in order within a right-to-left language.
 */
const dial = (number?: string, shown?: string) =>
  number ? html`<a class="dial" dir="ltr" href="tel:${number}">${shown}</a>` : nothing;

/**
 * The first matching layout wins: educadorNumber, then chinaNumber, then the plain one, which
 * breaks the line only for a second number.
 */
function numbers(entry: PhoneEntry): unknown {
  const first = dial(entry.number, entry.displayNumber);
  const second = dial(entry.number2, entry.displayNumber2);
  if (entry.educadorNumber) {
    return markup(
      "Toll-free direct dial: 1800 555 017<br>Or dial {first} or {second}, and then 800 555 0171 or 800 555 0172.",
      { first, second },
    );
  }
  if (entry.chinaNumber) {
    return html`
      ${t("Toll-free direct dial in Mandarin: 400 555 0180, every day from 9:00 to 21:00")}<br />
      ${t("North China:")} ${first}<br />${t("South China:")} ${second}
    `;
  }
  return html`
    ${entry.numberInfo ? html`${t(entry.numberInfo)}<br />` : nothing} ${first} ${entry.number2 ? html`<br />${second}` : nothing}
  `;
}
