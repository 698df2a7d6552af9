/*
 * Checks that an entry comes down to a dotted name and that this name fits the limit in the
 * attributes. Both rules test what `trimBlockedDomain` returns, not the text as typed.
 */
import { text } from "../../runtime/text/translate";
import { trimBlockedDomain } from "../corvex-util/parentalControls";
import { messageOf, type Rule, unlessEmpty } from "./rule";
import { bytesOf, textRules } from "./texts";

interface SiteLimits {
  /** 0: not known */
  maxRuleBlockedURLLength?: number;
}

/** Of a pasted link only the host is saved, and so checked. */
export const siteRules = {
  domain: {
    fn: unlessEmpty((value) =>
      /^([\p{L}\p{M}\p{N}_-]+\.)+\p{L}[\p{L}\p{M}\p{N}-]+$/u.test(trimBlockedDomain(value)),
    ),
    message: text("Enter a website address, such as example.com."),
  } as Rule<true>,
  siteLength: {
    fn: unlessEmpty(
      (value, { maxRuleBlockedURLLength }) =>
        !maxRuleBlockedURLLength || bytesOf(trimBlockedDomain(value)) <= maxRuleBlockedURLLength,
    ),
    // The default serves the type only: with a limit of 0 or none the test passes, and no message
    // is made.
    message: ({ maxRuleBlockedURLLength = 0 }) => messageOf(textRules.maxLength, maxRuleBlockedURLLength),
  } as Rule<SiteLimits>,
};
