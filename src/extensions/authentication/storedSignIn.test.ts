/*
 * Starts the app with a stored sign-in while the router, the cloud or the key store misbehaves,
 * and checks whether that sign-in survives and what the user is told. Faults are mostly arranged
 * before the start, so that the first requests meet them. With `atOnce` a test gets hold of the
 * app while the sign-in is still going on, and follows it with `app.until`. What was kept is read
 * from the phone's key store, not from the app's memory.
 */
import { expect, test, vi } from "vitest";
import { orders } from "../../../simulator/orders";
import type { World } from "../../../simulator/world";
import { admin, owner } from "../../../testing/account";
import { type App, startApp } from "../../../testing/startApp";

let app: App;

/**
 * Without a record this gives an empty object, so a missing field reads as undefined instead of
 * failing the parse.
 */
const stored = () => JSON.parse(app.world.phone.secrets.get("usercredentials") ?? "{}");

const tokenServiceAnswers = (status: number, body: string) => (world: World) => {
  // The earlier transport is taken out before it is replaced. Reading `world.transport` inside the
  // new function would make it call itself without end.
  const { transport } = world;
  world.transport = async (target, request) => {
    if (!request.url.includes("/oauth/v2/token")) return transport(target, request);
    await new Promise((resolve) => setTimeout(resolve, 100));
    return { status, headers: {}, body };
  };
};

// The status alone does not decide: 429 with `too_many_requests` keeps the sign-in, while 429 with
// `account_locked_out` ends it. An empty login type stands for an ended sign-in, and then the
// refresh token has to be gone too.
test.each([
  [404, "", "cloud"],
  [429, '{"error":"too_many_requests"}', "cloud"],
  [400, '{"error":"invalid_credentials"}', ""],
  [429, '{"error":"account_locked_out"}', ""],
])("only refused credentials end the stored sign-in: %i %s", async (status, body, loginType) => {
  app = await startApp({
    credentials: { ...owner, refresh_token: "kept" },
    arrange: tokenServiceAnswers(status, body),
    atOnce: true,
  });
  await app.wait(15);
  expect(stored().loginType).toBe(loginType);
  expect(stored().refresh_token).toBe(loginType ? "kept" : undefined);
});

test("a bug during the sign-in is told, and leaves the stored one alone", async () => {
  app = await startApp({ credentials: admin, atOnce: true });
  await app.wait(0);
  // Throws a plain TypeError, not the failure of a request, so that it cannot be mistaken for a
  // refusal of the credentials.
  vi.spyOn(app.sandbox.productConfig, "init").mockImplementation(() => {
    throw new TypeError("not a function");
  });
  await app.until("Sorry. We have encountered an unexpected error.");
  expect(stored()).toMatchObject(admin);
});

test.each([
  [owner, "POST /authorization-service/oauth/v2/token", "We are not able to communicate with the cloud."],
  [admin, "/core/CheckAdminPassword", "Your request timed out."],
])("a stored sign-in that nobody answers is told ($loginType)", async (credentials, request, message) => {
  // The cut lasts, so trying again does not help either. An account fails at the cloud's token
  // service and an admin password at the router, hence the two messages.
  const arrange = ({ staging }: World) => staging.add(request, { cut: "request", times: "always" });
  app = await startApp({ credentials, arrange, atOnce: true });
  await app.until(message);
  expect(stored()).toMatchObject(credentials);
});

test("a token service that is well again, but wants a code, is not called unavailable any more", async () => {
  const arrange = (world: World) => orders.cloudIsMaintained(world, { service: "/authorization-service" });
  app = await startApp({ signedIn: "cloud", scene: "codeByEmail", arrange, atOnce: true });
  // The message has to be seen first. Otherwise its absence at the end would prove nothing.
  await app.until("cloud service is unavailable");
  // Not every request gets an answer.
  const action = "POST /authorization-service/oauth/v2/token";
  orders.answer(app.world, { action, cut: "request" });
  await app.wait(30);
  orders.cloudComesBack(app.world);
  await app.until(/code/i, 60);
  await app.seesNo("cloud service is unavailable");
});

test("without a home to check meanwhile a token service in maintenance is asked every few seconds", async () => {
  const arrange = (world: World) => orders.cloudIsMaintained(world, { service: "/authorization-service" });
  const { username, password } = owner;
  // Only the name and password are stored, with neither a token nor a home. Fewer than 10 requests
  // in 30 seconds means more than 3 seconds for each on average.
  app = await startApp({ credentials: { loginType: "cloud", username, password }, arrange, atOnce: true });
  await app.wait(30);
  expect(app.world.log.count("POST /authorization-service/oauth/v2/token")).toBeLessThan(10);
});

test("a sign-in that the key store did not hand out is replaced by a new sign-in alone", async () => {
  app = await startApp();
  const { world } = app;
  const { connectivity } = app.sandbox;
  // Written past the app, which has started without credentials and learns of these only by asking
  // the key store.
  world.phone.secrets.set("usercredentials", JSON.stringify(owner));
  orders.plugin(world, { service: "SecureStorePlugin", fault: "silent" });
  await app.finish(connectivity.getExistingCredentials());
  // The plugin works again from here on, so a wrong write would really reach the store and be
  // noticed.
  orders.plugin(world, { service: "SecureStorePlugin" });

  // A change of one detail is no new sign-in. Written out, it would replace a record that the app
  // never got to read, so the store must still equal `owner` exactly. The complete credentials
  // that follow may replace it.
  await connectivity.setCredentials({ routerFriendlyName: "Living room" });
  expect(stored()).toEqual(owner);
  await connectivity.setCredentials(admin);
  expect(stored()).toMatchObject(admin);
});

test("without credentials the typed account signs in, not the stored one", async () => {
  app = await startApp();
  await app.sandbox.connectivity.setCredentials(owner);
  const typed = { username: "new@example.com", password: "Another-2026!" };
  orders.accountIsMade(app.world, typed);
  orders.accountBecomes(app.world, { username: typed.username, status: "ACTIVE" });
  const { cloudLogin } = await import("../models/account");
  cloudLogin.set("session.account", typed);
  await app.finish(app.sandbox.authentication.cloudLogin());
  // The home of the stored account must not come along: the typed account has its own.
  expect(app.credentials).toMatchObject({ ...typed, networkId: undefined });
});

test.each([
  ["/router/GetWANStatus", 1, owner],
  ["/devicelist/GetDevices", 10, admin],
])("a router that refuses %s at first, %i times, ends no sign-in", async (action, times, credentials) => {
  const arrange = (world: World) => orders.answer(world, { action, times, result: "_ErrorUnexpected" });
  app = await startApp({ credentials, arrange, atOnce: true });
  await app.until(() => app.all(".homescreen.live").length > 0);
  // The refusals are limited in number, so the dashboard goes live in the end, and no dialog may
  // be left standing over it.
  expect(app.all("[role=alertdialog], [aria-modal]")).toEqual([]);
});

test("from away the sign-in waits for a home that has just gone offline", async () => {
  const arrange = (world: World) => {
    // The cloud reports the lost home with the same general error that a router gives for a
    // refused read. The app has to find out that the home is offline, and go on waiting without
    // showing the sign-in screen.
    world.cloud.lostHome = "_ErrorUnexpected";
    orders.routerFallsSilent(world);
  };
  app = await startApp({ credentials: owner, away: true, arrange, atOnce: true });
  await app.until("has no internet connection");
  orders.routerComesBack(app.world);
  await app.until("Harbour Home is Online");
  expect(app.visited).not.toContain("vantrel_login");
});

test("from away a router that goes on refusing a read is not taken for an unreachable cloud", async () => {
  // The counterpart of the test above: the home can be reached, but one read is refused for good.
  // The user gets the general error, not one about the cloud.
  const refusal = { action: "/devicelist/GetDevices", result: "_ErrorUnexpected", times: "always" } as const;
  const arrange = (world: World) => orders.answer(world, refusal);
  app = await startApp({ credentials: owner, away: true, arrange, atOnce: true });
  await app.until("Sorry. We have encountered an unexpected error.", 60);
});

test("a router that is still starting may refuse the stored password's check once", async () => {
  const arrange = ({ staging }: World) =>
    staging.add("/core/CheckAdminPassword", { result: "_ErrorNotReady" });
  app = await startApp({ credentials: admin, arrange });
  await app.until("Harbour Home is Online");
  expect(app.visited).toEqual(["vantrel_homescreen"]);
});

test("while the router looks at no password, because of somebody else's, the stored one waits", async () => {
  const app = await startApp({ signedIn: "local" });
  for (let tries = 0; tries < 3; tries++) app.world.router.account.fail();
  // It need not say for how long.
  orders.answer(app.world, { action: "/core/CheckAdminPassword", result: "ErrorPasswordCheckDelayed" });
  await app.restart();
  // Waits until the refusal has really happened, so that the path is checked while the sign-in is
  // being held up.
  await app.until(() => app.world.log.entries.some(({ result }) => result === "ErrorPasswordCheckDelayed"));
  expect(app.path).toBe("vantrel_homescreen");
  await app.until(() => app.all(".homescreen.live").length > 0);
  // This is the restart that the test itself asked for. Signing out would have added another.
  expect(app.restarts).toBe(1);
});

test("a locked router is asked again after the delay that it names, and then no more", async () => {
  const app = await startApp({ signedIn: "local" });
  const { account } = app.world.router;
  while (!account.isLocked) account.fail();
  const action = "/core/CheckAdminPassword";
  const output = { attemptsRemaining: 0, delayTimeRemaining: 20 };
  // Names a delay of 20, which fits into the 30 that the test then waits. The account is locked by
  // then, so the second check is refused as well. The log counts both: one before the delay and
  // one after it.
  orders.answer(app.world, { action, result: "ErrorPasswordCheckDelayed", output });
  app.world.log.clear();
  await app.restart();
  await app.until("Access locked. Too many failed attempts to log in.", 30);
  expect(app.world.log.count(action)).toBe(2);
});

test("a password from before today's rules also signs in when its first check got no answer", async () => {
  app = await startApp({
    credentials: { ...admin, adminPassword: "seagull" },
    arrange(world) {
      // The router must have the same short password, since a refusal would otherwise be right.
      // The lost answer to the first check must not be taken for a verdict on the password.
      world.router.account.change("seagull", undefined);
      orders.answer(world, { action: "/core/CheckAdminPassword", cut: "request" });
    },
  });
  await app.until("Harbour Home is Online", 60);
});

test("one refused request does not make the router's password wrong, two do", async () => {
  app = await startApp({ signedIn: "local" });
  const action = "/firmwareupdate/GetFirmwareUpdateSettings";
  // A single refusal while the password is still right: a minute later the screen is the same and
  // nothing has restarted. Further down the password really changes, and repeated refusals lead to
  // the message.
  orders.answer(app.world, { action, result: "_ErrorUnauthorized" });
  await app.open("vantrel_router_admin");
  await app.wait(60);
  expect([app.path, app.restarts]).toEqual(["vantrel_router_admin", 0]);
  app.world.router.account.change("Another-2026!", undefined);
  app.world.log.clear();
  await app.open("vantrel_prioritization");
  await app.until("Sorry that's the incorrect password.", 65);
  // That would cost a try.
  expect(app.world.log.count("/core/CheckAdminPassword")).toBe(0);
});

test("a read that is refused right after the router has taken the password signs nobody out", async () => {
  // The password check has just succeeded, which outweighs one refused read. The refusal is
  // arranged before the start, so that it meets the reads that follow the sign-in.
  const refusal = { action: "/router/GetLANSettings", result: "_ErrorUnauthorized" };
  app = await startApp({ signedIn: "local", arrange: (world) => orders.answer(world, refusal) });
  expect([app.credentials.loginType, app.restarts]).toEqual(["local", 0]);
});

test("a key store that is slow after the phone's start still hands out the sign-in", async () => {
  const arrange = (world: World) => orders.phoneIsRestarted(world, { seconds: 5 });
  app = await startApp({ signedIn: "cloud", arrange, atOnce: true });
  await app.until(() => app.all(".homescreen.live").length > 0);
  // The whole list of visited screens is compared, so even a brief detour through the sign-in
  // screen would fail.
  expect(app.visited).toEqual(["vantrel_homescreen"]);
});
