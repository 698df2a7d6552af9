/**
 * Why a request failed. Whoever decides whether to repeat it, to ask for a password or to stay silent decides by
 * this, never by which other fields happen to be there.
 */
export type FailureKind =
  /** The router or the cloud answered, and said no. */
  | "refused"
  /** Nobody answered: no network, an address that does not exist, a time-out. */
  | "lost"
  /** A change that the app itself made cut the phone off: a restart of the router or of its Wi-Fi. */
  | "interrupted";

/** The one record with which every request to a router or to the cloud fails. */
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
  /** What came with the refusal: attempts left, or the last answer of a request that was repeated in vain */
  declare readonly output?: unknown;
  /** The cloud's ticket to the second step of a sign-in */
  declare readonly verification_token?: string;

  /** Another failure's fields may be handed on, under a kind of their own. */
  constructor(kind: FailureKind, fields: FailureFields = {}) {
    super(fields.result ?? fields.error ?? fields.statusText ?? kind);
    Object.assign(this, fields);
    this.kind = kind;
  }

  /** What may enter log, reports and storage: names and texts of errors, never what an answer holds. */
  toJSON(): unknown {
    const { kind, result, error, status, statusText, errors, code, responses } = this;
    const members = responses?.map(({ result, error }) => ({ result, error }));
    return { kind, result, error, status, statusText, errors, code, responses: members };
  }
}

export type FailureFields = Partial<Omit<Failure, keyof Error | "kind" | "toJSON">>;

export const isFailure = (error: unknown): error is Failure => error instanceof Failure;

export const malformedAnswer = "_ErrorMalformedAnswer";

/** An answer of the wrong shape counts as lost: it says nothing about the request, and the next one may be sound. */
export const malformed = (fields: FailureFields = {}): Failure =>
  new Failure("lost", { result: malformedAnswer, ...fields });
