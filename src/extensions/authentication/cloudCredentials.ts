/*
 * Turns the cloud's answer to a sign-in into the app's signed-in state. `setCloudCredentials`
 * first compares the account that is signing in with the stored one, then hands the access token
 * to `takeToken`, stores the new record and announces the token. `takeToken` also serves sign-ins
 * that already bring a token and need no record written.
 */
import { globalEvent } from "../../runtime/globalEvent";
import { session } from "../../runtime/store";
import { Failure } from "../../vrex-js/failure";
import type { UserCredentials } from "../connectivity/credentials";
import { cloudLogin } from "../models/account";
import { forgetTicket } from "../twoStepVerification/ticket";
import type { Authentication } from "./authentication";
import type { TokenAnswer } from "./contract";
import { keepTokenFresh } from "./freshToken";
import { clientIdOf } from "./tokens";

/** From now on the app acts for the account. */
export function takeToken(auth: Authentication, token: string): void {
  // Comes before any change, so that an answer arriving after the sign-out leaves no token behind.
  if (auth.isOver) throw new Failure("interrupted", { error: "the user has signed out" });
  keepTokenFresh(auth);
  cloudLogin.set("token", token);
  auth.setLoggedIn("cloud");
  forgetTicket(auth.sandbox);
}

/** `given`: what the sign-in began with. Another user gets neither network nor refresh token of the one before. */
export function setCloudCredentials(
  auth: Authentication,
  given: UserCredentials = {},
  answer: TokenAnswer | string,
): void {
  const { connectivity } = auth.sandbox;
  const tokens: TokenAnswer = typeof answer === "string" ? JSON.parse(answer) : answer;
  const { username, password } = cloudLogin.get("session.account");
  // Read before the new record is written, because the comparisons below need the user of the old
  // one.
  const before = connectivity.getCredentials();
  const isOther = before.username !== undefined && before.username !== username;
  // If "a" is stored and "b" signs in, `isOther` is true and `kept` is empty, so the network and
  // refresh token of "a" are not carried over, even if `given` holds them.
  const kept = given.username === username && !isOther ? given : {};
  const isNamed = given.username !== undefined || before.username !== username;
  // The router that was just set up is about to join the account.
  const isFromSetup = session.get("restartFromSetup") !== null;

  // Ahead of the storing: if the user has signed out, this throws and nothing is written.
  takeToken(auth, tokens.access_token);
  void connectivity.setCredentials({
    ...(isNamed && { networkId: kept.networkId, serialNumber: kept.serialNumber }),
    ...(isFromSetup && { serialNumber: before.serialNumber }),
    adminPassword: isFromSetup ? before.adminPassword : "",
    loginType: "cloud",
    clientId: clientIdOf(auth.sandbox),
    token: tokens.access_token,
    refresh_token: tokens.refresh_token ?? kept.refresh_token,
    expires_in: tokens.expires_in ?? kept.expires_in,
    username,
    password,
    tokenTimestamp: Date.now(),
  });
  void connectivity.checkIfBehindRouter();
  globalEvent.emit("sessionTokenLoaded");
}
