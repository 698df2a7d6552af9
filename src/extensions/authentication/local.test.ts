import { afterEach, expect, test, vi } from "vitest";
import { admin } from "../../../simulator/connected";
import { orders } from "../../../simulator/orders";
import { ended } from "../../../simulator/signedIn";
import { type StartedApp, startApp } from "../../../simulator/startedApp";
import type { World } from "../../../simulator/world";

let app: StartedApp;
afterEach(() => app.end());

const password = "Harbour-2026!";
const check = "/core/CheckAdminPassword";

/** The app as the sign-in screen has it: the router is found, and a password typed. */
async function atSignIn(typed = password, arrange?: (world: World) => void) {
  app = await startApp(arrange && { arrange });
  await ended(app.discoveredRouters.search({ useCache: false }));
  await ended(app.connectivity.checkForVrexRouter({ addToVrexCache: true }));
  app.sharedModels.core?.checkAdminPasswordModel.set("adminPassword", typed);
  app.world.log.clear();
  return app;
}

test("the router's password signs in, and leads to a dashboard that has just been read", async () => {
  const { authentication, credentials, paths, heard, asked, stored, world } = await atSignIn();
  await ended(authentication.localStartup());
  expect(credentials).toMatchObject({ ...admin });
  expect(asked().slice(0, 4)).toEqual([
    ...[check, "/devicelist/GetDevices", "/core/Transaction", "/wirelessap/GetRadioInfo"],
  ]);
  expect(paths).toEqual(["page/vantrel_homescreen"]);
  expect(heard).toContain("login");
  expect(document.body.className).toContain("local-login");
  expect(JSON.stringify(localStorage)).not.toContain(password);
  expect(stored()).toContain(password);
  expect([...world.phone.secrets.keys()]).toContain("usercredentials");
});

const refused = "ErrorInvalidAdminPassword";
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
    refused,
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
  const { authentication, credentials, asked, machine, log, paths } = await atSignIn(typed, arrange);
  await expect(ended(authentication.localStartup())).rejects.toMatchObject({
    kind: "refused",
    result,
    ...(output && { output }),
  });
  await vi.advanceTimersByTimeAsync(600_000);
  expect(asked().filter((action) => action === check)).toHaveLength(1);
  expect(machine.service.send).not.toHaveBeenCalledWith("START");
  expect(credentials.adminPassword).toBeUndefined();
  expect(authentication.loggedIn).toBe(false);
  expect(paths).toEqual([]);
  expect(log.join("\n")).not.toContain(typed);
});

test("without a password nothing is sent", async () => {
  const { authentication, asked } = await atSignIn("");
  await expect(authentication.localStartup()).rejects.toMatchObject({ error: "failLocalLogin:no password" });
  expect(asked()).toEqual([]);
});

test("a completion that keeps losing its connection is tried a few times, not for ever", async () => {
  const { authentication, world, asked, machine } = await atSignIn();
  world.staging.add("/devicelist/GetDevices", { cut: "request", times: "always" });
  await expect(ended(authentication.localStartup())).rejects.toMatchObject({ kind: "lost" });
  expect(asked().filter((action) => action === check)).toHaveLength(3);
  expect(machine.service.send).toHaveBeenCalledWith("START");
  expect(authentication.loggedIn).toBe(false);
});

test("the basic check keeps a good password and does no more", async () => {
  const { authentication, credentials, heard, paths } = await atSignIn();
  await ended(authentication.local({ adminPassword: password }));
  expect(credentials).toMatchObject(admin);
  await expect(ended(authentication.local({ adminPassword: "wrong" }))).rejects.toMatchObject({
    kind: "refused",
  });
  expect(credentials.adminPassword).toBe(password);
  expect({ loggedIn: authentication.loggedIn, heard, paths }).toEqual({
    loggedIn: false,
    heard: [],
    paths: [],
  });
});
