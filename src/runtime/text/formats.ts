import { currentLanguage } from "./languages";

// The first use of `Intl` costs a slow phone 100 ms: call none of these before the first screen.

/** For `Intl` and luxon. Left alone, Thai counts Buddhist years, and Arabic has other digits than addresses and texts. */
export const formatLocale = (): string => `${currentLanguage() ?? "en-US"}-u-ca-gregory-nu-latn`;

/** A number with exactly so many decimals, behind the language's own point or comma */
export const decimalText = (number: number, decimals: number, more?: Intl.NumberFormatOptions): string =>
  number.toLocaleString(formatLocale(), {
    minimumFractionDigits: decimals,
    maximumFractionDigits: decimals,
    useGrouping: false,
    ...more,
  });

/** "Mon, Tues, Fri" */
export const listText = (items: readonly string[]): string =>
  new Intl.ListFormat(formatLocale(), { style: "narrow" }).format(items);
