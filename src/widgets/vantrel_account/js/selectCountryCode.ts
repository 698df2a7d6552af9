/*
 * Fills the region and calling code of the phone number being edited in phoneNumberModel. The
 * region list sits in an imported collection, so opening the screen reads it only while it is
 * empty. A failed read leaves it empty, and the content then offers another try. A tap copies the
 * chosen region into the model, has the number worked out again, and goes back.
 */
import { html } from "lit-html";
import {
  phoneNumberModel,
  type Region,
  countryCodesCollection as regions,
} from "../../../extensions/models/account/phoneNumber";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { readState } from "../../../partials/readState";
import { row } from "../../../partials/row";
import { formatLocale } from "../../../runtime/text/formats";
import { currentLanguage } from "../../../runtime/text/languages";
import { t, text } from "../../../runtime/text/translate";

let regionNames: Intl.DisplayNames | undefined;

/** These names hold over the cloud's. */
const countryNames: Readonly<Record<string, string>> = {
  US: text("United States"),
  TW: text("Taiwan"),
  HK: text("Hong Kong"),
};

/** The cloud names the regions in English only. */
function nameOf(regionId: string, regionName: string): string {
  const own = countryNames[regionId];
  if (own) return t(own);
  // Intl.DisplayNames throws a RangeError on a malformed region code, so an id that is not two
  // capital letters keeps the cloud's name.
  if (currentLanguage() === "en-US" || !/^[A-Z]{2}$/.test(regionId)) return regionName;
  // Built when first needed and kept for the rows after it. With the fallback "none" an unknown
  // region gives undefined, and the cloud's name stands in instead of the bare code.
  regionNames ??= new Intl.DisplayNames(formatLocale(), { type: "region", fallback: "none" });
  return regionNames.of(regionId) ?? regionName;
}

/** A flag emoji is the region's two letters as regional indicator symbols. */
const flagOf = (regionId: string): string =>
  regionId.replace(/[A-Z]/g, (letter) => String.fromCodePoint(0x1f1e6 + letter.charCodeAt(0) - 65));

/**
 * For "US" the flag is U+1F1FA and U+1F1F8, as U is 20 and S is 18 places after A. The bdi keeps
 * the plus sign before the digits in right-to-left text.
 */
const regionRow = ({ regionId, regionName, callingCode }: Region) =>
  row({
    title: html`<span class="flag" aria-hidden="true">${flagOf(regionId)}</span>${nameOf(regionId, regionName)} <bdi dir="ltr">${callingCode}</bdi>`,
    class: "region",
    id: regionId,
  });

/** The regions with their calling codes, for every screen that takes a phone number. */
export class SelectCountryCode extends PageBaseView {
  override viewName = "selectCountryCode";
  override headerText = "Select Region";
  override shouldReinitialize = "forward" as const;
  #isReading = false;

  override events = {
    "tap .region": (_: Event, element: HTMLElement) => this.#choose(element.dataset["id"]),
  };

  override afterOpen(): void {
    if (regions.length === 0) void this.#read();
  }

  override content() {
    if (regions.length === 0) {
      return readState(!this.#isReading && t("The regions could not be loaded."), () => this.#read());
    }
    return html`<div class="card">${regions.models.map(({ attributes }) => regionRow(attributes))}</div>`;
  }

  async #read(): Promise<void> {
    this.#isReading = true;
    this.updateNow();
    // The failure needs no handling here: the list stays empty, and with the flag down the next
    // draw tells it.
    await regions.reread().catch(() => {});
    this.#isReading = false;
    this.update();
  }

  #choose(id: string | undefined): void {
    const region = regions.models.find((model) => model.get("regionId") === id);
    if (region) phoneNumberModel.set(region.attributes);
    // It may have been pasted with the calling code of this region.
    phoneNumberModel.setPhoneNumber(phoneNumberModel.get("phoneNumber"));
    this.backButtonCallback();
  }
}
