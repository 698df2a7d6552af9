import { cloud } from "../../vrex-js/cloud-rest";
import { Failure, failureOf, isFailure } from "../../vrex-js/failure";
import { getBasicCloudAuthentication, oauthToken } from "../authentication/tokens";
import { cloudLogin } from "../models/account";
import { keepTicket } from "./ticket";
import type { CodeMethod, TwoStepVerification } from "./twoStepVerification";

/** The two services that give a verification token spell its name differently. */
interface WithToken {
  verificationToken?: string;
  verification_token?: string;
}

export const tokenOf = (answer: object | undefined): string | undefined => {
  const { verificationToken, verification_token } = (answer ?? {}) as WithToken;
  return verificationToken ?? verification_token;
};

export const codeOf = (failure: unknown): string => {
  const { error, code, errors } = failureOf(failure);
  return error ?? code ?? errors?.[0]?.error?.code ?? "";
};

const spentTokens = /^(INVALID_VERIFICATION_TOKEN|EXCEED_MAX_RETRIES)$/;

/** Counts the challenges: the user may ask for another code while the token for the last one is still on its way. */
let challenges = 0;

/** A spent verification token is replaced once. If the new one is refused too, the cause is another. */
export async function startChallenge(service: TwoStepVerification, method: CodeMethod): Promise<void> {
  const challenge = ++challenges;
  if (service.getVerificationToken() && !service.isTooManyAttemptsError) {
    try {
      await send(service, method);
      return;
    } catch (failure) {
      if (!spentTokens.test(codeOf(failure))) throw failure;
    }
  }
  const token = await fetchVerificationTokenForMFA(service);
  // The newer code goes with the newer token.
  if (challenge !== challenges) return;
  service.isTooManyAttemptsError = false;
  service.setVerificationToken(token);
  await send(service, method);
}

async function send(
  { sandbox, getVerificationToken }: TwoStepVerification,
  method: CodeMethod,
): Promise<void> {
  const verificationToken = getVerificationToken();
  const body = {
    verificationToken,
    challengeType: "push-code",
    communicationMethod: method,
  };
  const headers = { Authorization: getBasicCloudAuthentication(sandbox) };
  const way = { headers, noRetries: true, omitNetworkId: true };
  await cloud.send("/authorization-service/oauth/challenge", "POST", body, way);
  const username = cloudLogin.get("session.account.username");
  if (sandbox.authentication.awaitsCode) keepTicket(sandbox, { username, method, verificationToken });
}

async function fetchVerificationTokenForMFA(service: TwoStepVerification): Promise<string> {
  const { authentication, connectivity } = service.sandbox;
  // A stored sign-in that waits for its code has no token that the cloud would take.
  const isSignedIn = connectivity.getCredentials().loginType === "cloud" && !authentication.awaitsCode;
  const token = tokenOf(
    isSignedIn
      ? await cloud.send<object>("/user-service/rest/accounts/self/mfa-methods", "POST", {})
      : await getVerificationTokenFromLogin(service),
  );
  if (!token) throw new Failure("refused", { error: "the cloud gave no verification token" });
  return token;
}

/** The cloud hands it out only by refusing a sign-in. Should that succeed, its tokens are not wanted. */
async function getVerificationTokenFromLogin({ sandbox }: TwoStepVerification): Promise<Failure> {
  const { username, password } = cloudLogin.get("session.account");
  try {
    await oauthToken(sandbox, { grantType: "password", username, password });
  } catch (failure) {
    if (isFailure(failure) && failure.error === "mfa_required" && failure.verification_token) return failure;
    throw failure;
  }
  throw new Failure("refused", { error: "the account wants no code" });
}
