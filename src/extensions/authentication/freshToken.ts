import { vrex } from "../../corvex-lib/corvex-vrex";
import { cloud } from "../../vrex-js/cloud-rest";
import { Failure, failureOf, isFailure } from "../../vrex-js/failure";
import { kindOf } from "../errorHandler/classify";
import { errorTexts } from "../errorHandler/errorTexts";
import type { Authentication } from "./authentication";
import { renewThroughHost } from "./throughHost";
import { verdictOn } from "./verdict";

/** Milliseconds in which a token cannot have run out: who refuses it has another reason. */
const freshTime = 60_000;

let holder: Authentication | undefined;
/** What became of the last token that had run out */
let renewal: { of: string; isDone: Promise<boolean> } | undefined;

/**
 * A token runs out while the app is in use. Whatever it fails gets a new one and is sent again, and the user hears
 * nothing of it.
 */
export function keepTokenFresh(auth: Authentication): void {
  const isFirst = holder === undefined;
  holder = auth;
  if (!isFirst) return;
  // Credentials of its own are none of the account's: a wrong password must not be sent twice.
  vrex.layers.push((send, _action, _request, { auth }) =>
    typeof auth === "function" ? send() : withFreshToken(send),
  );
  cloud.layers.push((send, path) =>
    path.startsWith("/authorization-service/") ? send() : withFreshToken(send),
  );
}

async function withFreshToken<Answer>(send: () => Promise<Answer>): Promise<Answer> {
  const token = holder?.sandbox.connectivity.getCredentials().token;
  try {
    return await send();
  } catch (refusal) {
    if (!token || !isFailure(refusal) || !isAboutToken(refusal)) throw refusal;
    const hasNewToken = await isReplaced(token).catch((failure: unknown) => {
      // The check of the connection must learn that the router has answered.
      throw Object.assign(new Failure("lost", failureOf(failure)), { cause: refusal });
    });
    if (!hasNewToken) throw refusal;
    return send();
  }
}

const isAboutToken = (failure: Failure): boolean =>
  failure.kind === "refused" &&
  ["session", "authentication"].includes(kindOf(errorTexts(failure), failure) ?? "");

/** One new token for an old one: a password that is refused for it is not sent again. */
export async function isReplaced(token: string): Promise<boolean> {
  if (holder?.loggedIn !== "cloud") return false;
  const { token: current, tokenTimestamp = 0 } = holder.sandbox.connectivity.getCredentials();
  if (current !== token) return Boolean(current);
  if (Date.now() - tokenTimestamp < freshTime) return false;
  if (renewal?.of !== token) renewal = { of: token, isDone: renew(holder) };
  return renewal.isDone;
}

async function renew(auth: Authentication): Promise<boolean> {
  try {
    if (auth.sandbox.nativeCommunicationsManager.getVersion()) {
      const isRenewed = await renewThroughHost(auth.sandbox);
      // A host that was too late is asked again.
      if (!isRenewed) renewal = undefined;
      return isRenewed;
    }
    await auth.renewToken();
    return true;
  } catch (failure) {
    const verdict = verdictOn(failure);
    if (verdict === "needsCode") await auth.sandbox.twoStepVerification.askForCode();
    if (verdict !== "unknown") return false;
    // The sign-in may still be good: the next request tries again.
    renewal = undefined;
    throw failure;
  }
}
