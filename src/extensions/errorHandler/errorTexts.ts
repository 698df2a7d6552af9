import type { FailureFields } from "../../vrex-js/failure";

export const isWrite = (method = "GET"): boolean => method !== "GET";

const withoutUnderscore = (name: string): string => name.replace(/^_/, "");
const isText = (value: unknown): value is string => typeof value === "string" && value !== "";

/** A transaction of which at least one member failed. */
export const isFailedTransaction = ({ result, responses }: FailureFields): boolean =>
  result === "Error" && responses !== undefined;

/**
 * The error texts of a failure, in the order in which they count. A failed transaction begins with one text for
 * each member, in the members' order.
 */
export function errorTexts(failure: FailureFields): string[] {
  const { result, responses = [], errors, code, error, statusText } = failure;
  const members = isFailedTransaction(failure) ? responses : [];
  const cloudCode = errors?.[0]?.error?.code ?? errors?.[0]?.code ?? code;
  return [
    ...members.map((member) => [member.result, member.error].filter(isText).map(withoutUnderscore).join(":")),
    ...[result].filter(isText).map(withoutUnderscore),
    ...[cloudCode, error, statusText].filter(isText),
  ];
}

/** Members of a transaction that went well say "OK", so the first text that tells something decides. */
export const firstError = (errors: readonly string[]): string | undefined =>
  errors.find((text) => text !== "OK");

/** Failures that are known to be harmless, by the path of the request or by the first error text. */
const excludedFromErrors = new RegExp(
  [
    "verifications",
    "smartdevices",
    "GetUnsecuredWiFiWarning",
    "GetDeviceInfo",
    "GetAdminPasswordHint",
    "ErrorUnknownAction",
    "failed_to_reconnect_to_router",
    "subscriptions",
    "invalid_grant",
  ].join("|"),
);

/** In a transaction nothing is harmless: one failed member keeps the answers of all others back. */
export const isHarmless = (failure: FailureFields, url = ""): boolean =>
  excludedFromErrors.test(url) ||
  (!isFailedTransaction(failure) && excludedFromErrors.test(errorTexts(failure)[0] ?? ""));
