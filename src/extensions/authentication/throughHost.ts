import { globalEvent } from "../../runtime/globalEvent";
import type { Sandbox } from "../../runtime/sandbox";
import { conform, parseJson } from "../../runtime/schema";
import { sleep } from "../../runtime/sleep";
import { testCloudAvailability } from "../../shared/machines/iceMachine/cloudTests";
import { Failure, malformed } from "../../vrex-js/failure";
import { authorizationErrorHandler } from "./cloudFailures";
import { TokenAnswer } from "./contract";
import { tokenPath } from "./tokens";

const longestWait = 35_000;
const longestRenewal = 60_000;

interface RememberedSignIn {
  username: string;
  password: string;
  user_agent_id: string;
  secret: string;
}

/** On an iPhone the native host signs in for a remembered phone. */
export function signInThroughHost(sandbox: Sandbox, signIn: RememberedSignIn): Promise<TokenAnswer> {
  return new Promise<TokenAnswer>((resolve, reject) => {
    const timer = setTimeout(() => {
      stop();
      reject(new Failure("lost", { statusText: "APP_TIMEOUT" }));
    }, longestWait);
    const stop = globalEvent.once("loginWithSignatureResult", ({ success, error }) => {
      clearTimeout(timer);
      const tokens =
        typeof success === "string" ? parseJson(TokenAnswer, success) : conform(TokenAnswer, success);
      if (tokens) resolve(tokens);
      else reject(success ? malformed() : error);
    });
    sandbox.nativeCommunicationsManager.sendInfoToNative({ type: "loginWithSignature", ...signIn });
  }).catch(async (cause) => {
    throw await authorizationErrorHandler(sandbox, signIn.username, cause);
  });
}

/**
 * The host renews its tokens itself, but after a long absence the app may be back first. It never says no: its silence
 * counts as one while the cloud's token service answers.
 */
export async function renewThroughHost({
  connectivity,
  nativeCommunicationsManager,
}: Sandbox): Promise<void> {
  const { token } = connectivity.getCredentials();
  const isRenewed = () => ![token, "", undefined].includes(connectivity.getCredentials().token);
  nativeCommunicationsManager.sendToNative("unknownSessionToken");
  let isServiceThere: boolean | undefined;
  void testCloudAvailability(tokenPath).then((isThere) => {
    isServiceThere = isThere;
  });
  // Counted in pauses: a locked phone stops the page, and nobody is silent then.
  for (let time = 0; time < longestRenewal && isServiceThere !== false && !isRenewed(); time += 200)
    await sleep(200);
  // The phone may have lost its connection meanwhile, and the host with it.
  if (isServiceThere && !isRenewed()) isServiceThere = await testCloudAvailability(tokenPath);
  if (isRenewed()) return;
  throw isServiceThere
    ? new Failure("refused", { result: "_ErrorUnauthorized" })
    : new Failure("lost", { error: "no new token without the cloud" });
}
