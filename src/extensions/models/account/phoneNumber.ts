import examples from "libphonenumber-js/examples.mobile.json";
import {
  AsYouType,
  type CountryCode,
  getExampleNumber,
  type PhoneNumber,
  parsePhoneNumberFromString,
} from "libphonenumber-js/min";
import * as v from "valibot";
import { create } from "../../../runtime/create";
import { type Infer, lenientArray } from "../../../runtime/schema";
import { t } from "../../../runtime/text/translate";
import { shareModels } from "../registry";
import { VantrelCollection } from "../vantrelCollection";
import { VantrelModel } from "../vantrelModel";
import type { Mobile } from "./preferences";

/** The number as its country groups it, with the calling code in front; nothing for what is no number. */
export function international(callingCode: string, nationalNumber: string): string | undefined {
  if (!callingCode || nationalNumber.length < 2) return undefined;
  const parsed = parsePhoneNumberFromString(callingCode + nationalNumber);
  return parsed && new AsYouType(parsed.country).input(parsed.number);
}

export const phoneNumberErrors = () => ({ invalidPhoneNumber: t("Please enter a valid phone number.") });

const Region = v.object({ regionId: v.string(), regionName: v.string(), callingCode: v.string() });
export type Region = Infer<typeof Region>;

interface EditedNumber extends Region {
  /** As typed and formatted so far, without the calling code */
  phoneNumber: string;
  /** The account screen has yet to confirm a change of the number. */
  phoneNumberUpdated: boolean;
}

/** Formatting would put back a closing parenthesis that the user has just deleted. */
const openParenthesis = /\(\d*$/;

/** The mobile number that is being typed. A save stores it in the account's preferences. */
class PhoneNumberModel extends VantrelModel<EditedNumber> {
  override isCloud = true;
  override readonly setUrl = "/user-service/rest/accounts/self/preferences";
  override updateViaPut = true;
  override defaults = (): EditedNumber => ({
    regionId: "US",
    regionName: "United States",
    callingCode: "+1",
    phoneNumber: "",
    phoneNumberUpdated: false,
  });
  override validation = { phoneNumber: { fn: () => this.isValidPhoneNumber() || undefined } };

  get #region(): CountryCode {
    return this.get("regionId") as CountryCode;
  }

  /** A stored number that cannot be parsed is taken as it is. */
  initializeFromPhoneNumberData({ countryCode, phoneNumber }: Mobile): void {
    const regionId = parsePhoneNumberFromString(countryCode + phoneNumber)?.country;
    this.set({ regionId: regionId ?? "", callingCode: countryCode, phoneNumber });
    if (regionId) this.setPhoneNumber(phoneNumber);
  }

  /** A number that is pasted or filled in often brings the calling code, which stands before the field already. */
  setPhoneNumber(typed: string): void {
    const code = this.get("callingCode");
    const text = code && typed.trimStart().startsWith(code) ? typed.trimStart().slice(code.length) : typed;
    const isKept = text.length < 2 || openParenthesis.test(text);
    this.set("phoneNumber", isKept ? text : this.#format(text) || text);
  }

  getParsedPhoneNumber(): PhoneNumber | undefined {
    return parsePhoneNumberFromString(this.get("callingCode") + this.get("phoneNumber"), this.#region);
  }

  /** The national number, or the text as typed if it cannot be parsed */
  getPhoneNumber(): string {
    return this.getParsedPhoneNumber()?.nationalNumber ?? this.get("phoneNumber");
  }

  /** The message for an invalid number; empty for a valid one */
  isValidPhoneNumber(): string {
    return this.getParsedPhoneNumber()?.isValid() ? "" : phoneNumberErrors().invalidPhoneNumber;
  }

  /** A number of the region, formatted as while typing */
  getExample(): string {
    return this.#format(getExampleNumber(this.#region, examples)?.nationalNumber ?? "");
  }

  getMobile(): Mobile {
    return { countryCode: this.get("callingCode"), phoneNumber: this.getPhoneNumber() };
  }

  override toJSON() {
    return { preferences: { mobile: this.getMobile() } };
  }

  override parse(): undefined {
    return undefined;
  }

  #format(text: string): string {
    return new AsYouType(this.#region).input(text);
  }
}

const CheckAnswer = v.object({ valid: v.boolean() });

/** Asks the cloud whether a number can get text messages. */
class PhoneNumberCheckModel extends VantrelModel<{ mobile: Mobile }> {
  override isCloud = true;
  override readonly setUrl = "/user-service/rest/phonenumbercheck";
  override sendSettings = { schema: CheckAnswer };
  override defaults = () => ({ mobile: { countryCode: "+1", phoneNumber: "" } });

  async check(mobile: Mobile): Promise<boolean> {
    return v.parse(CheckAnswer, await this.save({ mobile }, { isQuiet: true })).valid;
  }

  override parse(): undefined {
    return undefined;
  }
}

class RegionModel extends VantrelModel<Region> {}

/** The regions to which the cloud sends text messages */
class CountryCodesCollection extends VantrelCollection<RegionModel> {
  override model = RegionModel;
  override isCloud = true;
  override readonly getUrl = "/user-service/rest/phonecallingcodes";
  override schema = lenientArray(Region);

  override parse(answer: unknown): readonly Region[] {
    return (answer as Region[]).map((region) => ({
      ...region,
      callingCode: region.callingCode.replace(/^\+?/, "+"),
    }));
  }
}

export const phoneNumberModel = create(PhoneNumberModel);
export const phoneNumberCheckModel = create(PhoneNumberCheckModel);
export const countryCodesCollection = create(CountryCodesCollection);

const group = { phoneNumberModel, phoneNumberCheckModel, countryCodesCollection };

declare module "../registry" {
  interface SharedModels {
    phoneNumber: typeof group;
  }
}

shareModels("phoneNumber", group);
