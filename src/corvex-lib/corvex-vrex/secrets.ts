import * as v from "valibot";
import type { VrexAnswer } from "./actions";

export const secretName =
  /passphrase|password|secret|token|pin$|^key\d$|sharedKey$|resetCode$|^setup(?:AP|Payload)$/i;

/** Memoizes the test of a field name: the same few names recur in every record. */
const known = new Map<string, boolean>();

function isSecret(name: string): boolean {
  const answer = known.get(name) ?? secretName.test(name);
  known.set(name, answer);
  return answer;
}

/** Whether an answer contains a password, key or token. */
export function holdsSecrets(value: unknown): boolean {
  if (Array.isArray(value)) return value.some(holdsSecrets);
  if (typeof value !== "object" || value === null) return false;
  return Object.entries(value).some(([name, member]) =>
    typeof member === "string" ? member !== "" && isSecret(name) : holdsSecrets(member),
  );
}

export type Answers = Record<string, VrexAnswer>;

/** Cached answers by serial number and action, as they are stored. Each output is checked when it is loaded. */
export const StoredAnswers = v.record(
  v.string(),
  v.record(v.string(), v.object({ result: v.string(), output: v.optional(v.unknown()) })),
);

/**
 * Splits cached answers into those for web storage and those for the secure store. An answer is never split itself:
 * a form filled from one without its passphrase would write an empty passphrase to the router.
 */
export function separateSecrets(answers: Answers): { plain: Answers; secret: Answers } {
  const plain: Answers = {};
  const secret: Answers = {};
  for (const [action, answer] of Object.entries(answers)) {
    (holdsSecrets(answer.output) ? secret : plain)[action] = answer;
  }
  return { plain, secret };
}
