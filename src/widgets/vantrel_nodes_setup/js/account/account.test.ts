/*
 * Runs the account steps of router setup in a simulated home, starting from the sign-up screen.
 * startAtSignUp brings the app there, after arranging the world if asked, and the other helpers
 * fill the forms or take the way without an account. Faults are placed with orders or a spy ahead
 * of the tap that is to meet them. The checks read the screen, and where that is not enough, the
 * simulated cloud, the history or the stored credentials.
 */
import { expect, test, vi } from "vitest";
import { orders } from "../../../../../simulator/orders";
import type { World } from "../../../../../simulator/world";
import { type App, startApp } from "../../../../../testing/startApp";
import { goThroughSetup, newcomer } from "../../../../../testing/throughSetup";

/**
 * The simulated cloud already has this account: signing up with the address leads to the log-in
 * link, and signing in with this password succeeds.
 */
const owner = { username: "owner@example.com", password: "Harbour-2026!" };

async function startAtSignUp(arrange: (world: World) => void = () => {}): Promise<App> {
  const app = await startApp({ scene: "newHome", arrange });
  await goThroughSetup(app, { to: "Have an account?" });
  return app;
}

/**
 * Serves both forms, whose fields have the same labels. Only the button tells them apart.
 */
async function fill(app: App, { username, password }: typeof owner, button: string): Promise<void> {
  await app.type("Email Address", username);
  await app.type("Password", password);
  await app.tap(button);
}

async function logIn(app: App, account = owner): Promise<void> {
  await app.tap("Log in");
  // This text shows that the log-in form has opened. Without the check, the typing could still
  // land in the sign-up form, which has the same two fields.
  await app.sees("Forgot password?");
  await fill(app, account, "Log in");
}

test("an address that has an account leads to the sign-in, a wrong password to the reset, and back", async () => {
  const app = await startAtSignUp();
  // The address is taken, so the password of the newcomer plays no part in the outcome.
  await fill(app, { ...owner, password: newcomer.password }, "Create account");
  await app.tap("Log in here");
  await app.sees("Forgot password?");
  expect(await app.valueIn("Email Address")).toBe(owner.username);
  await fill(app, { ...owner, password: "Not-the-one-1!" }, "Log in");
  await app.sees("Are you sure you're using the right password?");
  // The log-in form shows this general message only for failures of the kind "unexpected". A wrong
  // password must be recognised and get the more helpful tip instead.
  await app.seesNo("Invalid username and password");

  await app.tap("reset your password");
  await app.tap("Reset Password");
  await app.until("we just sent you instructions");
  await app.tap("Close");
  await app.sees("Forgot password?");
  expect(await app.valueIn("Email Address")).toBe(owner.username);
  await fill(app, owner, "Log in");
  await app.until("Your account is linked");
});

test("when the sign-in fails after the account was created, the password stays and a second tap goes on", async () => {
  const app = await startAtSignUp();
  // Only the first call is rejected. The second tap reaches the real sign-in, and the form must
  // remember that the account exists instead of creating it again.
  vi.spyOn(app.sandbox.authentication, "cloud").mockRejectedValueOnce(new Error("no token"));
  await fill(app, newcomer, "Create account");
  await app.until("Something went wrong");
  expect(await app.valueIn("Password")).toBe(newcomer.password);
  await app.tap("Create account");
  await app.until("Add a mobile number");
});

test("a mistyped address is found before the router joins its account, and corrected", async () => {
  const app = await startAtSignUp();
  await fill(app, { ...newcomer, username: "skipper@exmaple.com" }, "Create account");
  await app.until("Add a mobile number");
  // The form that slides away keeps what was typed.
  expect(document.querySelector<HTMLInputElement>("[type=password]")?.value).toBe(newcomer.password);
  await app.sees("skipper@exmaple.com");
  await app.tap("Back");
  await fill(app, owner, "Create account");
  await app.tap("Log in here");
  await app.sees("Forgot password?");
  // The link has carried the address over. The password is empty because the stored credentials
  // still belong to the mistyped address, and the log-in form fills in a password only for the
  // address it was stored with.
  expect(await app.valueIn("Email Address")).toBe(owner.username);
  expect(await app.valueIn("Password")).toBe("");
  await app.tap("Back");
  await fill(app, newcomer, "Create account");
  await app.until("Add a mobile number");
  await app.sees(newcomer.username);
  await app.tap("Skip");
  await app.until("Your account is linked");
  // The newest network must belong to the corrected address, although the mistyped account was
  // created and signed in first.
  expect(app.world.cloud.networks.at(-1)?.owner.username).toBe(newcomer.username);
});

test("an account that wants a code: the code screen can be left, and its code goes on with setup", async () => {
  const app = await startAtSignUp((world) => orders.accountWantsCode(world, { methods: ["email"] }));
  await logIn(app);
  await app.until("Enter Verification Code");
  await app.back();
  await app.sees("Forgot password?");

  await fill(app, owner, "Log in");
  await app.until("Enter Verification Code");
  await app.wait(2);
  // The sign-in was made twice, so the log may hold more than one mail. The newest one has the
  // code that the open screen expects.
  const mail = app.world.log.entries.findLast(({ to }) => to === "mailbox");
  const { code } = (mail?.detail ?? {}) as { code: string };
  await app.type("One-time verification code", code);
  await app.tap("Continue");
  await app.until("Name your Wi-Fi");
  // The linking screen must not stay in the history, where a step back could reach it after setup
  // has moved on.
  expect(app.sandbox.history.getStack().filter((path) => path.includes("cloudProvisioning"))).toEqual([]);
});

test.each([
  { screen: "sign-in", action: "POST /authorization-service/oauth/v2/token", act: logIn },
  {
    screen: "sign-up",
    action: "POST /user-service/rest/v2/accounts/u",
    act: (app: App) => fill(app, newcomer, "Create account"),
  },
])(
  "a cloud that is out of reach is told on the $screen, and what was typed stays",
  async ({ action, act }) => {
    const app = await startAtSignUp();
    // Placed after the start, so that the way to the sign-up is not disturbed. It holds for every
    // request of this action, so a repeated one is cut as well.
    orders.answer(app.world, { action, cut: "request", times: "always" });
    await act(app);
    await app.until("We are not able to communicate with the cloud.");
    // The two rows type different passwords, so the check is only that the field was not emptied.
    expect(await app.valueIn("Password")).not.toBe("");
  },
);

test("a mobile number is checked before it is stored", async () => {
  const app = await startAtSignUp();
  await fill(app, newcomer, "Create account");
  await app.type("Mobile Phone Number", "123");
  await app.tap("Next");
  await app.sees("Please enter a valid phone number.");
  await app.type("Mobile Phone Number", "2025550143");
  await app.tap("Change region code");
  // The list of regions is a screen of its own. Coming back from it must not reset the form, which
  // shows the digits 2025550143 as (202) 555-0143.
  await app.until(() => app.path === "vantrel_account/selectCountryCode");
  await app.wait(1);
  await app.back();
  expect(await app.valueIn("Mobile Phone Number")).toBe("(202) 555-0143");
  await app.tap("Next");
  await app.until("Linking to your account...");
  // The account is searched as text, so the check does not depend on which field holds the number.
  expect(JSON.stringify(app.world.cloud.accounts.get(newcomer.username))).toContain("2025550143");
});

test("a slow link changes its title, and one that fails begins again with the first", async () => {
  // A link that stays pending never finishes. The screen therefore runs past the ten seconds after
  // which its title changes, and on into the failure.
  const app = await startAtSignUp((world) => orders.provisionGoes(world, { status: "pending" }));
  await logIn(app);
  await app.until("Creating login access...");
  await app.until("We couldn't link your router");
  await app.tap("Try Again");
  await app.sees("Linking to your account...");
});

async function skipToRouterPassword(app: App): Promise<void> {
  await app.tap("Log in");
  await app.tap("Skip for now");
  // The number is checked before each tap, because the button has the same label on all four
  // steps.
  for (const step of [1, 2, 3, 4]) {
    await app.sees(`Step ${step}`);
    await app.wait(1);
    await app.tap("Next");
  }
  await app.tap("Okay, try it now");
  await app.until("Create your router password");
}

test.each([
  { name: "answers", arrange: () => {} },
  {
    name: "loses its answer",
    // Here the request reaches the node and only the reply is lost. Setup must go on all the same
    // and end with the new password in the credentials.
    arrange: (world: World) => orders.answer(world, { action: "/core/SetAdminPassword", cut: "answer" }),
  },
])("without an account, a node that $name gets the router password", async ({ arrange }) => {
  const app = await startAtSignUp(arrange);
  await skipToRouterPassword(app);
  await app.type("Router Password", "Bosun-7!");
  await app.tap("Next");
  await app.wait(1);
  // The app itself must turn down the first password: a second after the tap, no request to set it
  // has gone out.
  expect(app.asked()).not.toContain("/core/SetAdminPassword");

  await app.type("Router Password", "Bosun-whistle-7!");
  await app.type("Router Password Hint", "On deck");
  await app.tap("Next");
  await goThroughSetup(app, { from: "Name your Wi-Fi" });
  await app.until(`${newcomer.ssid} is Online`);
  expect(app.sandbox.connectivity.getCredentials()).toMatchObject({
    loginType: "local",
    adminPassword: "Bosun-whistle-7!",
  });
});

test("a router password that the node refuses is not taken for saved", async () => {
  const app = await startAtSignUp();
  orders.answer(app.world, { action: "/core/SetAdminPassword", result: "ErrorInvalidAdminPassword" });
  await skipToRouterPassword(app);
  await app.type("Router Password", "Bosun-whistle-7!");
  await app.tap("Next");
  await app.sees("Your data has not been saved.");
  await app.sees("Sorry. We have encountered an unexpected error.");
  // Nothing is typed again, so the refused password must still be in the field for this second try
  // to lead on.
  await app.tap("Next");
  await app.until("Name your Wi-Fi");
});
