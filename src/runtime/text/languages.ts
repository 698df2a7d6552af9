import tables from "virtual:languages";
import { reportFailure } from "../failures";
import { local } from "../store";
import { searchedTable, useTable } from "./translate";

/** The app's languages with the names by which they are offered. */
export const languages = {
  "ar-SA": "Arabic",
  "da-DK": "Danish",
  "de-DE": "German",
  "el-GR": "Greek",
  "en-US": "English",
  "es-AR": "Spanish (Argentina)",
  "es-ES": "Spanish (Spain)",
  "fi-FI": "Finnish",
  // The first of a pair also serves the language's other regions.
  "fr-FR": "French France",
  "fr-CA": "French Canada",
  "id-ID": "Indonesian",
  "it-IT": "Italian",
  "ja-JP": "Japanese",
  "ko-KR": "Korean",
  "nb-NO": "Norwegian",
  "nl-NL": "Dutch",
  "pl-PL": "Polish",
  "pt-BR": "Portuguese (Brazil)",
  "pt-PT": "Portuguese (Portugal)",
  "ru-RU": "Russian",
  "sv-SE": "Swedish",
  "th-TH": "Thai",
  "tr-TR": "Turkish",
  "vi-VN": "Vietnamese",
  "zh-CN": "Chinese",
  "zh-TW": "Chinese (T)",
} as const;

export type Language = keyof typeof languages;

const codes = Object.keys(languages) as Language[];
/** A build for development has the texts of one more, made-up language. */
const isLanguage = (code: string | null): code is Language =>
  code !== null && Object.hasOwn({ ...languages, ...tables }, code);
/** Older names of a language, and regions that write as another one does. */
const kin: Readonly<Record<string, Language>> = {
  no: "nb-NO",
  nn: "nb-NO",
  in: "id-ID",
  es: "es-AR",
  "zh-hant": "zh-TW",
  "zh-hk": "zh-TW",
  "zh-mo": "zh-TW",
};

/** The language of the app that suits a phone's language best. */
export function closestLanguage(tag: string): Language | undefined {
  const wanted = tag.toLowerCase();
  const exact = codes.find((code) => code.toLowerCase() === wanted);
  if (exact) return exact;
  const related = Object.keys(kin).find((prefix) => wanted === prefix || wanted.startsWith(`${prefix}-`));
  const [language = ""] = wanted.split("-");
  return related ? kin[related] : codes.find((code) => code.startsWith(`${language}-`));
}

let current: Language | undefined;

/** Undefined until the language has been chosen. */
export const currentLanguage = (): Language | undefined => current;
export const currentOSLanguage = (): string => navigator.language;

/** Chooses the language of this run. A language whose texts do not load shows English ones. */
export async function setLanguage(): Promise<void> {
  const forced = local.get("debugLanguage");
  const wanted = navigator.languages.map(closestLanguage).find((code) => code !== undefined);
  current = isLanguage(forced) ? forced : (wanted ?? "en-US");
  const root = document.documentElement;
  root.classList.toggle("rightToLeft", current === "ar-SA");
  root.dir = current === "ar-SA" ? "rtl" : "ltr";
  // Screen readers pick their voice by `lang`; it stays English until the texts have loaded.
  root.lang = "en-US";
  try {
    const texts = (await tables[current]?.())?.default;
    useTable(texts ? searchedTable(texts) : undefined);
    if (texts) root.lang = current;
  } catch (error) {
    reportFailure(`the texts in ${current} did not load`, error);
  }
}
