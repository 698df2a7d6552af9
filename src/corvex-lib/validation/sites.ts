import { text } from "../../runtime/text/translate";
import { messageOf, type Rule, unlessEmpty } from "./rule";
import { bytesOf, textRules } from "./texts";

interface SiteLimits {
  /** 0: not known */
  maxRuleBlockedURLLength?: number;
}

export const siteRules = {
  domain: {
    fn: unlessEmpty((value) =>
      /^(https?:\/\/)?([\p{L}\p{M}\p{N}_-]+\.)+\p{L}[\p{L}\p{M}\p{N}-]+(\/\S*)?$/iu.test(value),
    ),
    message: text("Enter a website address, such as example.com."),
  } as Rule<true>,
  siteLength: {
    fn: unlessEmpty(
      (value, { maxRuleBlockedURLLength }) =>
        !maxRuleBlockedURLLength || bytesOf(value) <= maxRuleBlockedURLLength,
    ),
    message: ({ maxRuleBlockedURLLength = 0 }) => messageOf(textRules.maxLength, maxRuleBlockedURLLength),
  } as Rule<SiteLimits>,
};
