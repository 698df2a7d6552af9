import { vrex } from "../../corvex-lib/corvex-vrex";
import type { Authorize } from "../../corvex-lib/corvex-vrex/contract";
import { isRead } from "../../corvex-lib/corvex-vrex/reads";
import { pollUntil } from "../../runtime/poll";
import { sleep } from "../../runtime/sleep";
import { cloud } from "../../vrex-js/cloud-rest";
import { Failure, failureOf, isFailure } from "../../vrex-js/failure";
import { kindOf } from "../errorHandler/classify";
import { errorTexts } from "../errorHandler/errorTexts";
import type { Authentication } from "./authentication";
import { askIssuer } from "./issuer";
import { clientIdOf } from "./tokens";

/** Milliseconds until a new token is known everywhere in the cloud: before that a refusal says nothing. */
const spreadTime = 10_000;
/** Milliseconds that a request waits for the first token of a sign-in that is under way */
const signInTime = 40_000;
/** Milliseconds for which it is known whether the cloud reaches the home: until the next check of the connection */
const questionTime = 15_000;

/** The cloud's paths that take the account's password. It is sent once: a few wrong ones lock the account. */
const carriesPassword = /^\/authorization-service\/|\/(passwordchanges|accountdeletion)$/;

let holder: Authentication | undefined;
/** The last question whether the cloud reaches the home, with which token */
let question: { token: string; askedAt: number; answer: Promise<unknown> } | undefined;

/**
 * A token runs out while the app is in use, and a screen may be opened before the sign-in has one. Whatever that fails
 * is sent again with the next token, and the user hears nothing of it.
 */
export function keepTokenFresh(auth: Authentication): void {
  const isFirst = holder === undefined;
  holder = auth;
  if (!isFirst) return;
  // Credentials of its own are none of the account's: a wrong password must not be sent twice. The layers around this
  // one see what became of a request, whichever way it took.
  vrex.layers.unshift((send, action, request, options, settings) => {
    const way = settings.auth ?? options.auth;
    if (typeof way === "function") return send();
    const isWrite = !isRead(action, request ?? {});
    const relay = (auth: Authorize) =>
      vrex.send(action, request as undefined, options, { ...settings, auth });
    // The connection is checked while the sign-in waits for it, so that check cannot wait for the sign-in.
    return withFreshToken(() => judged(send, relay, isWrite), way !== "admin");
  });
  cloud.layers.push((send, path) => (carriesPassword.test(path) ? send() : withFreshToken(send)));
}

/**
 * A router whose line is dead, or that has just started, cannot ask about a token and refuses every one. So the request
 * goes through the cloud too, whose answer counts: it knows the token, and whether the home is online.
 */
async function judged<Answer>(
  send: () => Promise<Answer>,
  relay: (way: Authorize) => Promise<Answer>,
  isWrite: boolean,
): Promise<Answer> {
  try {
    return await send();
  } catch (refusal) {
    const { sandbox } = holder as Authentication;
    const { connectivity } = sandbox;
    const { loginType, token, networkId } = connectivity.getCredentials();
    const isAtHome = loginType === "cloud" && connectivity.isLocal && !connectivity.isSetup;
    if (!isAtHome || !token || !networkId || !isAboutToken(refusal)) throw refusal;
    const way = vrex.getAuth(cloud.getAuth(clientIdOf(sandbox), token, networkId));
    const failed = (failure: unknown) => (isAboutToken(failure) ? refusal : failure);
    // So far a write has done nothing. Lost on a way that leads nowhere, it would be in doubt.
    await findWay(token, way).catch((failure: unknown) => {
      throw isWrite ? new Failure("refused", failureOf(failed(failure))) : failed(failure);
    });
    return relay(way).catch((failure: unknown) => {
      throw failed(failure);
    });
  }
}

/** Fails when the cloud does not reach the home, or not with this token. One question tells all requests of a while. */
function findWay(token: string, auth: Authorize): Promise<unknown> {
  if (question?.token !== token || Date.now() - question.askedAt > questionTime) {
    const options = { auth, noCaching: true, noRetries: true };
    const answer = vrex.send("/core/IsAdminPasswordDefault", {}, options);
    question = { token, askedAt: Date.now(), answer };
  }
  return question.answer;
}

/** Without `waits` a request that has left before the first token is refused at once. */
async function withFreshToken<Answer>(send: () => Promise<Answer>, waits = true): Promise<Answer> {
  for (;;) {
    const { token = "" } = holder?.sandbox.connectivity.getCredentials() ?? {};
    try {
      return await send();
    } catch (refusal) {
      const needsToken = isAboutToken(refusal) || (!token && isWithoutWay(refusal));
      if (!needsToken || !(token || waits)) throw refusal;
      const isWorthAnother = await isReplaced(token).catch((failure: unknown) => {
        // The check of the connection must learn that the router has answered.
        throw Object.assign(new Failure("lost", failureOf(failure)), { cause: refusal });
      });
      if (!isWorthAnother) throw refusal;
    }
  }
}

export const isAboutToken = (failure: unknown): boolean =>
  isFailure(failure) &&
  failure.kind === "refused" &&
  ["session", "authentication"].includes(kindOf(errorTexts(failure), failure) ?? "");

/** Away from home no way leads to the router before the first token. */
const isWithoutWay = (failure: unknown): boolean => failureOf(failure).error === "ErrorLocalNoWifi";

/** Whether a request that was refused with this token is to be sent again */
export async function isReplaced(token: string): Promise<boolean> {
  if (!holder) return false;
  const { loggedIn, sandbox } = holder;
  const credentials = sandbox.connectivity.getCredentials();
  if (!token && !loggedIn && credentials.loginType === "cloud" && !sandbox.connectivity.isSetup) {
    return pollUntil(() => Boolean(credentials.token), { pause: 200, limit: signInTime });
  }
  if (loggedIn !== "cloud") return false;
  if (credentials.token === token) {
    // The phone's clock may have been set back.
    if (Math.abs(Date.now() - (credentials.tokenTimestamp ?? 0)) < spreadTime) {
      await sleep(1000);
      question = undefined;
      return true;
    }
    await askIssuer(holder);
  }
  return Boolean(credentials.token) && credentials.token !== token;
}
