/*
 * Follows a signed-in phone whose cloud token has expired, been refused or cannot be renewed, and
 * checks whether the user stays signed in, enters a code or has to sign in again. The tests start
 * the app, change the account, the token service or the phone's connection, and let simulated time
 * pass, often with the phone paused and resumed. The number of restarts matters as much as the
 * path: it tells a recovery in place from a new start of the app. On the iPhone the token comes
 * from the host, so there the tests vary when, or whether, the host delivers one.
 */
import { describe, expect, test, vi } from "vitest";
import { orders } from "../../../simulator/orders";
import type { Staged } from "../../../simulator/staging";
import type { World } from "../../../simulator/world";
import { lastCode, owner } from "../../../testing/account";
import { type App, startApp } from "../../../testing/startApp";

const tokenRequest = "POST /authorization-service/oauth/v2/token";
/** A refusal that says nothing of the credentials */
const unavailable: Staged = { result: "unavailable_in_region", status: 403 };

/** The user comes back some hours after the last token. */
async function comeBack(app: App, hours: number) {
  app.world.phone.pause();
  await app.wait(130);
  // Set while the phone is paused, so that the app finds the old timestamp on waking. With 3 hours
  // it lies 10,800,000 ms back, although only 130 seconds have been waited.
  await app.sandbox.connectivity.setCredentials({ tokenTimestamp: Date.now() - hours * 3_600_000 });
  app.world.phone.resume();
}

test.each<[string, { away?: boolean }, (app: App) => unknown]>([
  ["in use at home", {}, () => {}],
  ["in use elsewhere", { away: true }, () => {}],
  ["after a short absence", {}, (app) => comeBack(app, 1)],
  ["after a long absence", {}, (app) => comeBack(app, 3)],
])("%s, a phone that the cloud remembers no more gets a code that leads home", async (_, where, begin) => {
  const app = await startApp({ signedIn: "cloud", ...where });
  const { username } = app.credentials;
  await app.sandbox.twoStepVerification.addTwoSVOauthSettings({ username, user_agent_id: "1", secret: "a" });
  await app.wait(61);
  orders.accountWantsCode(app.world);
  // With the refresh token gone too, a plain renewal cannot succeed, and the account's demand for
  // a code comes into play.
  orders.tokensExpire(app.world, { refreshToo: true });
  // Other requests fail meanwhile.
  app.world.staging.add(tokenRequest, { delay: 2000, times: "always" });
  await begin(app);

  await app.until("Enter Verification Code", 300);
  await app.wait(130);
  // The code is read only now, after the wait, so it is the latest one even if another was sent
  // meanwhile.
  await app.type("One-time verification code", lastCode(app.world));
  await app.tap("Continue");
  await app.until("Harbour Home is Online");
  expect(app.restarts).toBe(0);
});

// Two kinds of fault: an answer that refuses without blaming the credentials, and a connection
// that is cut. Neither proves the stored sign-in wrong, so neither may end it.
test.each<[string, { away?: boolean }, (app: App) => unknown, Staged]>([
  ["on return", {}, (app) => comeBack(app, 3), unavailable],
  ["in use at home", {}, () => {}, unavailable],
  ["in use at home", {}, () => {}, { cut: "request" }],
  ["in use elsewhere", { away: true }, () => {}, { cut: "request" }],
])("%s, a token that cannot be renewed for now ends no sign-in", async (_, where, begin, fault) => {
  const app = await startApp({ signedIn: "cloud", ...where });
  await app.wait(61);
  orders.tokensExpire(app.world);
  // The fault stays until it is cleared below, so every renewal during the 200 seconds meets it.
  app.world.staging.add(tokenRequest, { ...fault, times: "always" });
  await begin(app);
  await app.wait(200);
  expect([app.credentials.loginType, app.restarts]).toEqual(["cloud", 0]);
  expect(app.path).toBe("vantrel_homescreen");
  // Nothing is tapped after this: the app has to recover by itself within 60 seconds and take away
  // whatever overlay it had shown.
  app.world.staging.clear();
  await app.until("Harbour Home is Online", 60);
  expect(app.all(".overlay:not(.leaving)")).toEqual([]);
});

test("after a long absence, a first request that gets lost calls no line dead", async () => {
  const app = await startApp({ signedIn: "cloud" });
  // Unlike the lasting faults above, this one has no times, as it is meant for the first request
  // alone.
  app.world.staging.add(tokenRequest, { cut: "request" });
  await comeBack(app, 3);
  await app.wait(2);
  expect(app.all(".overlay:not(.leaving)")).toEqual([]);
});

test.each<[string, { away?: boolean }, (app: App) => unknown]>([
  ["in use at home", {}, () => {}],
  ["in use elsewhere", { away: true }, () => {}],
  ["after a long absence", {}, (app) => comeBack(app, 3)],
])("%s, a password that was changed by another phone costs one try", async (_, where, begin) => {
  const app = await startApp({ signedIn: "cloud", ...where });
  await app.wait(61);
  // Token requests from the start of the app would otherwise be counted among the grants below.
  app.sent.length = 0;
  orders.accountGetsPassword(app.world, { password: "Another-2026!" });
  await begin(app);
  await app.until(/combination is incorrect/, 150);
  // Takes what follows grant_type= in each address and drops the requests that have none, so the
  // list holds the token requests in their order.
  const grants = app.sent.flatMap(({ url }) => url.split("grant_type=")[1] ?? []);
  // The refresh token is tried first, then the stored password once. A third entry would mean that
  // a password already refused was sent again.
  expect([grants, app.restarts]).toEqual([["refresh_token", "password"], 1]);
});

test("an iPhone whose stored account wants a code asks for the password, and calls none wrong", async () => {
  const app = await startApp({ platform: "iPhone" });
  orders.accountWantsCode(app.world);
  orders.hostSends(app.world, { event: "showCloudLoginDashboard", fields: { ...owner } });
  await app.until(() => app.path === "vantrel_login/login2");
  // The path is looked at twice, since a late answer to the host's sign-in could still lead away
  // or bring up a message.
  await app.wait(5);
  expect(app.path).toBe("vantrel_login/login2");
  await app.seesNo("incorrect");
  await app.type("Email Address", owner.username ?? "");
  await app.type("Password", owner.password ?? "");
  await app.tap("Log in");
  await app.until("Enter Verification Code");
});

describe("an iPhone whose user comes back after the token has run out", () => {
  async function comeBackTo(screen: string, arrange: (world: World) => void) {
    const scene = ["networkSecurity", "motionQuiet"] as const;
    const app = await startApp({ signedIn: "cloud", platform: "iPhone", scene: [...scene], screen });
    await app.wait(5);
    app.world.phone.pause();
    await app.wait(130);
    // The token expires and the case is arranged before the phone resumes, so the app wakes up to
    // a world that is already changed.
    orders.tokensExpire(app.world);
    arrange(app.world);
    app.world.phone.resume();
    return app;
  }

  test.each([
    ["vantrel_parental_controls", 0],
    ["vantrel_parental_controls", 5],
    ["vantrel_login/networkSelect", 5],
    ["vantrel_network_security", 5],
    ["vantrel_network_security", 55],
    ["vantrel_monitoring", 5],
  ])("brings %s up to date when its host renews the token in %i s", async (screen, seconds) => {
    const app = await comeBackTo(screen, (world) => orders.hostRenews(world, { seconds }));
    // The wait grows with the host's delay: for 55 seconds it is 80, which leaves 25 after the
    // token has come.
    await app.wait(seconds + 25);
    expect([app.path, app.restarts]).toEqual([screen, 0]);
    await app.seesNo(/could not be loaded|went wrong|having trouble/);
  });

  test.each<[string, (world: World) => void]>([
    ["its host gives no other", (world) => orders.hostRenews(world, { seconds: "never" })],
    ["the password has changed", (world) => orders.accountGetsPassword(world, { password: "Another-2026!" })],
  ])("asks to sign in when %s", async (_, arrange) => {
    const app = await comeBackTo("vantrel_network_security", arrange);
    // The longest delay above, 55 seconds, must still be waited for, so the limit here lies beyond
    // it.
    await app.until("The email address and password combination is incorrect.", 70);
  });

  test("gives its host time again after it was locked meanwhile", async () => {
    const screen = "vantrel_network_security";
    const app = await comeBackTo(screen, (world) => orders.hostRenews(world, { seconds: "never" }));
    await app.wait(3);
    app.world.phone.pause();
    // All overdue timers fire together when the phone wakes up.
    vi.setSystemTime(Date.now() + 300_000);
    // The clock has been put forward by five minutes without running a timer; this minute then
    // runs those that are due. A wait measured by the clock alone would now seem long over,
    // although the host had no chance to answer.
    vi.advanceTimersByTime(60_000);
    // Replaces the order under which the host never renews: a token now comes 15 seconds later,
    // within the 30 that are waited.
    orders.hostRenews(app.world, { seconds: 15 });
    app.world.phone.resume();
    await app.wait(30);
    expect([app.path, app.restarts]).toEqual([screen, 0]);
    await app.sees("Total Threats Blocked");
  });

  test("keeps the sign-in when the phone loses its connection before its host has a token", async () => {
    const screen = "vantrel_network_security";
    const app = await comeBackTo(screen, (world) => orders.hostRenews(world, { seconds: 10 }));
    await app.wait(4);
    // Without mobile data, leaving the Wi-Fi takes away the last connection. That happens after 4
    // seconds, before the host's token is due at 10.
    orders.phoneHas(app.world, { mobileData: false });
    orders.phoneLeavesWifi(app.world);
    // Longer than the 70 seconds within which a host without a token leads to the sign-in screen,
    // so time spent offline must not count as a refusal.
    await app.wait(80);
    orders.phoneJoinsWifi(app.world);
    await app.until("Total Threats Blocked", 30);
    expect([app.path, app.restarts]).toEqual([screen, 0]);
  });

  test("takes a token that comes while the cloud is asked a last time", async () => {
    const screen = "vantrel_network_security";
    const app = await comeBackTo(screen, (world) => {
      // A slow answer stretches the last question to the cloud, so that the host's token, due at
      // 63 seconds, can arrive while it is still open.
      world.staging.add("GET /authorization-service/oauth/v2/token", { delay: 4000, times: "always" });
      orders.hostRenews(world, { seconds: 63 });
    });
    await app.wait(90);
    expect([app.path, app.restarts]).toEqual([screen, 0]);
  });

  test("keeps the sign-in while the cloud gives nobody a token", async () => {
    const app = await comeBackTo("vantrel_parental_controls", (world) => {
      // With the token service itself out of order, a missing token says nothing about the
      // account, so the user must not be signed out for it.
      orders.cloudIsMaintained(world, { service: "/authorization-service" });
      orders.hostRenews(world, { seconds: "never" });
    });
    await app.wait(60);
    expect([app.credentials.loginType, app.restarts]).toEqual(["cloud", 0]);
  });

  test("says at once that the home has no internet, without which there is no other token", async () => {
    const app = await comeBackTo("vantrel_network_security", orders.internetDown);
    // The limit of 5 seconds proves that the app does not first sit out the time it otherwise
    // gives the host.
    await app.until("Harbour Home has no internet connection", 5);
  });
});
