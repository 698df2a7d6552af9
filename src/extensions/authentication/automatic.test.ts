/*
 * Starts the app against a simulated router, cloud and phone, and checks how stored credentials
 * are used, kept and removed. Most cases run once with the router's password and once with the
 * account. startAgain signs in, empties the records and restarts, so that what is counted
 * afterwards belongs to the second start. The tests share the variable app, and each must fill it
 * through startApp or startAgain before reading it.
 */
import { expect, test } from "vitest";
import { orders } from "../../../simulator/orders";
import type { World } from "../../../simulator/world";
import { admin, owner } from "../../../testing/account";
import { type App, startApp } from "../../../testing/startApp";
import type { UserCredentials } from "../connectivity/credentials";

let app: App;

const tokenRequest = "POST /authorization-service/oauth/v2/token";
const asksForPassword = /\/core\/CheckAdminPassword|oauth\/v2\/token/;
/**
 * Covers both ways of signing in, so one comparison serves either. Requests with a refresh token
 * go to the same address and count too.
 */
const passwordsSent = () => app.world.log.entries.filter(({ what }) => asksForPassword.test(what)).length;

const signedInBy = () => app.sandbox.authentication.loggedIn;

/** A first sign-in, and the start after it. `restarts` is 1 by then. */
async function startAgain(credentials: UserCredentials, between: (world: World) => void = () => {}) {
  app = await startApp({ credentials });
  await app.wait(5);
  // Emptied after the wait, or late requests of the first start would be counted as the second's.
  // The change in between comes last, so the new start is the first to meet it.
  app.world.log.clear();
  app.visited.length = 0;
  app.sent.length = 0;
  between(app.world);
  await app.restart();
}

const both = [
  ["router's password", admin],
  ["account", owner],
] as const;

test.each(both)("a start with a stored %s asks nobody", async (_, credentials) => {
  app = await startApp({ credentials });
  expect(app.visited).toEqual(["vantrel_homescreen"]);
  expect(signedInBy()).toBe(credentials.loginType);
});

test.each(both)(
  "the next start shows what is known at once, and reads everything once (%s)",
  async (_, credentials) => {
    // Holding back both password checks opens a gap in which the dashboard is drawn from stored
    // data while loggedIn is still false.
    await startAgain(credentials, ({ staging }) => {
      for (const check of ["/core/CheckAdminPassword", tokenRequest]) staging.add(check, { delay: 2000 });
    });
    await app.sees("Harbour Home");
    expect([app.path, signedInBy()]).toEqual(["vantrel_homescreen", false]);
    await app.until(() => app.all(".homescreen.live").length);
    // The check of the internet connection ends too.
    await app.wait(3);
    expect(app.visited).toEqual(["vantrel_homescreen"]);
    expect(app.restarts).toBe(1);

    const asked = app.asked();
    const counted = [
      ...[
        "/macfilter/GetMACFilterSettings",
        "/wirelessap/GetRadioInfo",
        "/guestnetwork/GetGuestNetworkSettings",
      ],
      ...["/router/GetWANSettings", "/devicelist/GetDevices"],
    ];
    // Pairs each action with its count, so a failing run names the one that was read twice or not
    // at all.
    expect(counted.map((action) => [action, asked.filter((one) => one === action).length])).toEqual(
      counted.map((action) => [action, 1]),
    );
  },
);

test.each<[string, UserCredentials, (world: World) => void]>([
  ["account's password", owner, (world) => orders.accountGetsPassword(world, { password: "Another-2026!" })],
  ["router's password", admin, ({ router }) => router.account.change("Another-2026!", undefined)],
])(
  "a %s that was changed elsewhere is tried once, and never again by itself",
  async (_, credentials, change) => {
    await startAgain(credentials, change);
    await app.until(() => app.path === "vantrel_login/login2");
    // startAgain accounts for one restart, so the refused password has led to exactly one more.
    expect(app.restarts).toBe(2);
    const sent = passwordsSent();

    app.visited.length = 0;
    await app.restart();
    // A long wait, so that a retry on a timer would show up in the count.
    await app.wait(600);
    expect(passwordsSent()).toBe(sent);
    expect(app.visited).toEqual(["vantrel_login"]);
  },
);

test("sessions that the cloud has forgotten are replaced without a question", async () => {
  await startAgain(owner, (world) => orders.tokensExpire(world, { refreshToo: true }));
  await app.until(() => signedInBy() === "cloud");
  // A url without a grant type yields an empty list, which flatMap drops. The order matters: the
  // refresh token is tried first, and the stored password follows once that is refused.
  const grants = app.sent.flatMap(({ url }) => url.split("grant_type=")[1] ?? []);
  expect(grants).toEqual(["refresh_token", "password"]);
});

// Each row pairs the order that takes something away with the one that brings it back. In between,
// the app must neither restart nor drop the credentials, since no answer is not a refusal.
test.each<[string, UserCredentials, (world: World) => void, (world: World) => void]>([
  ["the cloud is down", owner, orders.cloudGoesDown, orders.cloudComesBack],
  ["the router is silent", admin, orders.routerFallsSilent, orders.routerComesBack],
  ["the phone is elsewhere", admin, orders.phoneLeavesWifi, orders.phoneJoinsWifi],
])("while %s the sign-in waits for a better time", async (_, credentials, lose, find) => {
  await startAgain(credentials, lose);
  await app.wait(60);
  expect(signedInBy()).toBe(false);
  expect(app.restarts).toBe(1);
  expect(app.credentials).toMatchObject(credentials);
  // The refresh token must outlast the outage as well, still in its own form.
  if (credentials.loginType === "cloud") expect(app.credentials.refresh_token).toMatch(/^refresh-/);

  find(app.world);
  await app.until(() => signedInBy() === credentials.loginType);
  await app.until("Harbour Home is Online");
});

test.each([
  ["account", owner, tokenRequest],
  ["router's password", admin, "/core/CheckAdminPassword"],
] as const)("whoever signs out during a sign-in is out (%s)", async (_, credentials, request) => {
  app = await startApp({
    credentials,
    atOnce: true,
    arrange: ({ staging }) => staging.add(request, { delay: 3000 }),
  });
  // The request is out and its answer is held back, so the log-out falls between the two. The
  // longer wait below lets the late answer arrive, which must neither store credentials nor
  // complete the sign-in.
  await app.until(() => app.world.log.count(request) === 1);
  await app.wait(1);
  app.sandbox.authentication.logout();
  await app.wait(10);
  expect(app.restarts).toBe(1);
  expect(app.world.phone.secrets.has("usercredentials")).toBe(false);
  expect(signedInBy()).toBe(false);
  expect(app.visited).toEqual(["vantrel_login"]);
});

test.each(both)("after log-out nothing of the sign-in is left (%s)", async (_, credentials) => {
  app = await startApp({ credentials });
  await app.wait(5);
  // Read before the log-out, because the stored credentials are empty afterwards and the tokens
  // are still needed for the search.
  const { token, refresh_token } = app.credentials;
  const { world } = app;
  app.sandbox.authentication.logout();
  await app.wait(5);
  expect(app.restarts).toBe(1);
  expect(app.credentials).toEqual({});
  expect(world.cloud.sessions.accountOf(token)).toBeUndefined();
  // Tokens that a sign-in does not have are undefined and are dropped here.
  const secrets = ["Harbour-2026!", token, refresh_token, "sail-away-2026"].filter((secret) => secret);
  // Looks for the text inside the values of the phone's secrets, except under gn and wifi, and
  // then in both browser storages at once, written as JSON.
  const isLeft = (secret: string | undefined) =>
    [...world.phone.secrets].some(
      ([key, value]) => !["gn", "wifi"].includes(key) && value.includes(secret ?? "?"),
    ) || JSON.stringify([{ ...localStorage }, { ...sessionStorage }]).includes(secret ?? "?");
  expect(secrets.filter(isLeft)).toEqual([]);
  expect(Object.keys(localStorage)).not.toContain("dataCache");
  // Looks at names instead of values, so it also catches a leftover entry that holds none of the
  // texts searched for above.
  expect(
    [...world.phone.secrets.keys()].filter(
      (key) => !["eula", "gn", "wifi", "twoSVOauthSettings"].includes(key),
    ),
  ).toEqual([]);
  // The kind of sign-in does outlive the log-out, unlike the credentials.
  expect(localStorage.getItem("lastLoginType")).toBe(credentials.loginType);
});

test.each(both)("a list of radios that makes no sense keeps nobody out (%s)", async (_, credentials) => {
  app = await startApp({
    credentials,
    // Each read of the radios succeeds but lists one empty object. The sign-in must still get as
    // far as "is Online"; the wireless page is where the failure is told.
    arrange: ({ staging }) =>
      staging.add("/wirelessap/GetRadioInfo", { result: "OK", output: { radios: [{}] }, times: "always" }),
  });
  await app.until("is Online");
  await app.open("vantrel_wireless");
  await app.until("These settings could not be loaded.");
});
