/*
 * Runs the local sign-in against a simulated router and judges it by what the router was asked,
 * what was stored and which screen was visited. Each test begins with atSignIn, which starts the
 * app, assigns the shared variable that the request filter and the tests read, and empties the
 * records of the start. A test then calls localStartup or local, and compares the outcome with
 * those records.
 */
import { expect, test, vi } from "vitest";
import { orders } from "../../../simulator/orders";
import type { World } from "../../../simulator/world";
import { admin } from "../../../testing/account";
import { type App, startApp } from "../../../testing/startApp";

let app: App;

const password = "Harbour-2026!";
const check = "/core/CheckAdminPassword";

/** The app as the sign-in screen has it: the router is found, and a password typed. */
async function atSignIn(typed = password, arrange?: (world: World) => void) {
  app = await startApp(arrange && { arrange });
  const { authentication, connectivity, discoveredRouters, globalEvent, sharedModels } = app.sandbox;
  await app.finish(discoveredRouters.search({ useCache: false }));
  await app.finish(connectivity.checkForVrexRouter({ addToVrexCache: true }));
  // localStartup gets no credentials in these tests, so it takes the password from this model.
  sharedModels.core?.checkAdminPasswordModel.set("adminPassword", typed);
  const monitor = await app.finish(connectivity.loadIceMachine());
  const onLogin = vi.fn();
  globalEvent.on("login", onLogin);
  // What the start itself asked must not count, as the tests compare whole lists and exact numbers
  // of requests.
  app.world.log.clear();
  // Emptied in place: the array handed out below has to stay the one that the app goes on filling.
  app.visited.length = 0;
  const { world, credentials, visited, log } = app;
  return {
    authentication,
    world,
    credentials,
    visited,
    log,
    onLogin,
    toMonitor: vi.spyOn(monitor.service, "send"),
  };
}

/** What the router was asked, a transaction as one */
const asked = () => app.world.log.entries.filter(({ to }) => to === "router").map(({ what }) => what);

test("the router's password signs in, and leads to a dashboard that has just been read", async () => {
  const { authentication, credentials, visited, onLogin, world } = await atSignIn();
  await app.finish(authentication.localStartup());
  expect(credentials).toMatchObject({ ...admin });
  // The password check comes first, because nothing else may be asked before the router has
  // accepted it. Only the first four requests are compared, so the dashboard is free to ask for
  // more.
  expect(asked().slice(0, 4)).toEqual([
    ...[check, "/devicelist/GetDevices", "/core/Transaction", "/wirelessap/GetRadioInfo"],
  ]);
  expect(visited).toEqual(["vantrel_homescreen"]);
  expect(onLogin).toHaveBeenCalled();
  expect(document.body.className).toContain("local-login");
  // The password has to be found among what the app has stored, but not as plain text in the
  // browser's storage.
  expect(JSON.stringify(localStorage)).not.toContain(password);
  expect(app.stored()).toContain(password);
  expect([...world.phone.secrets.keys()]).toContain("usercredentials");
});

const refused = "ErrorInvalidAdminPassword";
// The router's answers show how tries are counted: one wrong password leaves 4. In the second case
// that try is used up beforehand, and the right password, sent too soon, still leaves 4, so a
// delayed check costs none. A case without an output compares the result alone.
test.each<[name: string, typed: string, arrange: (world: World) => void, result: string, output?: object]>([
  ["a wrong password", "albatross", () => {}, refused, { attemptsRemaining: 4, delayTimeRemaining: 5 }],
  [
    "a right password too soon after a wrong one",
    password,
    ({ router }) => router.account.fail(),
    "ErrorPasswordCheckDelayed",
    { attemptsRemaining: 4 },
  ],
  [
    "a locked account",
    password,
    (world) => orders.scene(world, { name: "accountLocked" }),
    "ErrorPasswordCheckDelayed",
    { attemptsRemaining: 0 },
  ],
  [
    "a wrong password, which an older router says nothing about",
    "albatross",
    (world) => orders.service(world, { service: "/core/Core7", on: false }),
    "_ErrorUnauthorized",
  ],
  [
    "a password that today's rules do not take",
    "seagull",
    ({ router }) => router.account.change("seagull", undefined),
    "ErrorPasswordComplexity",
  ],
])("%s is sent once, and not kept", async (_, typed, arrange, result, output) => {
  const { authentication, credentials, toMonitor, log, visited } = await atSignIn(typed, arrange);
  await expect(app.finish(authentication.localStartup())).rejects.toMatchObject({
    kind: "refused",
    result,
    ...(output && { output }),
  });
  // Long enough for a repeat after the router's delay to show up. Such repeats belong to
  // signInAtHome, not to a password that has just been typed.
  await app.wait(600);
  expect(asked().filter((action) => action === check)).toHaveLength(1);
  expect(toMonitor).not.toHaveBeenCalledWith("START");
  // In the last case the router takes the password, but the check of its complexity throws before
  // keep is reached, so that one is not stored either.
  expect(credentials.adminPassword).toBeUndefined();
  expect(authentication.loggedIn).toBe(false);
  expect(visited).toEqual([]);
  expect(log.join("\n")).not.toContain(typed);
});

test("without a password nothing is sent", async () => {
  const { authentication } = await atSignIn("");
  // The empty password is turned down inside signIn, ahead of checkPassword, which is why the
  // router hears nothing.
  await expect(authentication.localStartup()).rejects.toMatchObject({ error: "failLocalLogin:no password" });
  expect(asked()).toEqual([]);
});

test("a completion that keeps losing its connection is tried a few times, not for ever", async () => {
  const { authentication, world, toMonitor } = await atSignIn();
  // This request follows the password check, so each try gets past the check and then fails in the
  // completion.
  world.staging.add("/devicelist/GetDevices", { cut: "request", times: "always" });
  await expect(app.finish(authentication.localStartup())).rejects.toMatchObject({ kind: "lost" });
  // A repeat runs the whole of signIn again, its password check included: three checks are three
  // tries.
  expect(asked().filter((action) => action === check)).toHaveLength(3);
  expect(toMonitor).toHaveBeenCalledWith("START");
  // Each try had set the local sign-in before it failed; the catch in localStartup takes that
  // back.
  expect(authentication.loggedIn).toBe(false);
});

test("the basic check keeps a good password and does no more", async () => {
  const { authentication, credentials, onLogin, visited } = await atSignIn();
  await app.finish(authentication.local({ adminPassword: password }));
  expect(credentials).toMatchObject(admin);
  // checkPassword throws before keep can store anything, so the good password from the first call
  // stays.
  await expect(app.finish(authentication.local({ adminPassword: "wrong" }))).rejects.toMatchObject({
    kind: "refused",
  });
  expect(credentials.adminPassword).toBe(password);
  expect([authentication.loggedIn, visited]).toEqual([false, []]);
  expect(onLogin).not.toHaveBeenCalled();
});
