import type { Sandbox } from "../../runtime/sandbox";
import { Failure, type FailureFields, isFailure } from "../../vrex-js/failure";
import { errorCodes } from "../errorHandler/errorCodes";
import type { FailureResponse } from "../errorHandler/errorHandler";
import { cloudLoginErrorConfig } from "../models/account/errors";

/** The name of every failure that no form can explain */
const unexplained = "cloudLogin: fail login";
/** Not for the user: the sign-in goes on in another way. */
const turns = ["mfa_required", "invalid_signature"];

const appCode = (code: string): string =>
  Object.hasOwn(errorCodes, code) ? (errorCodes[code] ?? code) : code;
const isKnown = (code: string | undefined): code is string =>
  code !== undefined && (turns.includes(code) || Object.hasOwn(cloudLoginErrorConfig, code));

type ListedError = NonNullable<FailureFields["errors"]>[number];

const codeOf = ({ code, error }: ListedError): string | undefined => error?.code ?? code;

function translated(entry: ListedError): ListedError {
  const code = entry.error?.code;
  return code ? { ...entry, error: { ...entry.error, code: appCode(code) } } : entry;
}

/** The iPhone's host hands over only the fields of a failure, perhaps as a JSON text. */
function asFailure(error: unknown): Failure {
  if (isFailure(error)) return error;
  const fields: FailureFields = (typeof error === "string" ? JSON.parse(error) : error) ?? {};
  const isAnswer = fields.error || fields.code || fields.errors;
  return new Failure(isAnswer ? "refused" : "lost", fields);
}

/**
 * A failure of the cloud under the names that the sign-in forms know. The known one comes first wherever it stood,
 * so that its message is found; without one, `error` is "cloudLogin: fail login".
 */
export function named(cause: unknown): Failure {
  const failure = asFailure(cause);
  const { errors = [], code, error, status, statusText, verification_token } = failure;
  const listed = errors.map(translated);
  const texts = [...listed.map(codeOf), code && appCode(code), error && appCode(error), statusText];
  const known = texts.find(isKnown);
  const isFirst = (entry: ListedError) => codeOf(entry) === known;
  const others = listed.filter((entry) => !isFirst(entry));
  const ordered = known === undefined || listed.some(isFirst) ? [...listed.filter(isFirst), ...others] : [];
  return new Failure(failure.kind, {
    error: known ?? unexplained,
    ...(ordered.length > 0 && { errors: ordered }),
    ...(code && (known === undefined || known === appCode(code)) && { code: appCode(code) }),
    ...(status !== undefined && { status }),
    ...(statusText !== undefined && { statusText }),
    ...(verification_token !== undefined && { verification_token }),
  });
}

/**
 * A failure as a sign-in form shows it. The error handler would answer an unexplained outage with a connection check
 * alone, which says nothing while nobody is signed in.
 */
export function forForm(failure: FailureResponse): FailureResponse {
  const isOutage = failure.kind === "lost" || (failure.status ?? 0) >= 500;
  return isOutage && failure.error === unexplained ? { error: "NO_ANSWER" } : failure;
}

/** The same as `named`, and what a refusal means for the second factor of the account that is signing in. */
export async function authorizationErrorHandler(
  { twoStepVerification }: Sandbox,
  username: string | undefined,
  cause: unknown,
): Promise<Failure> {
  const failure = named(cause);
  if (failure.error === "invalid_signature") await twoStepVerification.deleteTwoSVOauthSettings(username);
  if (failure.error === "mfa_required" && failure.verification_token) {
    twoStepVerification.setVerificationToken(failure.verification_token);
  }
  return failure;
}
