/*
 * Drives the sign-in form against a simulated world and checks what the user ends up seeing. The
 * tests start the app, fill in the fields, tap the button and wait for a text or a path. Odd
 * answers are staged before the tap that asks for them. The same e-mail address and password serve
 * throughout, so a test that varies how one of them is entered shows that the form copes with it.
 */
import { expect, test } from "vitest";
import type { World } from "../../../../simulator/world";
import { startApp } from "../../../../testing/startApp";

const token = "POST /authorization-service/oauth/v2/token";

test.each([
  ["the token service fails", token, { result: "ErrorOdd", status: 500 }],
  ["its answer is malformed", token, { result: "OK", output: {} }],
  [
    "the list of networks fails",
    "GET /device-service/rest/accounts/self/networks",
    { result: "ErrorOdd", status: 500 },
  ],
  ["the router stays silent", "/core/Transaction", { silent: true }],
])("a sign-in ends with a message when %s", async (_, request, staged) => {
  const app = await startApp({ screen: ["vantrel_login/login2", { loginType: "cloud" }] });
  await app.type("Email", "owner@example.com");
  await app.type("Password", "Harbour-2026!");
  // The failure stays in place for repeated requests, so a retry cannot turn the case into a
  // successful sign-in.
  app.world.staging.add(request, { ...staged, times: "always" });
  await app.tap(/^Log in$/);
  await app.until("Something went wrong", 200);
  // The message could appear while a waiting dialog is still open, so its absence is checked
  // separately.
  expect(app.all(".waitDialog")).toEqual([]);
});

test("the space that a keyboard adds to an e-mail address does no harm", async () => {
  const app = await startApp({ screen: ["vantrel_login/login2", { loginType: "cloud" }] });
  await app.type("Email", "owner@example.com ");
  await app.type("Password", "Harbour-2026!");
  await app.tap(/^Log in$/);
  await app.until(() => app.path === "vantrel_homescreen");
});

/**
 * Matches the whole placeholder: "password" looks for "Enter password", the text that
 * CloudLoginView gives the field. If that text changes, this gives null and the test fails at the
 * first use.
 */
const fieldOf = (label: string) =>
  document.querySelector<HTMLInputElement>(`input[placeholder="Enter ${label}"]`)!;

test.each([
  [
    "pasted with a space behind it",
    "Harbour-2026! ",
    new InputEvent("input", { bubbles: true, inputType: "insertFromPaste" }),
  ],
  [
    "filled in by a manager that tells only of a change",
    "Harbour-2026!",
    new Event("change", { bubbles: true }),
  ],
])("a password signs in that was %s", async (_, password, event) => {
  const app = await startApp({ screen: ["vantrel_login/login2", { loginType: "cloud" }] });
  await app.type("Email", "owner@example.com");
  // Setting value from a script fires no event, so the test sends the one that the case is about.
  // One case has only an input event and the other only a change event, and either must be enough
  // for the form to learn the password.
  fieldOf("password").value = password;
  fieldOf("password").dispatchEvent(event);
  await app.tap(/^Log in$/);
  await app.until(() => app.path === "vantrel_homescreen");
});

test.each(["password_complexity_error", "PASSWORD_COMPLEXITY_ERROR"])(
  "a password that the cloud takes no more (%s) can be replaced",
  async (error) => {
    const app = await startApp({ screen: ["vantrel_login/login2", { loginType: "cloud" }] });
    await app.type("Email", "owner@example.com");
    await app.type("Password", "Harbour-2026!");
    // Staged without "always", because the sign-in after the reset has to get through with the
    // same password.
    app.world.staging.add(token, { result: error });
    await app.tap(/^Log in$/);
    await app.tap("create a new one");
    await app.sees("we just sent you instructions to reset your password");
    await app.tap("Close");
    // The new one is chosen on the page that the mail leads to.
    await app.type("Password", "Harbour-2026!");
    // CloudLoginView disables this button while the password counts as outdated. The tap works
    // only because sending the reset mail has lifted that.
    await app.tap(/^Log in$/);
    await app.until("Harbour Home is Online");
  },
);

test("a password that must be replaced before there are tokens can be", async () => {
  const app = await startApp({ screen: ["vantrel_login/login2", { loginType: "cloud" }] });
  await app.type("Email", "owner@example.com");
  await app.type("Password", "Harbour-2026!");
  // The result is "OK" and the refusal sits in the output, so code that looks only at the result
  // would take this for a sign-in.
  app.world.staging.add(token, { result: "OK", output: { error: "password_complexity_error" } });
  await app.tap(/^Log in$/);
  await app.tap("create a new one");
});

test("a token whose lifetime is a text signs in, also at the next start", async () => {
  const app = await startApp({ screen: ["vantrel_login/login2", { loginType: "cloud" }] });
  const [account] = app.world.cloud.accounts.values();
  // The session comes from the simulated cloud, and expires_in stands after the spread so that it
  // replaces the session's own value. The text "7200" is thus the only odd thing about the answer.
  const output = { ...app.world.cloud.sessions.open(account!), expires_in: "7200" };
  app.world.staging.add(token, { result: "OK", output });
  await app.type("Email", "owner@example.com");
  await app.type("Password", "Harbour-2026!");
  await app.tap(/^Log in$/);
  await app.until("Harbour Home is Online");
  // Nothing is typed after the restart, so the app has to get in with what it kept from the first
  // sign-in.
  await app.restart();
  await app.until("Harbour Home is Online");
});

test("a new mesh on the home's Wi-Fi does not keep anybody from signing in with the account", async () => {
  const app = await startApp({
    scene: "secondRouter",
    arrange: ({ routers }) => {
      // slice(1) leaves the first router as the scene made it. CloudLoginView goes to setup only
      // if no adminable router is configured, so that one has to hold it back.
      for (const { account } of routers.slice(1)) account.isSetByUser = false;
    },
  });
  await app.wait(10);
  await app.tap("Log in");
  await app.tap("Use my email address");
  await app.type("Email", "owner@example.com");
  await app.type("Password", "Harbour-2026!");
  await app.tap(/^Log in$/);
  await app.until("Harbour Home is Online");
  // The last screen would look the same after a detour through a restart, so the count is checked
  // too.
  expect(app.restarts).toBe(0);
});

const networks = "GET /device-service/rest/accounts/self/networks";
const listed = (world: World) =>
  world.cloud.networks.map(({ networkId, friendlyName }) => ({
    networkAccountAssociation: { network: { networkId, friendlyName, routerSerialNumber: null } },
  }));

test("odd entries in the account's list of networks keep nobody out", async () => {
  const app = await startApp({ screen: ["vantrel_login/login2", { loginType: "cloud" }] });
  // One entry is null, the other has a number as its networkId and no name. They go before the
  // good entries, so code that gave up at the first bad one would lose the home's network.
  const odd = [null, { networkAccountAssociation: { network: { networkId: 7 } } }];
  const output = { networkAccountAssociations: [...odd, ...listed(app.world)] };
  app.world.staging.add(networks, { result: "OK", output, times: "always" });
  await app.type("Email", "owner@example.com");
  await app.type("Password", "Harbour-2026!");
  await app.tap(/^Log in$/);
  await app.until("Harbour Home is Online");
});

// One answer lacks the list and the other has null in its place. Both must end at the invitation
// to add a router, not in an error.
test.each([{}, { networkAccountAssociations: null }])(
  "an account with the networks %j has none",
  async (output) => {
    const app = await startApp({ screen: ["vantrel_login/login2", { loginType: "cloud" }] });
    app.world.staging.add(networks, { result: "OK", output, times: "always" });
    await app.type("Email", "owner@example.com");
    await app.type("Password", "Harbour-2026!");
    await app.tap(/^Log in$/);
    await app.until("You haven't added a router");
  },
);

test.each(["cloud", "local"])(
  "a failed sign-in (%s) asks nothing of the router afterwards",
  async (loginType) => {
    const app = await startApp({
      screen: ["vantrel_login/login2", { loginType }],
      arrange: ({ staging }) =>
        staging.add("/wirelessap/GetRadioInfo", { result: "_ErrorUnexpected", times: "always" }),
    });
    if (loginType === "cloud") await app.type("Email", "owner@example.com");
    // The label depends on the form, so the pattern takes both "Password" and "Router Password".
    await app.type(/^(Router )?Password/i, "Harbour-2026!");
    await app.tap(/^Log in$/);
    await app.until("An unexpected error");
    await app.wait(15);
    await app.tap("Close");
    // Marks where the log of requests stands once the message is closed. If it holds 40 entries,
    // slice(before) starts at index 40, and only requests made during the long wait are judged.
    const before = app.asked().length;
    await app.wait(250);
    expect(
      app
        .asked()
        .slice(before)
        .filter((action) => /devicelist|locale/.test(action)),
    ).toEqual([]);
    await app.seesNo("An unexpected error");
  },
);
