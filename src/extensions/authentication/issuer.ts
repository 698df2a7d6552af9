import type { Sandbox } from "../../runtime/sandbox";
import { sleep } from "../../runtime/sleep";
import { Failure, failureOf } from "../../vrex-js/failure";
import { opensRouter } from "../discoveredRouters/opensRouter";
import type { Authentication } from "./authentication";
import { overConnection } from "./connectionCheck";
import { renewThroughHost } from "./throughHost";
import { verdictOn } from "./verdict";

/** Milliseconds until the same question is asked again */
const pause = 60_000;
/** Milliseconds that a router may need until it opens with a new password */
const settling = 2000;

/** The last question, and the token about which it was answered */
let question: { token: string; askedAt: number; answer: Promise<Failure | undefined> } | undefined;

/**
 * A stored sign-in ends by its user, or by the "no" of whoever issued it: the cloud's token service for an account, the
 * router for its own password. Any other refusal is a reason to ask here, never a verdict, and neither is silence.
 *
 * The cloud says yes with another token. All requests share one question for each token, since it can cost a try: a
 * refused refresh token is followed by the password. Fails when there is no answer.
 */
export async function askIssuer(auth: Authentication): Promise<void> {
  const { connectivity, twoStepVerification } = auth.sandbox;
  const { token = "" } = connectivity.getCredentials();
  if (question?.token !== token || Date.now() - question.askedAt > pause)
    question = { token, askedAt: Date.now(), answer: ask(auth) };
  const refusal = await question.answer;
  // A setup deals with it itself, and is not to be ended by it.
  if (!refusal || !auth.loggedIn || connectivity.isSetup) return;
  if (verdictOn(refusal) === "needsCode") return twoStepVerification.askForCode();
  auth.setLoggedIn(false);
  connectivity.failAuthentication(refusal);
}

/** The same for a user who comes back. A phone that wakes up often loses its first requests. */
export const askOnReturn = (auth: Authentication): Promise<void> =>
  overConnection(auth.sandbox, "cloud", () => askIssuer(auth));

/**
 * A new password ends the account's tokens, and so does the end of the account itself. Whatever is refused meanwhile
 * waits for the outcome: the stored password may be the old one.
 */
export function whileAccountChanges<Result>(
  { connectivity }: Sandbox,
  change: () => Promise<Result>,
): Promise<Result> {
  const { token = "" } = connectivity.getCredentials();
  const outcome = change().finally(() => {
    question = undefined;
  });
  const answer = outcome.then(
    () => undefined,
    () => undefined,
  );
  question = { token, askedAt: Number.POSITIVE_INFINITY, answer };
  return outcome;
}

/** Gives the "no", if that is the answer. */
async function ask(auth: Authentication): Promise<Failure | undefined> {
  const { connectivity, nativeCommunicationsManager } = auth.sandbox;
  try {
    if (auth.loggedIn === "local") await askRouter(auth);
    else if (nativeCommunicationsManager.getVersion()) await renewThroughHost(auth.sandbox);
    else await auth.renewToken();
    if (question) question.token = connectivity.getCredentials().token ?? "";
    return undefined;
  } catch (failure) {
    if (verdictOn(failure) === "unknown") {
      question = undefined;
      throw failure;
    }
    // What was refused is not sent again.
    if (question) question.askedAt = Number.POSITIVE_INFINITY;
    return failureOf(failure);
  }
}

async function askRouter({ sandbox: { connectivity, discoveredRouters } }: Authentication): Promise<void> {
  const { serialNumber = "", adminPassword = "" } = connectivity.getCredentials();
  const [router] = discoveredRouters.getRouterBySerialNumber(serialNumber);
  const isOpen = () => opensRouter(router, adminPassword);
  if (!(await isOpen()) && !(await sleep(settling).then(isOpen)))
    throw new Failure("refused", { result: "_ErrorUnauthorized" });
}
