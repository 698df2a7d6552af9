import { accountRules } from "./account";
import { addressRules } from "./addresses";
import { internetRules } from "./internet";
import { passwordRules } from "./passwords";
import { portRules } from "./ports";
import { type AttributesMarker, messageOf, parameterOf, type Rule } from "./rule";
import { siteRules } from "./sites";
import { textRules } from "./texts";
import { wirelessRules } from "./wireless";

export const rule = {
  ...textRules,
  ...passwordRules,
  ...addressRules,
  ...internetRules,
  ...wirelessRules,
  ...portRules,
  ...siteRules,
  ...accountRules,
};

type Rules = typeof rule;
type ParameterOf<R> = R extends Rule<infer Param> ? Param : never;

/** A check of the model's own: the translated message when the value fails. */
type OwnCheck = (value: unknown, path: string, attributes: object) => string | undefined;

/** Rule names with their parameters, in the order in which they are checked. */
export type RuleSet = {
  [Name in keyof Rules]?: ParameterOf<Rules[Name]> | { param: ParameterOf<Rules[Name]> } | AttributesMarker;
} & { fn?: OwnCheck };

/** Attribute path to rule set. */
export type RuleMap = Readonly<Record<string, RuleSet>>;

/** The messages of one value: the first failure, and every failure that is always told. */
export function failuresOf(rules: RuleSet, value: unknown, path: string, attributes: object): string[] {
  const messages: string[] = [];
  let isToldInOrder = false;
  for (const [name, declared] of Object.entries(rules)) {
    const isOwn = name === "fn";
    const known = isOwn ? undefined : (rule[name as keyof Rules] as Rule);
    const isAlwaysTold = known?.run === "always";
    if (isToldInOrder && !isAlwaysTold) continue;
    const message = isOwn
      ? (declared as OwnCheck)(value, path, attributes)
      : failureOf(known, value, parameterOf(declared, attributes));
    if (!message) continue;
    messages.push(message);
    isToldInOrder ||= !isAlwaysTold;
  }
  return messages;
}

const failureOf = (known: Rule | undefined, value: unknown, param: unknown): string | undefined =>
  known && !known.fn(value, param) ? messageOf(known, param) : undefined;

/** True when a value keeps every rule that the builder gives for it. */
export const checkRuleSet = (build: (param: "computeValue") => RuleSet, value: unknown): boolean =>
  failuresOf(build("computeValue"), value, "", {}).length === 0;
