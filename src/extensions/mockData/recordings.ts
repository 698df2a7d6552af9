import { type TransactionMember, transactionPath } from "../../corvex-lib/corvex-vrex/actions";
import { pathOf } from "../../corvex-lib/corvex-vrex/reads";
import { isPrivate, maskText } from "../../libs/log/mask";

/** What a request was sent with. A recording that belongs to no request has its name alone. */
export type Args = readonly unknown[];

const mask = "******";

/** What is private in a cloud path: a verification's token, and the account's address, also once it is masked */
const privateInPath = /(?<=\/verifications\/)[^/]+|[^/=&]*(?:@|%40|\*)[^/?&]*/g;

export const membersOf = ([action, request]: Args): string[] =>
  action === transactionPath ? (request as TransactionMember[]).map(pathOf) : [];

/** One recording for each action or path; a transaction is known by its members. */
export function recordingName(args: Args): string {
  const members = membersOf(args);
  const names = members.length > 9 ? ["bigTransaction"] : members.map((path) => path.split("/").pop());
  // A sign-in that was recorded with the password is replayed with the refresh token that it gave.
  const base = String(args[0])
    .replace(/\?grant_type=.*/, "")
    .replace(privateInPath, "xxx");
  return [base, ...names].join("/").replace(/[/?]/g, "_");
}

/** A copy without what the log would mask. Unlike there, a private record keeps its shape: it must be replayed. */
export function masked(value: unknown, isHidden = false): unknown {
  if (typeof value === "string") return isHidden ? mask : maskText(value);
  if (Array.isArray(value)) return value.map((entry) => masked(entry, isHidden));
  if (typeof value !== "object" || value === null) return value;
  return Object.fromEntries(
    Object.entries(value).map(([name, field]) => [name, masked(field, isHidden || isPrivate(name))]),
  );
}
