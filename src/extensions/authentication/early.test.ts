/*
 * Runs the app against a simulated world whose cloud tokens come late or are refused for a while,
 * and checks that screens, saves and the sign-in outlast it. The tests arrange the world's answers
 * first and then use the app as its user would. Outcomes are read from the path, the login type,
 * the visible text and the count of restarts, where a restart beyond the test's own would betray a
 * lost sign-in.
 */
import { expect, test } from "vitest";
import { orders } from "../../../simulator/orders";
import type { World } from "../../../simulator/world";
import { type App, startApp } from "../../../testing/startApp";

const tokenRequest = "POST /authorization-service/oauth/v2/token";
const isLive = (app: App) => () => app.all(".homescreen.live").length > 0;

test.each([
  "vantrel_router_admin",
  "vantrel_network_security",
  "vantrel_prioritization",
  "vantrel_safe_browsing",
  "vantrel_local_network_settings",
  "vantrel_monitoring",
])("%s, opened before the account has its token, waits for it", async (screen) => {
  const app = await startApp({ signedIn: "cloud", scene: ["everyService", "motionQuiet"] });
  await app.wait(10);
  // Ordered only after the first sign-in is through, so that the delay falls on the token request
  // after the restart.
  orders.answer(app.world, { action: tokenRequest, delay: 3000 });
  await app.restart();
  await app.until(() => app.path === "vantrel_homescreen", 5);
  await app.open(screen);
  await app.wait(30);
  expect([app.path, app.restarts]).toEqual([screen, 1]);
  await app.seesNo(/could not be loaded|went wrong|unexpected error/);
});

test("away from home, where no way leads to the router yet, a save waits for the token too", async () => {
  const app = await startApp({ signedIn: "cloud", away: true });
  await app.wait(10);
  // Away from home a request without a token fails with ErrorLocalNoWifi, which isWithoutWay
  // recognises. It then waits up to 40 s for the first token, so 9 s are well within reach.
  orders.answer(app.world, { action: tokenRequest, delay: 9000 });
  await app.restart();
  await app.until(() => app.path === "vantrel_homescreen", 5);
  await app.open("vantrel_guest_access");
  await app.type("Wi-Fi Name", "Sea breeze");
  await app.tap("Save");
  await app.until("Saved");
  expect(app.world.router.settings.guestNetwork.radios[0]?.guestSSID).toBe("Sea breeze");
});

// isReplaced takes a refusal as premature while the token is younger than 10 s. 3 s lie within
// that time, 15 s beyond it.
test.each<[string, number, { away?: boolean }]>([
  ["at home", 3, {}],
  ["away from home", 3, { away: true }],
  ["at home", 15, {}],
])("%s a sign-in waits %i s until all of the cloud knows its token", async (_, seconds, where) => {
  const arrange = (world: World) => orders.tokensSpread(world, { seconds });
  const app = await startApp({ signedIn: "cloud", ...where, arrange, atOnce: true });
  await app.until(isLive(app), 60);
  expect([app.credentials.loginType, app.restarts]).toEqual(["cloud", 0]);
  expect(app.all("[role=alertdialog], [aria-modal]")).toEqual([]);
});

test("the list of networks calls none offline because the cloud's relay hears of a new token last", async () => {
  const app = await startApp({
    away: true,
    scene: "twoHomes",
    arrange: ({ staging }) =>
      staging.add("/core/IsAdminPasswordDefault", { result: "_ErrorUnknownSession", times: 3 }),
    screen: ["vantrel_login/login2", { loginType: "cloud" }],
  });
  await app.type("Email", "owner@example.com");
  await app.type("Password", "Harbour-2026!");
  await app.tap(/^Log in$/);
  await app.until("Offline Routers");
  await app.sees("Connected Routers (1)");
});

test.each(["/VREX/", "/user-service"])(
  "%s, which refuses every token for a while, signs nobody out",
  async (service) => {
    const app = await startApp({ signedIn: "cloud", away: true });
    const { transport } = app.world;
    app.world.transport = async (target, request) => {
      // The token service matches neither prefix and still says yes. That yes is what keeps the
      // user signed in, since a refusal from elsewhere is only a reason to ask.
      if (!new URL(request.url).pathname.startsWith(service)) return transport(target, request);
      const isRelay = service === "/VREX/";
      const body = isRelay ? { result: "_ErrorUnknownSession" } : { error: "INVALID_SESSION_TOKEN" };
      // The relay reports its refusal in the body of a 200, the user service by a 401. Both forms
      // must be recognised.
      return { status: isRelay ? 200 : 401, headers: {}, body: JSON.stringify(body) };
    };
    // Ten times the minute for which askIssuer keeps an answer, so the question can come up again
    // and again.
    await app.wait(600);
    expect([app.credentials.loginType, app.restarts]).toEqual(["cloud", 0]);
    await app.restart();
    await app.wait(60);
    expect([app.credentials.loginType, app.restarts]).toEqual(["cloud", 1]);
    app.world.transport = transport;
    await app.until("Harbour Home is Online", 60);
  },
);
