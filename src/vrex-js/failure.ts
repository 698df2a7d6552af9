/**
 * Why an operation failed. Callers decide by this whether to retry, ask for a password or stay silent, never by which
 * other fields happen to be set.
 */
export type FailureKind =
  /** The router or the cloud answered with an error. */
  | "refused"
  /** No answer: no network, an unknown address, a timeout. */
  | "lost"
  /** The app restarted the router or its Wi-Fi, which disconnected the phone. */
  | "interrupted"
  /** Nothing was sent, because not every value is valid: `messages` says which. */
  | "invalid"
  /** There is nothing to give: no stored record, no schedule. `error` says why. */
  | "missing"
  /** Something else was thrown, most likely by a mistake in the code: see `cause`. */
  | "unexpected";

/** The one error with which requests, models and services fail. */
export class Failure extends Error {
  readonly kind: FailureKind;
  /** The router's name for the error */
  declare readonly result?: string;
  declare readonly error?: string;
  /** HTTP status */
  declare readonly status?: number;
  declare readonly statusText?: string;
  /** Of a failed transaction: one entry for each member, in their order. Only the failed one has more than `result`. */
  declare readonly responses?: readonly { result: string; error?: string; output?: unknown }[];
  /** The cloud's list of errors */
  declare readonly errors?: readonly { code?: string; error?: { code?: string } }[];
  declare readonly code?: string;
  /** The refusal's output, such as the attempts left, or the last answer of a poll that ran out of retries */
  declare readonly output?: unknown;
  /** The cloud's ticket to the second step of a sign-in */
  declare readonly verification_token?: string;

  /** Of invalid values: the message for each attribute path */
  declare readonly messages?: Readonly<Record<string, string>>;

  /** `fields` may come from another failure; its `kind` is not copied. */
  constructor(kind: FailureKind, fields: FailureFields = {}) {
    super(fields.result ?? fields.error ?? fields.statusText ?? kind);
    Object.assign(this, fields);
    this.kind = kind;
  }

  /** The form for log, reports and storage: error names and texts only, never an answer's content. */
  toJSON(): unknown {
    const { kind, result, error, status, statusText, errors, code, responses } = this;
    const members = responses?.map(({ result, error }) => ({ result, error }));
    return { kind, result, error, status, statusText, errors, code, responses: members };
  }
}

export type FailureFields = Partial<Omit<Failure, keyof Error | "kind" | "toJSON">>;

export const isFailure = (error: unknown): error is Failure => error instanceof Failure;

/** Narrows a caught error, which may be anything, to a failure. */
export const failureOf = (error: unknown): Failure =>
  isFailure(error) ? error : Object.assign(new Failure("unexpected"), { cause: error });

export const malformedAnswer = "_ErrorMalformedAnswer";

/** An answer of the wrong shape counts as lost: it says nothing about the request, and the next one may be sound. */
export const malformed = (fields: FailureFields = {}): Failure =>
  new Failure("lost", { result: malformedAnswer, ...fields });
/** Whether a transaction has failed with this result in one of its members. */
export const hasMemberResult = (error: unknown, result: string): boolean =>
  isFailure(error) && (error.responses?.some((response) => response.result === result) ?? false);
