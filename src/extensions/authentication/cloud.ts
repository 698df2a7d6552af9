import { globalEvent } from "../../runtime/globalEvent";
import { inTime } from "../../runtime/inTime";
import { navigate } from "../../runtime/navigate";
import { session } from "../../runtime/store";
import { environment } from "../../vrex-js/cloud-rest/auth";
import { Failure, failureOf, isFailure } from "../../vrex-js/failure";
import type { UserCredentials } from "../connectivity/credentials";
import { cloudLogin as signIn } from "../models/account";
import { setServerSettings } from "../motion/motionSettings";
import type { Authentication } from "./authentication";
import { setCloudCredentials, takeToken } from "./cloudCredentials";
import { authorizationErrorHandler } from "./cloudFailures";
import { overConnection } from "./connectionCheck";
import type { Grant, TokenAnswer } from "./contract";
import { keepTokenFresh } from "./freshToken";
import { isPasswordRequirementError, outdatedPassword } from "./passwordRequirement";
import { showSignInSpinner } from "./signInSpinner";
import { signInThroughHost } from "./throughHost";
import { oauthToken } from "./tokens";
import { leadsToSetup } from "./unconfigured";
import { verdictOn } from "./verdict";

/** Milliseconds until the user hears that the cloud keeps silent */
const longestGrant = 35_000;

const stored = ({ sandbox }: Authentication): UserCredentials => sandbox.connectivity.getCredentials();

/** Without credentials: with the name and password in the sign-in model. */
export async function cloudLogin(
  auth: Authentication,
  credentials: UserCredentials = {},
  hideSpinner = false,
): Promise<string> {
  const { fromNative, token, username, password = "" } = credentials;
  setServerSettings(environment);
  if (!fromNative && !hideSpinner && !auth.fromCache) showSignInSpinner(auth);
  if (username) signIn.set("session.account", { username, password }, { silent: true });
  if (fromNative && token) {
    takeToken(auth, token);
    globalEvent.emit("sessionTokenLoaded");
    return token;
  }
  const answer = await overConnection(auth.sandbox, "cloud", () => getTokens(auth, credentials));
  setCloudCredentials(auth, credentials, answer);
  return answer.access_token;
}

/** Does not look into the connection: that look may be what waits for the token. */
export async function renewToken(auth: Authentication): Promise<void> {
  const credentials = stored(auth);
  setCloudCredentials(auth, credentials, await getTokens(auth, credentials));
}

/** The cloud takes a refresh token once: concurrent calls with the same token share one request. */
const asked = new Map<string, Promise<TokenAnswer>>();

function getTokens(auth: Authentication, credentials: UserCredentials): Promise<TokenAnswer> {
  const { refresh_token = "" } = credentials;
  const answer = asked.get(refresh_token) ?? askForTokens(auth, credentials);
  if (refresh_token) asked.set(refresh_token, answer);
  return answer.finally(() => asked.delete(refresh_token));
}

/** The refresh token is good for another sign-in until the cloud refuses it. A remembered phone signs instead. */
async function askForTokens(auth: Authentication, credentials: UserCredentials): Promise<TokenAnswer> {
  const { sandbox } = auth;
  const { username, password } = signIn.get("session.account");
  const device = await sandbox.twoStepVerification.getTwoSVOauthUserSettings(username);
  const { loginType, refresh_token } = credentials;
  if (loginType && refresh_token && !device.user_agent_id) {
    try {
      return await askInTime(auth, { grantType: "refresh_token", refresh_token });
    } catch (cause) {
      const failure = await authorizationErrorHandler(sandbox, username, cause);
      if (verdictOn(cause) === "unknown") throw failure;
      // A later one may have come meanwhile.
      if (stored(auth).refresh_token === refresh_token)
        sandbox.connectivity.deleteCredential("refresh_token");
      if (!password) throw failure;
    }
  }
  const { user_agent_id, secret } = device;
  const isByHost = user_agent_id && secret && sandbox.nativeCommunicationsManager.getVersion();
  const signedIn = isByHost
    ? signInThroughHost(sandbox, { username, password, user_agent_id, secret })
    : withPassword(auth, username, password);
  return signedIn.catch((failure: unknown) => {
    // Only the phone was refused, and it is forgotten now.
    if (failureOf(failure).error === "invalid_signature") return withPassword(auth, username, password);
    throw failure;
  });
}

async function withPassword(auth: Authentication, username: string, password: string): Promise<TokenAnswer> {
  const grant = { grantType: "password", username, password } as const;
  const answer = await askInTime(auth, grant).catch(async (cause) => {
    throw await authorizationErrorHandler(auth.sandbox, username, cause);
  });
  if (isPasswordRequirementError(answer as object)) throw outdatedPassword();
  return answer;
}

/** A token service that is missing or overloaded has not refused the credentials: it counts as unreachable. */
function classified(cause: unknown): unknown {
  const isOutage =
    isFailure(cause) && [404, 408, 429].includes(cause.status ?? 0) && verdictOn(cause) === "unknown";
  return isOutage ? new Failure("lost", cause) : cause;
}

/** Tokens that arrive after a failure was reported are ignored. */
async function askInTime(auth: Authentication, grant: Grant): Promise<TokenAnswer> {
  let isLate = false;
  const request = oauthToken(auth.sandbox, grant).catch((cause: unknown) => {
    throw classified(cause);
  });
  request.then(
    (answer) => isLate && keepForNextTime(auth, grant, answer),
    () => {},
  );
  return inTime(request, longestGrant, () => {
    isLate = true;
    return new Failure("lost", { statusText: "APP_TIMEOUT" });
  });
}

/** The refresh token that was sent is used up; the late one takes its place. */
function keepForNextTime(auth: Authentication, grant: Grant, { refresh_token }: TokenAnswer): void {
  const record = stored(auth);
  const isOfRecord =
    (grant.grantType === "refresh_token" && grant.refresh_token === record.refresh_token) ||
    (grant.grantType === "password" && grant.username === record.username && !auth.loggedIn);
  if (refresh_token && record.loginType === "cloud" && isOfRecord && !auth.isOver) {
    void auth.sandbox.connectivity.setCredentials({ refresh_token });
  }
}

export async function cloudStartup(
  auth: Authentication,
  credentials = stored(auth),
  addPhone = false,
): Promise<void> {
  const { mintReport, discoveredRouters } = auth.sandbox;
  if (credentials.loginType === "local") {
    reportMismatch(auth);
    return auth.localStartup(credentials);
  }
  keepTokenFresh(auth);
  const isNewNetwork = session.get("setupNewNetwork") !== null;
  session.remove("setupNewNetwork");
  // Once the account's own router is found, no search for others is needed.
  const useCache = credentials.loginType === "cloud" && Boolean(credentials.serialNumber);
  const search = isNewNetwork ? undefined : discoveredRouters.search({ showSpinner: false, useCache });
  void search?.then(() => {
    // Somebody has reset the home's router: on its setup Wi-Fi the sign-in would wait for the cloud in vain.
    if (discoveredRouters.getLocalSerialNumber() === credentials.serialNumber) leadsToSetup(auth.sandbox);
  });
  try {
    await cloudLogin(auth, credentials, isNewNetwork);
  } catch (failure) {
    auth.errors.cloud++;
    const rawResponse = JSON.parse(JSON.stringify(failure));
    mintReport.logEvent("Error login: cloud credentials", { rawResponse, attempt: auth.errors.cloud });
    throw failure;
  }
  mintReport.logEvent("SUCESS Login: cloud credentials");
  auth.errors.cloud = 0;
  if (isNewNetwork) return;
  if (addPhone) {
    navigate("vantrel_login/addPhoneNumber");
    return;
  }
  await search;
  await auth.checkNetworks();
}

export async function cloud(auth: Authentication, credentials = stored(auth)): Promise<void> {
  if (credentials.loginType === "local") {
    reportMismatch(auth);
    await auth.local(credentials);
  } else await cloudLogin(auth, credentials, true);
}

const reportMismatch = ({ sandbox }: Authentication): void =>
  sandbox.mintReport.logEvent("LOGIN MISMATCH: trying to log into cloud but logged in locally");
