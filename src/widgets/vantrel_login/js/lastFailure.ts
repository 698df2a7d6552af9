import * as v from "valibot";
import { session } from "../../../runtime/store";
import type { FailureFields } from "../../../vrex-js/failure";

const key = "errorResponse";

const code = v.optional(v.string());
const StoredFailure = v.partial(
  v.object({
    result: v.string(),
    error: v.string(),
    code: v.string(),
    status: v.number(),
    statusText: v.string(),
    errors: v.array(v.object({ code, error: v.optional(v.object({ code })) })),
    responses: v.array(v.object({ result: v.string(), error: v.optional(v.string()) })),
    /** Of the sign-in that was refused */
    loginType: v.string(),
  }),
);

/** Why a sign-in failed that has not ended on the screen where it began. The sign-in screen tells it next, once. */
export const tellAtSignIn = (failure: unknown): void => session.set(key, failure);

export const lastFailure = (): (FailureFields & { loginType?: string }) | undefined =>
  session.read(key, StoredFailure);

export const forgetLastFailure = (): void => session.remove(key);
