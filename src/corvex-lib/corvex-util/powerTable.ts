import { text } from "../../runtime/text/translate";

const regionNames: Readonly<Record<string, string>> = {
  AUS: text("Australia"),
  CAN: text("Canada"),
  CHN: text("China"),
  EEE: text("Europe"),
  HKG: text("Hong Kong"),
  IDN: text("Indonesia"),
  IND: text("India"),
  JPN: text("Japan"),
  KOR: text("Korea"),
  NZL: text("New Zealand"),
  PHL: text("Philippines"),
  SAU: text("Saudi Arabia"),
  SGP: text("Singapore"),
  THA: text("Thailand"),
  TWN: text("Taiwan"),
  USA: text("United States"),
};

/** The router's transmit regions with their names in US English. A region of newer firmware goes by its code. */
export const getCountriesList = (codes: readonly string[]): { country: string; text: string }[] =>
  codes.map((country) => ({ country, text: regionNames[country] ?? country }));
