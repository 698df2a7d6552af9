/*
 * Offers a support call that fits the phone's region. Once the page is open, the locale is looked
 * up, the matching phone entry is kept, and the page is drawn again with a dial button, or with a
 * button for the list of regions if nothing matched. Trying again is possible throughout.
 */
import { html } from "lit-html";
import { dialer } from "../../../../plugins/dialer";
import { globalization } from "../../../../plugins/globalization";
import { markup, t } from "../../../../runtime/text/translate";
import type { Step } from "../../../../shared/stepLayout";
import { type PhoneEntry, type SupportRegion, supportNumbers } from "../../../../shared/supportNumbers";
import { SetupPage } from "../setupPage";

type CallEvent = "TRYAGAIN" | "HELP" | "BACK";

function findPhone(localeName: string): PhoneEntry | undefined {
  // The language is dropped and the last part is taken: "en-US" gives "US", "zh-Hant-TW" gives
  // "TW", and a bare "en" gives undefined.
  const regionCode = localeName.split("-").slice(1).at(-1);
  const phones = Object.values<SupportRegion>(supportNumbers).flatMap((region) => region.phones);
  return phones.findLast(({ code }) => code === regionCode);
}

/** The entries of these two have a title that is no country. */
const regionNameOf = ({ code, title }: PhoneEntry): string =>
  t({ US: supportNumbers.US.title, CA: supportNumbers.Canada.title }[code] ?? title);

/** Offers the support line of the phone's region when the modem cannot be reached. */
export class CallSupport extends SetupPage<CallEvent> {
  #phone: PhoneEntry | undefined;
  /**
   * Tells "no match" from "not asked yet", so that the button for the list does not flash up
   * before the locale is known.
   */
  #isLookedUp = false;

  override events = { "tap .dial": () => this.#phone && dialer.dial(this.#phone.number).catch(() => {}) };

  step(): Step<CallEvent> {
    const phone = this.#phone;
    return {
      leave: "back",
      title: t("We're having trouble communicating with your modem"),
      lines: [t("But don't worry, you're a call away from expert help.")],
      body: phone
        ? html`
          <div class="card padded supportLine">
            <p>${t("Your region is {regionName}", { regionName: regionNameOf(phone) })}</p>
            <button class="button dial" dir="ltr">${phone.displayNumber}</button>
            <p>${markup(phone.hours)}</p>
          </div>
          <button class="button plain" data-event="HELP">${t("Call a different region?")}</button>
        `
        : this.#isLookedUp && html`<button class="button" data-event="HELP">${t("Give us a call!")}</button>`,
      main: ["TRYAGAIN", t("Or, Try Again")],
    };
  }

  override async afterOpen(): Promise<void> {
    // A failed lookup counts as a locale without a region, so the page still ends up offering the
    // list.
    this.#phone = findPhone(await globalization.getLocaleName().catch(() => ""));
    this.#isLookedUp = true;
    this.update();
  }
}
