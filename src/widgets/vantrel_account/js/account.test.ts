import { expect, test } from "vitest";
import { orders } from "../../../../simulator/orders";
import type { World } from "../../../../simulator/world";
import { lastCode, ownerOf } from "../../../../testing/account";
import type { StartOptions } from "../../../../testing/arrange";
import { startApp } from "../../../../testing/startApp";

const [oldPassword, newPassword] = ["Harbour-2026!", "Lantern-4471!"];
const passwordChange = "POST /user-service/rest/v2/accounts/self/passwordchanges";
const signIn = "POST /authorization-service/oauth/v2/token";
const deletion = "POST /user-service/rest/accountdeletion";
const self = "/user-service/rest/accounts/self";
const notSaved = "Your data has not been saved";

const start = (options: StartOptions = {}) =>
  startApp({ signedIn: "cloud", screen: "vantrel_account", ...options });
const refuse =
  (request: string, times = 1) =>
  ({ staging }: World) =>
    staging.add(request, { result: "UNEXPECTED", times });
const credentials = ({ phone }: World) => JSON.parse(phone.secrets.get("usercredentials") ?? "{}");

test.each([{}, { away: true }, { platform: "iPhone" }] as StartOptions[])(
  "name, newsletter and password are saved together (%o)",
  async (options) => {
    const app = await start(options);
    await app.type("First Name", "Maja");
    await app.toggle(/Newsletter/);
    await app.type("Password", newPassword);
    await app.tap("Save");
    await app.until("Saved");
    expect(ownerOf(app.world)).toMatchObject({
      firstName: "Maja",
      password: newPassword,
      preferences: { newsletterOptIn: "true" },
    });

    await app.type("Last Name", "Berg");
    await app.tap("Save");
    await app.until(() => ownerOf(app.world).lastName === "Berg");
    await app.wait(200);
    expect([app.world.log.count(passwordChange), app.restarts]).toEqual([1, 0]);
    expect(credentials(app.world)).toMatchObject({
      password: newPassword,
      networkId: app.world.router.networkId,
    });
  },
);

test("preferences that could not be read are not shown as off, and can be read again", async () => {
  const app = await startApp({
    signedIn: "cloud",
    atOnce: true,
    arrange: refuse(`GET ${self}/preferences`, 3),
  });
  await app.until("An unexpected error");
  await app.tap("Close");
  await app.open("vantrel_account");
  await app.tap(/2-Step Verification/);
  await app.back();
  await app.seesNo("Off");
  expect(app.all(".newsletter input:disabled")).toHaveLength(1);
  await app.tap("Try again");
  await app.sees(/2-Step Verification\s*Off/);
});

test("the phone number is shown without an answer about the account", async () => {
  const app = await start({
    arrange(world) {
      ownerOf(world).preferences.mobile = { countryCode: "+1", phoneNumber: "2025550143" };
      refuse(`GET ${self}`, 2)(world);
    },
  });
  await app.sees("+1 202 555 0143");
});

test("no button shows the stored password", async () => {
  const app = await start();
  await app.tap(/^Password/);
  expect(app.all(".field.edit input[type=password]")).toHaveLength(1);
  expect(app.all(".reveal")).toEqual([]);
});

test.each([
  [passwordChange, "Your password has not been changed. Your other changes were saved."],
  [`PUT ${self}`, "Some of your changes have not been saved"],
  [`PUT ${self}/preferences`, notSaved],
])("a refusal of %s says what is saved, and the rest can be saved again", async (request, says) => {
  const app = await start();
  refuse(request)(app.world);
  await app.type("First Name", "Maja");
  await app.toggle(/Newsletter/);
  await app.type("Password", newPassword);
  await app.tap("Save");
  await app.until(says);
  await app.tap("Save");
  await app.until("Saved");
  expect(ownerOf(app.world)).toMatchObject({ firstName: "Maja", password: newPassword });
});

test.each([
  { change: {}, says: "Saved" },
  { change: { cut: "answer" }, says: "We can't tell" },
  { change: { cut: "request" }, says: "We can't tell" },
] as const)("the next save mends a sign-in that was lost after the change (%o)", async ({ change, says }) => {
  const app = await start();
  app.world.staging.add(passwordChange, change);
  app.world.staging.add(signIn, { cut: "request" });
  await app.type("Password", newPassword);
  await app.tap("Save");
  await app.until(says);
  await app.type("First Name", "Maja");
  await app.tap("Save");
  await app.until("Saved");
  expect(ownerOf(app.world)).toMatchObject({ firstName: "Maja", password: newPassword });
  expect([credentials(app.world).password, app.restarts]).toEqual([newPassword, 0]);
});

test.each([
  { firstName: "-", lastName: "-" },
  { firstName: undefined, lastName: undefined },
  { firstName: null },
])("an account without names shows none and writes only its preferences (%o)", async (names) => {
  const app = await start({ arrange: (world) => Object.assign(ownerOf(world), names) });
  await app.toggle(/Newsletter/);
  await app.seesNo("First Name");
  await app.tap("Save");
  await app.until("Saved");
  expect(app.world.log.count("PUT /user-service/rest/accounts/self")).toBe(0);
});

test("a change of name keeps what was changed elsewhere meanwhile", async () => {
  const app = await start();
  await app.type("First Name", "Maja");
  const owner = ownerOf(app.world);
  owner.preferences.newsletterOptIn = "true";
  owner.addMethod("SMS");
  await app.tap("Save");
  await app.until("Saved");
  expect([owner.firstName, owner.preferences.newsletterOptIn, owner.methods.length]).toEqual([
    "Maja",
    "true",
    1,
  ]);
});

test.each([
  { fault: { cut: "answer" }, says: "Saved", password: newPassword },
  { fault: { cut: "request" }, says: notSaved, password: oldPassword },
  { fault: { result: "PASSWORD_COMPLEXITY_ERROR" }, says: "Something went wrong", password: oldPassword },
  { fault: { delay: 25_000 }, says: "Saved", password: newPassword },
] as const)("phone and cloud agree on the password after $fault", async ({ fault, says, password }) => {
  const app = await start();
  app.world.staging.add(passwordChange, fault);
  await app.type("Password", newPassword);
  await app.tap("Save");
  await app.until(says);
  await app.wait(200);
  expect([ownerOf(app.world).password, credentials(app.world).password, app.restarts]).toEqual([
    password,
    password,
    0,
  ]);
  await app.restart();
  await app.until("Harbour Home is Online");
});

async function changeWithTwoStep(fault?: { cut: "answer" }) {
  const app = await start();
  orders.accountWantsCode(app.world);
  if (fault) app.world.staging.add(passwordChange, fault);
  await app.type("First Name", "Maja");
  await app.type("Password", newPassword);
  await app.tap("Save");
  await app.until("Enter Verification Code");
  expect([ownerOf(app.world).firstName, credentials(app.world).password]).toEqual(["Maja", newPassword]);
  return app;
}

test.each([undefined, { cut: "answer" } as const])(
  "with two-step on, the code leads home (%o)",
  async (fault) => {
    const app = await changeWithTwoStep(fault);
    orders.phonePauses(app.world);
    await app.wait(200);
    orders.phoneResumes(app.world);
    await app.wait(200);
    orders.codesExpire(app.world);
    await app.tap("Resend verification code");
    await app.tap("Resend Code");
    await app.until("Your code has been resent.");
    await app.tap("Close");
    await app.type("One-time verification code", lastCode(app.world));
    await app.tap("Continue");
    await app.until("Harbour Home is Online");
    expect(app.restarts).toBe(0);
    orders.deviceJoins(app.world, { name: "New watch" });
    await app.until(/13\s+Devices/i, 200);
  },
);

test("giving up at the code ends on the sign-in screen", async () => {
  const app = await changeWithTwoStep();
  await app.tap("Cancel");
  await app.wait(200);
  expect([app.path, app.restarts]).toEqual(["vantrel_login", 0]);
});

test("a password that breaks the rules is not sent", async () => {
  const app = await start();
  await app.type("Password", "short");
  await app.tap("Save");
  await app.wait(5);
  expect(app.world.log.count(passwordChange)).toBe(0);
  await app.seesNo("Saved");
});

test("the log-out works without an answer about the account, and leaves no secret behind", async () => {
  const app = await start({
    arrange: ({ staging }) =>
      staging.add("GET /user-service/rest/accounts/self", { silent: true, times: "always" }),
  });
  const { token, refresh_token } = credentials(app.world);
  localStorage.setItem("adminPass", oldPassword);
  await app.seesNo("First Name");
  await app.tap("Log Out");
  await app.until(() => app.restarts === 1);
  for (const secret of [oldPassword, token, refresh_token, "sail-away-2026", "welcome-aboard"])
    expect(app.stored()).not.toContain(secret);
});

test("closing the account logs out only once the cloud has confirmed it", async () => {
  const app = await start();
  refuse(deletion)(app.world);
  await app.tap("Close Account");
  await app.tap("Delete account");
  await app.wait(10);
  expect([app.world.cloud.accounts.size, app.restarts]).toEqual([1, 0]);
  await app.back();
  await app.tap("Close Account");
  await app.tap("Delete account");
  await app.until(() => app.restarts === 1);
  expect(app.world.cloud.accounts.size).toBe(0);
});

test("what is refused while the account closes slowly calls no password wrong", async () => {
  const app = await start();
  app.world.staging.add(deletion, { delay: 15_000 });
  await app.tap("Close Account");
  await app.tap("Delete account");
  await app.until(() => app.restarts === 1);
  await app.sees("Already using a Vantrel product?");
  expect(app.path).toBe("vantrel_login");
});

test.each([
  { cut: "answer", isCloudGone: false, says: "Already using a Vantrel product?", accounts: 0 },
  { cut: "request", isCloudGone: false, says: "Your account has not been closed", accounts: 1 },
  { cut: "answer", isCloudGone: true, says: "We can't tell whether your account was closed", accounts: 0 },
] as const)(
  "a closing that loses its $cut ends with: $says",
  async ({ cut, isCloudGone, says, accounts }) => {
    const app = await start();
    app.world.staging.add(deletion, { cut });
    if (isCloudGone) app.world.staging.add(signIn, { cut: "request" });
    await app.tap("Close Account");
    await app.tap("Delete account");
    await app.until(says, 15);
    expect(app.world.cloud.accounts.size).toBe(accounts);
  },
);

test.each([
  [{ username: "owner@example.com", firstName: null, preferences: null }, null],
  [
    {
      username: "owner@example.com",
      preferences: { mobile: null, locale: { language: "en", country: null } },
    },
    { locale: null, mfaEnabled: null, mobile: { countryCode: null }, notifications: { notification: null } },
  ],
])("an account opens without what the cloud does not know (%j, %j)", async (account, preferences) => {
  const app = await startApp({
    signedIn: "cloud",
    arrange({ staging }) {
      staging.add(`GET ${self}`, { result: "OK", output: { account }, times: "always" });
      staging.add(`GET ${self}/preferences`, { result: "OK", output: { preferences }, times: "always" });
    },
  });
  await app.wait(5);
  await app.seesNo("An unexpected error");
  await app.open("vantrel_account");
  await app.sees("owner@example.com");
  await app.sees(/2-Step Verification\s*Off/);
  expect(app.errors).toEqual([]);
});
