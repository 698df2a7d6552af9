import { t } from "../../runtime/text/translate";

/** One check of a field. Its parameter comes from the rule set that names it. */
export interface Rule<Param = unknown> {
  /** True when the value passes. */
  fn(value: unknown, param: Param): boolean;
  /** Shown with the parameter in place of {0}, or made from it. */
  message: string | ((param: Param) => string);
  /** "dynamic" ones may run while the user is still typing. */
  display?: "onBlur" | "dynamic";
  /** "always": told beside the first failure of the others. */
  run?: "inOrder" | "always";
}

/** Parameters that stand for all the attributes of the model that is checked. */
export type AttributesMarker = "computeValue" | "maxLengthValue";

export const isEmpty = (value: unknown): boolean => value === undefined || value === null || value === "";

/** A rule that leaves empty fields to `required`. */
export const unlessEmpty =
  <Param>(test: (text: string, param: Param) => boolean) =>
  (value: unknown, param: Param): boolean =>
    isEmpty(value) || test(String(value), param);

const isMarker = (param: unknown): boolean => param === "computeValue" || param === "maxLengthValue";

/** What a rule gets for the parameter that its rule set declares. */
export function parameterOf(declared: unknown, attributes: unknown): unknown {
  if (isMarker(declared)) return attributes;
  const isHolder = typeof declared === "object" && declared !== null && "param" in declared;
  return isHolder ? declared.param : declared;
}

export function messageOf<Param>(rule: Rule<Param>, param: Param): string {
  if (typeof rule.message === "function") return rule.message(param);
  return t(rule.message, Array.isArray(param) ? param : [param]);
}
