import { globalEvent } from "../../runtime/globalEvent";
import type { Sandbox } from "../../runtime/sandbox";
import { conform, parseJson } from "../../runtime/schema";
import { Failure, malformed } from "../../vrex-js/failure";
import { authorizationErrorHandler } from "./cloudFailures";
import { TokenAnswer } from "./contract";

const longestWait = 35_000;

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
