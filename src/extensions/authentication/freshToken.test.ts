/*
 * Lets tokens expire, passwords change and accounts be locked while the app is in use, and counts
 * what is sent in response. Most of it guards one rule: requests that fail together share a single
 * question to the issuer, and a refused password is not tried again. longInUse brings the app into
 * a settled state and empties the records, after which requests sends a mix for the router and the
 * cloud. Tests that need another start build an app of their own.
 */
import { expect, test } from "vitest";
import { orders } from "../../../simulator/orders";
import type { World } from "../../../simulator/world";
import { type App, startApp } from "../../../testing/startApp";
import type { VrexClient } from "../../corvex-lib/corvex-vrex/client";

/**
 * Set by longInUse or by the test itself. The helpers below read this variable, so a test that
 * declares its own local app cannot use them.
 */
let app: App;
let vrex: VrexClient;

/**
 * Gives the grant types in the order sent. A URL without one yields nothing, and whatever followed
 * the type in the URL would be kept with it.
 */
const grants = () => app.sent.flatMap(({ url }) => url.split("grant_type=")[1] ?? []);
const askedOfHost = () => app.world.log.entries.filter(({ detail }) => detail === "unknownSessionToken");

/** Signed in, and two hours later still in use */
async function longInUse(arrange: (world: World) => void = () => {}) {
  app = await startApp({ signedIn: "cloud", arrange, screen: "vantrel_help" });
  ({ vrex } = await import("../../corvex-lib/corvex-vrex"));
  // Longer than the 60 s for which askIssuer reuses an answer and the 10 s in which a refused
  // token counts as too new. Sooner, a refusal would only be tried again.
  await app.wait(61);
  app.sandbox.connectivity.stopListening();
  orders.tokensExpire(app.world);
  // Removes the grants of the sign-in itself, so that later counts begin with the expiry.
  app.sent.length = 0;
  app.world.log.clear();
}

/**
 * Covers both layers that keepTokenFresh installs, the router's client and the cloud's. Each call
 * sends three new requests, and noCaching keeps the first two from being answered out of the
 * cache.
 */
const requests = () => [
  vrex.send("/router/GetWANStatus", {}, { noCaching: true }),
  vrex.send("/locale/GetTimeSettings", {}, { noCaching: true }),
  import("../../vrex-js/cloud-rest").then(({ cloud }) =>
    cloud.send("/device-service/rest/accounts/self/networks", "GET"),
  ),
];

test.each<[string, (world: World) => void]>([
  ["at home", () => {}],
  ["away from home", orders.phoneLeavesWifi],
])("a token that runs out %s is replaced once, and nothing fails", async (_, arrange) => {
  await longInUse(arrange);
  const { token } = app.credentials;
  const [status] = await app.finish(Promise.all(requests()));
  expect(status).toMatchObject({ output: { wanStatus: "Connected" } });
  // Three requests are refused with the same token, yet one question to the issuer serves them
  // all.
  expect(grants()).toEqual(["refresh_token"]);
  expect(app.credentials.token).not.toBe(token);
});

test("what is saved through the cloud at home is what the next read gives", async () => {
  await longInUse();
  const read = () => app.finish(vrex.send("/firewall/GetSinglePortForwardingRules"));
  await read();
  // From here the router at home refuses tokens, so judged sends the save through the cloud. The
  // last read must not bring back the list that was read before it.
  orders.routerTakes(app.world, { wan: 0, tokens: 90 });
  app.world.router.renewLine();
  await app.wait(1);
  const ports = { protocol: "TCP", internalPort: 80, externalPort: 80 } as const;
  const rule = { ...ports, isEnabled: true, internalServerIPAddress: "192.168.1.20", description: "Web" };
  await app.finish(vrex.send("/firewall/SetSinglePortForwardingRules", { rules: [rule] }));
  expect((await read()).output.rules).toEqual([rule]);
});

test("an iPhone's host is asked once for a new token, whatever fails until it comes", async () => {
  await longInUse((world) => {
    orders.phoneBecomes(world, { platform: "iPhone" });
    orders.hostRenews(world, { seconds: 5 });
  });
  // The new token is itself refused for 3 s. As it is younger than 10 s, isReplaced waits a second
  // and has the request sent again instead of asking the host once more.
  orders.tokensSpread(app.world, { seconds: 3 });
  const { token } = app.credentials;
  await app.finish(Promise.all([...requests(), ...requests()]));
  expect([askedOfHost().length, grants()]).toEqual([1, []]);
  expect(app.credentials.token).not.toBe(token);
});

test("a password that was changed meanwhile is sent once, whatever else fails", async () => {
  await longInUse();
  orders.accountGetsPassword(app.world, { password: "Another-2026!" });
  // The first round brings the refusal. ask then sets askedAt to infinity, so the answer does not
  // lapse, and the second round must add no grant.
  for (let time = 0; time < 2; time++) {
    const outcomes = await app.finish(Promise.allSettled([...requests(), ...requests()]));
    expect(new Set(outcomes.map(({ status }) => status))).toEqual(new Set(["rejected"]));
  }
  expect(grants()).toEqual(["refresh_token", "password"]);
});

test("a token that the cloud gives again, and still refuses, is asked about once a minute", async () => {
  app = await startApp({ signedIn: "cloud", away: true });
  await app.wait(61);
  const { token } = app.credentials;
  const { transport } = app.world;
  app.world.transport = async (target, request) => {
    const answer = await transport(target, request);
    const { pathname } = new URL(request.url);
    // The relay refuses whatever it is sent, while the token service's yes carries the old token.
    // Other paths make this false and keep their real answer.
    const body = pathname.startsWith("/VREX/")
      ? { result: "_ErrorUnknownSession" }
      : pathname.endsWith("/token") && { ...JSON.parse(answer.body), access_token: token };
    return body ? { ...answer, body: JSON.stringify(body) } : answer;
  };
  app.sent.length = 0;
  await app.wait(300);
  // 300 s at one question per 60 s make five. The bound on all requests below would catch a loop
  // that resends without pause.
  expect(grants().length).toBeLessThanOrEqual(5);
  expect(app.sent.length).toBeLessThan(100);
  expect([app.credentials.loginType, app.restarts]).toEqual(["cloud", 0]);
});

test("a refusal during a setup is acted on once that is over, without another try", async () => {
  const app = await startApp({ signedIn: "cloud" });
  await app.wait(61);
  const { globalEvent } = app.sandbox;
  globalEvent.emit("setupStarted");
  orders.accountGetsPassword(app.world, { password: "Another-2026!" });
  const { vrex } = await import("../../corvex-lib/corvex-vrex");
  await app.finish(vrex.send("/router/GetWANStatus", {}, { noCaching: true }).catch(() => {}));
  // The refusal is known by now, but askIssuer returns before it signs anybody out while a setup
  // runs.
  expect([app.credentials.loginType, app.restarts]).toEqual(["cloud", 0]);
  // Emptied after the refusal, so the check at the end sees only grants sent once the setup is
  // over.
  app.sent.length = 0;
  globalEvent.emit("setupFinished");
  await app.until(/combination is incorrect/, 150);
  expect(app.sent.filter(({ url }) => url.includes("grant_type"))).toEqual([]);
});

test("a wrong current password is sent once, though the cloud does not name the error", async () => {
  await longInUse();
  // This path matches carriesPassword, so the request bypasses withFreshToken. Otherwise a 401
  // could be taken for an expired token and the wrong password sent again.
  const action = "POST /user-service/rest/v2/accounts/self/passwordchanges";
  orders.answer(app.world, { action, result: "", status: 401, times: "always" });
  const { passwordChangeModel: model } = await import("../models/account/management");
  model.set("passwordChange", { currentPassword: "Wrong-2026!", newPassword: "Spinnaker-2027!" });
  await expect(app.finish(model.save())).rejects.toMatchObject({ kind: "refused" });
  expect(app.world.log.count(action)).toBe(1);
});

test.each([
  ["PENDING", "Your account has not been verified."],
  ["SECURITY_LOCK", "Your account was locked"],
])(
  "an account that is %s while the app is in use at home hears why it is signed out",
  async (status, reason) => {
    const app = await startApp({ signedIn: "cloud" });
    await app.wait(61);
    orders.accountBecomes(app.world, { status });
    // With the refresh token gone as well, no renewal can succeed. The test sends nothing itself:
    // the app's own requests must run into the refusal.
    orders.tokensExpire(app.world, { refreshToo: true });
    await app.until(() => app.path === "vantrel_login/login2");
    await app.sees(reason);
  },
);

test("a refusal is not explained away by a connection check that began before it", async () => {
  const app = await startApp({ signedIn: "cloud" });
  const { world, sandbox } = app;
  await app.wait(10);
  const question = "/nodes/setup/GetInternetConnectionStatus";
  world.staging.add(question, { delay: 3000, times: 1 });
  world.log.clear();
  sandbox.connectivity.iceMachine?.service.send("START");
  // The check must be under way before the password changes. Its answer, held back for 3 s, can
  // then arrive after the refusal and must not hide the message.
  await app.until(() => world.log.count(question) === 1);

  orders.accountGetsPassword(world, { password: "Changed-2026!" });
  void sandbox.sharedModels.devicelist?.refreshCache();
  await app.until(/combination is incorrect/, 30);
});
