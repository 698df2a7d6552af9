import * as v from "valibot";
import { conform, oneOf } from "../../runtime/schema";
import { unavailable } from "../../vrex-js/exchange";
import { Failure, type FailureFields, malformed } from "../../vrex-js/failure";
import type { SideEffect, VrexAnswer } from "./actions";

/** Names by which the cloud says that it cannot reach the router. */
const unreachable = /^_?Error(UnknownTarget|RemoteNoConnection|NetworkUnreachable)$/;
const refusedPassword =
  /Unauthorized|InvalidAdminPassword|PasswordCheckDelayed|InvalidResetCode|ACCESS_DENIED|SESSION_RESTRICTED/;
/** Names by which the cloud refuses a token */
const refusedToken =
  /UnknownSession|Unknown session token|Invalid authorization code|INVALID_SESSION_TOKEN|ACCESS_DENIED|SESSION_RESTRICTED/;

const outcome = {
  result: v.string(),
  sideEffects: v.optional(v.array(oneOf<SideEffect>())),
};
/** What every answer has around its output */
const Envelope = v.object({ ...outcome, responses: v.optional(v.array(v.object(outcome))) });

export type Accepted = VrexAnswer & { result: "OK" };

/** The answer when it is "OK"; anything else is a failure. */
export function accepted(answer: VrexAnswer): Accepted {
  const { result, output, error, responses } = answer;
  if (result === "OK") return answer as Accepted;
  throw new Failure(unreachable.test(result) ? "lost" : "refused", {
    result,
    ...(output === undefined ? {} : { output }),
    ...(error === undefined ? {} : { error }),
    ...(responses === undefined ? {} : { responses: responses.map(withoutContent) }),
  });
}

/** Drops the outputs of a failed transaction's other members: they may hold passwords. */
const withoutContent = (member: VrexAnswer) => (member.result === "OK" ? { result: member.result } : member);

/** Parses a response body as a router answer. The body may also be an error of the cloud's relay. */
export function asAnswer(status: number, body: unknown): VrexAnswer {
  const fields = (typeof body === "object" && body !== null ? body : {}) as FailureFields;
  const answer = conform(Envelope, body);
  if (answer) return answer;
  if (typeof fields.result === "string") throw malformed();
  if (fields.error || fields.errors || fields.code) {
    // A gateway that fails may have passed the request on, but not with a token that it refuses.
    const isLost = status >= 500 && !refusedToken.test(JSON.stringify(fields));
    throw new Failure(isLost ? "lost" : "refused", { ...fields, status });
  }
  if (status === 401 || status === 403)
    throw new Failure("refused", { result: "_ErrorUnauthorized", status });
  throw new Failure("lost", { status, error: unavailable(status) ?? "Empty response" });
}

export const isRefusedPassword = ({ result, responses, status, errors }: Failure): boolean =>
  status === 401 ||
  [
    result,
    ...(responses ?? []).map((member) => member.result),
    errors?.[0]?.code,
    errors?.[0]?.error?.code,
  ].some((name) => name !== undefined && refusedPassword.test(name));

/** The side effects of an answer, including those of a transaction's members. */
export const sideEffectsOf = ({ sideEffects = [], responses = [] }: VrexAnswer): SideEffect[] => [
  ...new Set([...sideEffects, ...responses.flatMap(sideEffectsOf)]),
];
