import { AsYouType, parsePhoneNumberFromString } from "libphonenumber-js/min";

/** The number as its country groups it, with the calling code in front; nothing for what is no number. */
export function international(callingCode: string, nationalNumber: string): string | undefined {
  if (!callingCode || nationalNumber.length < 2) return undefined;
  const parsed = parsePhoneNumberFromString(callingCode + nationalNumber);
  return parsed && new AsYouType(parsed.country).input(parsed.number);
}
