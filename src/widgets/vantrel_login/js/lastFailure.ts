import { session } from "../../../runtime/store";
import type { FailureFields } from "../../../vrex-js/failure";

const key = "errorResponse";

/** Why a sign-in failed that has not ended on the screen where it began. The sign-in screen tells it next, once. */
export const tellAtSignIn = (failure: unknown): void => session.set(key, failure);

export const lastFailure = (): FailureFields | undefined => session.read<FailureFields>(key);

export const forgetLastFailure = (): void => session.remove(key);
