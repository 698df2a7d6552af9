/*
 * Runs the second sign-in step against a simulated cloud, partly through the service's own methods
 * and partly through the screens as a user would. The simulator's log stands in for the mailbox:
 * tests read codes from it and count its entries to tell whether a new code was sent or an old one
 * was still good. Helpers work on the shared `app`, so a test has to start one before it calls
 * them. Several tests end and restart the app to see what survives: the remembered phone, the
 * ticket of the last code, or neither.
 */
import { expect, test } from "vitest";
import { orders } from "../../../simulator/orders";
import type { World } from "../../../simulator/world";
import { owner } from "../../../testing/account";
import { type App, startApp } from "../../../testing/startApp";
import { codeGrant } from "../authentication/contract";
import { isOtpValueValid } from "./codes";
import type { CodeMethod, RefusedCode } from "./twoStepVerification";

/**
 * Replaced by each test; the helpers read it when they are called, so they follow the latest app.
 */
let app: App;

const { username = "", password = "" } = owner;

/** Texts and mails that the user got, oldest first */
const codes = (world: World) =>
  world.log.entries
    .filter(({ to }) => to === "mailbox")
    .map(({ detail }) => detail as { to: string; code: string });

/** What the code screen does with a code */
async function enter(otp = codes(app.world).at(-1)?.code ?? "", remember_user_agent = false) {
  // Without an argument the newest code is entered. The token must be read before the grant is
  // built, and the credentials stored before the networks are checked.
  const { authentication, twoStepVerification } = app.sandbox;
  const verification_token = twoStepVerification.getVerificationToken();
  const grant = { grantType: codeGrant, verification_token, otp, remember_user_agent };
  const answer = await app.finish(authentication.oauthToken(grant));
  await app.finish(authentication.setCloudCredentials(app.credentials, answer));
  // The record of a remembered phone needs a user name besides the id and secret, so the name is
  // joined to the cloud's answer.
  if (remember_user_agent)
    await app.finish(twoStepVerification.addTwoSVOauthSettings({ username, ...answer }));
  await app.finish(authentication.checkNetworks());
}

async function signIn() {
  // The password alone must not be enough: the rejection is turned into a value, and a sign-in
  // that went through would fail the match below.
  const failure = await app.finish(
    app.sandbox.authentication.cloudStartup({ username, password }).catch((error) => error),
  );
  expect(failure).toMatchObject({ error: "mfa_required" });
  await app.finish(app.sandbox.twoStepVerification.startOtpFlow());
  await app.wait(1);
}

// The last column is the address that gets the code. It is undefined where the user must choose
// first, and then no message may have gone out yet.
test.each<[string, string[], string, string | undefined]>([
  ["e-mail", ["email"], "vantrel_login/twoSVEnterVerificationCode", username],
  ["text message", ["sms"], "vantrel_login/twoSVEnterVerificationCode", "2025550143"],
  ["either, so the user chooses", ["email", "sms"], "vantrel_login/twoSVChooseDeliveryMethod", undefined],
])("the code comes by %s", async (_, methods, path, to) => {
  app = await startApp({ arrange: (world) => orders.accountWantsCode(world, { methods }) });
  await signIn();
  expect(app.visited).toEqual(["vantrel_login", path]);
  expect(codes(app.world).map((mail) => mail.to)).toEqual(to ? [to] : []);
});

test("the right code signs in; another account's network is not taken over", async () => {
  app = await startApp({
    // The app starts with a tenant's credentials and signs in as the owner, whose values must have
    // replaced them afterwards.
    arrange: (world) => orders.accountWantsCode(world),
    credentials: { username: "tenant@example.com", networkId: "tenants-home", serialNumber: "47A1C0009001" },
  });
  await signIn();
  await enter();
  expect(app.credentials).toMatchObject({ ...owner, token: expect.any(String) });
  expect(app.visited.at(-1)).toBe("vantrel_homescreen");
});

test("a remembered phone signs its next sign-in, until the cloud forgets it", async () => {
  app = await startApp({ arrange: (world) => orders.accountWantsCode(world) });
  await signIn();
  // `undefined` keeps the default, the newest code; only the wish to be remembered is passed.
  await enter(undefined, true);
  await app.wait(5);
  const { world } = app;
  const { secret = "?" } = await app.sandbox.twoStepVerification.getTwoSVOauthUserSettings(username);
  // The secret may appear neither in the app's log nor as plain text in local storage.
  expect(app.log.join("\n") + JSON.stringify({ ...localStorage })).not.toContain(secret);

  await app.restart();
  await app.wait(5);
  expect(app.sandbox.authentication.loggedIn).toBe("cloud");
  // Still the one code from the first sign-in: the restarted app got in with the stored record.
  expect(codes(world)).toHaveLength(1);

  orders.accountForgetsPhones(world);
  await app.restart();
  await app.wait(5);
  // The phone may change networks while the user waits for the code.
  await app.finish(app.sandbox.authentication.authorize());
  await app.wait(5);
  expect(app.visited.at(-1)).toBe("vantrel_login/twoSVEnterVerificationCode");
  expect(codes(world)).toHaveLength(2);
  // The record that the cloud no longer accepts is gone, so a later start won't offer it again.
  expect(await app.sandbox.twoStepVerification.getTwoSVOauthUserSettings(username)).toEqual({});
  await enter();
  expect(app.sandbox.authentication.loggedIn).toBe("cloud");
});

test("wrong codes are told, until the cloud wants a new one", async () => {
  app = await startApp({ arrange: (world) => orders.accountWantsCode(world) });
  await signIn();
  const { twoStepVerification: service } = app.sandbox;
  const outcomes: RefusedCode[] = [];
  // The outcome is wrapped in an object because an async function would otherwise wait for a
  // promise that it returns. The fifth refusal settles only after the user has answered the
  // dialog, so waiting for it here would hang the test.
  const tryWrong = async () => {
    const failure = await enter("nobody").catch((error) => error);
    return { outcome: service.handleOtpCloudValidationErrors(failure, "email") };
  };
  for (let tries = 0; tries < 4; tries++) outcomes.push(await app.finish((await tryWrong()).outcome));
  expect(outcomes).toEqual(Array(4).fill("Invalid Code"));

  // Four wrong codes were merely "Invalid Code"; the fifth opens the dialog, and its outcome stays
  // pending until the click below.
  const spent = await tryWrong();
  await app.sees("Request a new verification code");
  app.all(".smartPopup .confirm")[0]?.click();
  expect(await app.finish(spent.outcome)).toBe("resent");
  await app.sees("Your new code has been sent.");
  await enter();
  expect(app.sandbox.authentication.loggedIn).toBe("cloud");
});

test("a code that is too old can be given up, and the next run sends another", async () => {
  app = await startApp({ arrange: (world) => orders.accountWantsCode(world) });
  await signIn();
  orders.codesExpire(app.world);
  const failure = await enter().catch((error) => error);
  // Kept as a promise, since it settles only with the tap on "Cancel".
  const outcome = app.sandbox.twoStepVerification.handleOtpCloudValidationErrors(failure, "email");
  await app.sees("The code you entered has expired.");
  await app.tap("Cancel");
  expect(await outcome).toBe("cancelled");
  expect(codes(app.world)).toHaveLength(1);

  await readElsewhere();
  await typeSignIn();
  // Only 20 seconds have passed, well within the ticket's lifetime, yet a second code is sent: the
  // refusal had already removed the ticket.
  await app.until(() => codes(app.world).length === 2);
});

test("a cloud that refuses every verification token ends the challenge", async () => {
  app = await startApp({ arrange: (world) => orders.accountWantsCode(world) });
  await signIn();
  const challenge = "POST /authorization-service/oauth/challenge";
  app.world.log.clear();
  app.world.staging.add(challenge, { result: "INVALID_VERIFICATION_TOKEN", times: "always" });
  await expect(app.finish(app.sandbox.twoStepVerification.startChallenge())).rejects.toMatchObject({
    kind: "refused",
  });
  // The first request and a single repeat. The cloud refuses without end here, so an unlimited
  // repeat would never finish.
  expect(app.world.log.count(challenge)).toBe(2);
});

test("the signed-in user switches methods on and off", async () => {
  app = await startApp({ signedIn: "cloud" });
  const { world } = app;
  const { twoStepVerification: service } = app.sandbox;
  const [account] = world.cloud.accounts.values();
  for (const method of ["email", "sms"] satisfies CodeMethod[]) {
    // Emptied so that neither challenge starts with a token left over from before.
    service.setVerificationToken("");
    await app.finish(service.startChallenge(method));
    await app.finish(service.addMfaMethod(codes(world).at(-1)?.code ?? ""));
  }
  expect(account?.methods.map(({ method }) => method)).toEqual(["EMAIL", "SMS"]);
  await app.finish(service.removeMfaMethod("email-1"));
  // The same id a second time: the cloud no longer knows it, and the call must still resolve.
  await app.finish(service.removeMfaMethod("email-1"));
  expect(account?.methods.map(({ method }) => method)).toEqual(["SMS"]);
});

test("an incomplete record of a remembered phone is refused, and others stay", async () => {
  app = await startApp();
  const { twoStepVerification: service } = app.sandbox;
  const phone = { user_agent_id: "phone", secret: "key" };
  await service.addTwoSVOauthSettings({ username: "tenant@example.com", ...phone });
  // The secret is missing, so the record is rejected as a whole rather than stored in part.
  await expect(service.addTwoSVOauthSettings({ username, user_agent_id: "phone" })).rejects.toMatchObject({
    error: "invalid_settings",
  });
  await service.deleteTwoSVOauthSettings(username);
  expect(await service.getTwoSVOauthUserSettings(username)).toEqual({});
  expect(await service.getTwoSVOauthUserSettings("timestamp")).toEqual({});
  // Deleting the owner's entry has left the tenant's untouched.
  expect(await service.getTwoSVOauthUserSettings("tenant@example.com")).toEqual(phone);
});

// The last row has six digits but is a number: only a string counts as a code.
test.each([
  ["123456", true],
  ["12345", false],
  ["1234567", false],
  [" 12345", false],
  ["12345a", false],
  [123456, false],
])("a code is six digits: %j", (code, isValid) => expect(isOtpValueValid(code)).toBe(isValid));

async function typeSignIn(account = { username, password }) {
  await app.open("vantrel_login/login2", { loginType: "cloud" });
  await app.type("Email", account.username);
  await app.type("Password", account.password);
  // Anchored at both ends, so that a longer label containing these words doesn't match.
  await app.tap(/^Log in$/);
}

/** The phone ends the app while its user reads a message elsewhere. */
async function readElsewhere(seconds = 20) {
  // The order is that of a real phone: the app is paused, time passes, the app is ended, and only
  // then started anew.
  orders.phonePauses(app.world);
  await app.wait(seconds);
  orders.appIsClosed(app.world);
  await app.restart();
}

async function enterFirstCode() {
  // Takes the oldest code, not the newest, so success shows that the first one is still good.
  await app.type("One-time verification code", codes(app.world)[0]?.code ?? "");
  await app.tap("Continue");
  await app.until("Harbour Home is Online");
}

// The last column repeats the sign-in after a restart. With stored credentials the app does it by
// itself, so that step is empty.
test.each([
  ["a typed", {}, typeSignIn],
  ["a stored", { credentials: owner }, () => {}],
])("%s sign-in takes the code for which the user has left the app", async (_, options, signIn) => {
  app = await startApp({ ...options, scene: "codeByEmail", atOnce: true });
  await signIn();
  await app.until("Enter Verification Code");
  await app.wait(2);
  const ticket = app.sandbox.twoStepVerification.getVerificationToken();
  // Two absences of 20 seconds, each ending in a new start, must both lead back to the code screen
  // without another mail.
  for (const _look of ["at the sender", "at the code"]) {
    await readElsewhere();
    await signIn();
    await app.until("Enter Verification Code");
  }
  await enterFirstCode();
  expect(codes(app.world)).toHaveLength(1);
  // The verification token is kept across restarts, but must not be readable in the log or the
  // storage.
  expect(app.log.join("\n") + app.stored()).not.toContain(ticket);
});

test("whoever waits in vain for a text message opens the app again, and has a mail sent", async () => {
  app = await startApp({ scene: "codeByBoth" });
  // With an hour's delay nothing arrives while the user waits. The delay is lifted further down,
  // before the mail is requested.
  orders.mailsTake(app.world, { seconds: 3600 });
  await typeSignIn();
  await app.until("Choose a delivery method");
  await app.tap("Text Message");
  await app.tap("Next");
  await app.until("Enter Verification Code");

  await readElsewhere();
  await typeSignIn();
  // The code screen still names the phone number after a restart, so the delivery method was kept
  // along with the token.
  await app.until("phone number ending in 0143");
  await app.tap("Cancel");
  await app.sees("Create an account");
  await readElsewhere();
  await typeSignIn();
  await app.until("phone number ending in 0143");
  orders.mailsTake(app.world, { seconds: 0 });
  await app.back();
  await app.tap("Next");
  await app.until("Enter Verification Code");
  await enterFirstCode();
});

test("a new code is sent after 14 minutes, for another account, and after signing out", async () => {
  app = await startApp({ scene: "codeByEmail" });
  const tenant = { username: "tenant@example.com", password };
  orders.accountIsMade(app.world, tenant);
  orders.accountWantsCode(app.world, tenant);
  const signIn = async (account?: typeof tenant) => {
    await typeSignIn(account);
    await app.until("Enter Verification Code");
    await app.wait(2);
    return codes(app.world).length;
  };
  expect(await signIn()).toBe(1);
  // 15 minutes are 900 seconds, past the ticket's lifetime of 14 * 60 = 840, so the second sign-in
  // needs a new code.
  await readElsewhere(15 * 60);
  expect(await signIn()).toBe(2);
  await readElsewhere();
  // The stored ticket belongs to the owner; for another user name it counts as absent.
  expect(await signIn(tenant)).toBe(3);
  app.sandbox.connectivity.logout();
  await app.wait(10);
  // Same account and only seconds later: the sign-out alone makes the fourth code necessary.
  expect(await signIn(tenant)).toBe(4);
});
