import { afterEach, expect, test, vi } from "vitest";
import { owner } from "../../../simulator/connected";
import { orders } from "../../../simulator/orders";
import { ended } from "../../../simulator/signedIn";
import { type StartedApp, startApp } from "../../../simulator/startedApp";
import type { World } from "../../../simulator/world";
import { codeGrant } from "../authentication/contract";
import { isOtpValueValid } from "./codes";
import type { CodeMethod, RefusedCode } from "./twoStepVerification";

let app: StartedApp;
afterEach(() => {
  app?.end();
  document.body.replaceChildren();
});

const { username = "", password = "" } = owner;

/** Texts and mails that the user got, oldest first */
const codes = (world: World) =>
  world.log.entries
    .filter(({ to }) => to === "mailbox")
    .map(({ detail }) => detail as { to: string; code: string });

/** What the code screen does with a code */
async function enter(otp = codes(app.world).at(-1)?.code ?? "", remember_user_agent = false) {
  const { authentication, twoStepVerification, credentials } = app;
  const verification_token = twoStepVerification.getVerificationToken();
  const grant = { grantType: codeGrant, verification_token, otp, remember_user_agent };
  const answer = await ended(authentication.oauthToken(grant));
  await ended(authentication.setCloudCredentials(credentials, answer));
  if (remember_user_agent) await ended(twoStepVerification.addTwoSVOauthSettings({ username, ...answer }));
  await ended(authentication.checkNetworks());
}

async function signIn() {
  const failure = await ended(
    app.authentication.cloudStartup({ username, password }).catch((error) => error),
  );
  expect(failure).toMatchObject({ error: "mfa_required" });
  await ended(app.twoStepVerification.startOtpFlow());
  await app.rest(1);
}

/** Taps a button of the dialog on the screen. */
const tap = (name: "confirm" | "cancel") =>
  document.querySelector<HTMLElement>(`.smartPopup button.${name}:not(.closeButton)`)?.click();
const title = () => document.querySelector(".smartPopup h2")?.textContent;

test.each<[string, string[], string, string | undefined]>([
  ["e-mail", ["email"], "vantrel_login/twoSVEnterVerificationCode", username],
  ["text message", ["sms"], "vantrel_login/twoSVEnterVerificationCode", "2025550143"],
  ["either, so the user chooses", ["email", "sms"], "vantrel_login/twoSVChooseDeliveryMethod", undefined],
])("the code comes by %s", async (_, methods, path, to) => {
  app = await startApp({ arrange: (world) => orders.accountWantsCode(world, { methods }) });
  await signIn();
  expect(app.paths).toEqual([path]);
  expect(codes(app.world).map((mail) => mail.to)).toEqual(to ? [to] : []);
});

test("the right code signs in; another account's network is not taken over", async () => {
  app = await startApp({
    arrange: (world) => orders.accountWantsCode(world),
    credentials: { username: "tenant@example.com", networkId: "tenants-home", serialNumber: "47A1C0009001" },
  });
  await signIn();
  await enter();
  expect(app.credentials).toMatchObject({ ...owner, token: expect.any(String) });
  expect(app.paths.at(-1)).toBe("page/vantrel_homescreen");
});

test("a remembered phone signs its next sign-in, until the cloud forgets it", async () => {
  app = await startApp({ arrange: (world) => orders.accountWantsCode(world) });
  await signIn();
  await enter(undefined, true);
  await app.rest();
  const { world } = app;
  const { secret = "?" } = await app.twoStepVerification.getTwoSVOauthUserSettings(username);
  expect(app.log.join("\n") + JSON.stringify({ ...localStorage })).not.toContain(secret);

  app.close();
  app = await startApp({ world });
  await ended(app.authentication.authorize());
  expect(app.authentication.loggedIn).toBe("cloud");
  expect(codes(world)).toHaveLength(1);

  app.close();
  orders.accountForgetsPhones(world);
  app = await startApp({ world });
  await ended(app.authentication.authorize());
  // The phone may change networks while the user waits for the code.
  await ended(app.authentication.authorize());
  await app.rest();
  expect(app.paths.at(-1)).toBe("vantrel_login/twoSVEnterVerificationCode");
  expect(codes(world)).toHaveLength(2);
  expect(await app.twoStepVerification.getTwoSVOauthUserSettings(username)).toEqual({});
  await enter();
  expect(app.authentication.loggedIn).toBe("cloud");
});

test("wrong codes are told, until the cloud wants a new one", async () => {
  app = await startApp({ arrange: (world) => orders.accountWantsCode(world) });
  await signIn();
  const { twoStepVerification: service } = app;
  const outcomes: RefusedCode[] = [];
  const tryWrong = async () => {
    const failure = await enter("nobody").catch((error) => error);
    const outcome = service.handleOtpCloudValidationErrors(failure, "email");
    await app.rest(1);
    return outcome;
  };
  for (let tries = 0; tries < 4; tries++) outcomes.push(await tryWrong());
  expect(outcomes).toEqual(Array(4).fill("Invalid Code"));

  const spent = tryWrong();
  await vi.waitFor(() => expect(title()).toBe("Request a new verification code"));
  tap("confirm");
  await app.rest(1);
  expect(await spent).toBe("resent");
  expect(title()).toBe("Your new code has been sent.");
  await enter();
  expect(app.authentication.loggedIn).toBe("cloud");
});

test("a code that is too old can be given up", async () => {
  app = await startApp({ arrange: (world) => orders.accountWantsCode(world) });
  await signIn();
  orders.codesExpire(app.world);
  const failure = await enter().catch((error) => error);
  const outcome = app.twoStepVerification.handleOtpCloudValidationErrors(failure, "email");
  await vi.waitFor(() => expect(document.body.textContent).toContain("The code you entered has expired."));
  tap("cancel");
  expect(await outcome).toBe("cancelled");
  expect(codes(app.world)).toHaveLength(1);
});

test("a cloud that refuses every verification token ends the challenge", async () => {
  app = await startApp({ arrange: (world) => orders.accountWantsCode(world) });
  await signIn();
  const challenge = "POST /authorization-service/oauth/challenge";
  app.world.log.clear();
  app.world.staging.add(challenge, { result: "INVALID_VERIFICATION_TOKEN", times: "always" });
  await expect(ended(app.twoStepVerification.startChallenge())).rejects.toMatchObject({ kind: "refused" });
  expect(app.world.log.count(challenge)).toBe(2);
});

test("the signed-in user switches methods on and off", async () => {
  app = await startApp({ credentials: owner });
  await ended(app.authentication.authorize());
  const { twoStepVerification: service, world } = app;
  const [account] = world.cloud.accounts.values();
  for (const method of ["email", "sms"] satisfies CodeMethod[]) {
    service.setVerificationToken("");
    await ended(service.startChallenge(method));
    await ended(service.addMfaMethod(codes(world).at(-1)?.code ?? ""));
  }
  expect(account?.methods.map(({ method }) => method)).toEqual(["EMAIL", "SMS"]);
  await ended(service.removeMfaMethod("email-1"));
  await ended(service.removeMfaMethod("email-1"));
  expect(account?.methods.map(({ method }) => method)).toEqual(["SMS"]);
});

test("an incomplete record of a remembered phone is refused, and others stay", async () => {
  app = await startApp();
  const { twoStepVerification: service } = app;
  const phone = { user_agent_id: "phone", secret: "key" };
  await service.addTwoSVOauthSettings({ username: "tenant@example.com", ...phone });
  await expect(service.addTwoSVOauthSettings({ username, user_agent_id: "phone" })).rejects.toMatchObject({
    error: "invalid_settings",
  });
  await service.deleteTwoSVOauthSettings(username);
  expect(await service.getTwoSVOauthUserSettings(username)).toEqual({});
  expect(await service.getTwoSVOauthUserSettings("timestamp")).toEqual({});
  expect(await service.getTwoSVOauthUserSettings("tenant@example.com")).toEqual(phone);
});

test.each([
  ["123456", true],
  ["12345", false],
  ["1234567", false],
  [" 12345", false],
  ["12345a", false],
  [123456, false],
])("a code is six digits: %j", (code, isValid) => expect(isOtpValueValid(code)).toBe(isValid));
