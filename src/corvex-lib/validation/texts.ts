/*
 * Checks a value's presence, form, length and range, and pairs each check with the message to
 * show. Apart from required and minLength the checks are wrapped in unlessEmpty, which leaves an
 * empty value to required.
 */
import { text } from "../../runtime/text/translate";
import { isEmpty, type Rule, unlessEmpty } from "./rule";

/**
 * TextEncoder writes UTF-8, so "a" counts 1 and "€" counts 3, while value.length is 1 for both.
 */
export const bytesOf = (value: string): number => new TextEncoder().encode(value).length;

/** Rules for any text or number. */
export const textRules = {
  required: {
    fn: (value) => !isEmpty(value),
    message: text("This field can't be empty."),
  } as Rule<true>,
  integer: {
    fn: unlessEmpty((value) => /^\d+$/.test(value)),
    message: text("Use only numbers."),
    display: "dynamic",
  } as Rule<true>,
  minLength: {
    // Not wrapped in unlessEmpty: null and undefined count as length 0 and fail any limit above 0.
    fn: (value, length) => String(value ?? "").length >= length,
    message: text("Use at least {0} characters."),
  } as Rule<number>,
  /** In bytes, as the router counts: a letter with an accent takes two. */
  maxLength: {
    fn: unlessEmpty((value, length) => bytesOf(value) <= length),
    message: text("This is too long. Use {0} characters or fewer."),
    display: "dynamic",
  } as Rule<number>,
  noSurroundWhitespace: {
    fn: unlessEmpty((value) => value === value.trim()),
    message: text("Remove the space at the beginning or end."),
  } as Rule<true>,
  dynamicRange: {
    fn: unlessEmpty((value, [lowest, highest]) => Number(value) >= lowest && Number(value) <= highest),
    message: text("Enter a number from {0} to {1}."),
  } as Rule<readonly [lowest: number, highest: number]>,
};
