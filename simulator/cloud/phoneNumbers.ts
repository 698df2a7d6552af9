/*
 * Lists the regions with their calling codes, and tells whether a phone number can be a mobile
 * one, both from libphonenumber's data.
 */
import { type CountryCode, getCountryCallingCode, parsePhoneNumberFromString } from "libphonenumber-js/max";
import { type CloudService, refuse } from "./service";

const regionIds = (
  "US CA AE AR AT AU BE BR CH CL CN CO CZ DE DK ES FI FR GB GR " +
  "HK ID IE IN IT JP KR MX MY NL NO NZ PH PL PT SA SE SG TH TW"
).split(" ") as CountryCode[];

/** The app has names of its own for these. */
const cloudNames: Partial<Record<CountryCode, string>> = {
  US: "USA",
  TW: "Taiwan Region",
  HK: "Hong Kong SAR",
};

/**
 * Keeps the order of `regionIds`; names without an entry in `cloudNames` are the English ones from
 * `Intl`.
 */
function regions() {
  const names = new Intl.DisplayNames("en", { type: "region" });
  return regionIds.map((regionId) => ({
    regionId,
    regionName: cloudNames[regionId] ?? names.of(regionId),
    callingCode: getCountryCallingCode(regionId),
  }));
}

export const phoneNumberService: CloudService = {
  "GET /user-service/rest/phonecallingcodes": regions,
  /** Landlines and toll-free numbers get no text messages. */
  "POST /user-service/rest/phonenumbercheck": ({ body }) => {
    const { countryCode = "", phoneNumber } = (body.mobile ?? {}) as Record<string, string>;
    // A body without `mobile` ends here too, as its country code is then empty.
    if (!countryCode.startsWith("+") || !phoneNumber) refuse("INVALID_PARAMETER");
    // A number that cannot be parsed has no type and counts as not valid, without an error. In
    // some regions, such as the US, mobile and fixed numbers look alike, hence the combined type
    // below.
    const type = parsePhoneNumberFromString(countryCode + phoneNumber)?.getType();
    return { valid: type === "MOBILE" || type === "FIXED_LINE_OR_MOBILE" };
  },
};
