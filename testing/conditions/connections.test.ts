/*
 * Checks how the app copes when the connection is poor, when a VPN takes over the phone's traffic,
 * and when the router or the line fails for a while. The tests change the simulated world through
 * `orders`, let time pass under `watch`, and then use `expectWell` to demand the dashboard with
 * the same kind of sign-in as before. The seeded table takes its user behaviour from `courses`,
 * and `comeBack` serves the single tests as well.
 */
import { expect, test } from "vitest";
import { orders } from "../../simulator/orders";
import { type App, startApp } from "../startApp";
import { watch } from "./truth";

type Login = "local" | "cloud";

async function expectWell(app: App, signedIn: Login): Promise<void> {
  expect(app.credentials.loginType).toBe(signedIn);
  expect(app.path).toBe("vantrel_homescreen");
  await app.sees("Harbour Home is Online");
}

/**
 * `begin` runs after 130 seconds of pause and before the resume, so the app finds the change
 * already made when it wakes.
 */
async function comeBack(app: App, begin: () => void): Promise<void> {
  app.world.phone.pause();
  await app.wait(130);
  begin();
  app.world.phone.resume();
}

/** What somebody does when the connection gets poor */
const courses = {
  async "a start"(app, begin) {
    begin();
    await app.restart();
  },
  // The phone leaves home first, so the restart happens away from the router and on the poor
  // connection at once.
  async "a start away"(app, begin) {
    app.world.phone.leave();
    begin();
    await app.restart();
  },
  "a return": comeBack,
  async "the dashboard in use"(app, begin) {
    await app.wait(30);
    begin();
  },
} satisfies Record<string, (app: App, begin: () => void) => Promise<void>>;

// Each seed loses other requests. Most of these once hid the dashboard for half a minute or more.
test.each<[keyof typeof courses, Login, seed: number]>([
  ["a start", "local", 2],
  ["a start", "local", 10],
  ["a start away", "cloud", 2],
  ["a start away", "cloud", 9],
  ["a return", "cloud", 1],
  ["a return", "local", 1],
  ["the dashboard in use", "cloud", 7],
  ["the dashboard in use", "cloud", 9],
  ["the dashboard in use", "local", 3],
  ["the dashboard in use", "local", 7],
])("a poor connection, %s, signed in through %s (seed %i)", async (course, signedIn, seed) => {
  const app = await startApp({ signedIn });
  await courses[course](app, () => orders.connectionIs(app.world, { isSlow: true, loses: 0.1, seed }));
  // The limit is 20 seconds instead of the usual 35: the 21st second in a row with the same false
  // message fails.
  await watch(app, 120, 20);
  orders.connectionIs(app.world);
  await watch(app, 30, 20);
  await expectWell(app, signedIn);
});

test.each(["Android", "iPhone"] as const)(
  "a VPN, the dashboard in use, signed in through cloud (%s): the app goes through the cloud, and comes back",
  async (platform) => {
    const app = await startApp({ signedIn: "cloud", platform });
    await app.wait(30);
    orders.phoneRoutes(app.world, { by: "vpn" });
    // With a limit of 0 a single second of a false message is enough to fail, so the change of
    // route must not show at all.
    await watch(app, 90, 0);
    expect(app.sandbox.connectivity.isLocal).toBe(false);
    await comeBack(app, () => orders.phoneRoutes(app.world, { by: "wifi" }));
    await watch(app, 30, 0);
    expect(app.sandbox.connectivity.isLocal).toBe(true);
    await expectWell(app, "cloud");
  },
);

test("a router that is silent for a while, signed in through cloud: the app comes back from the cloud by itself", async () => {
  const app = await startApp({ signedIn: "cloud" });
  await app.wait(30);
  orders.connectionIs(app.world, { to: "router", goneFor: 50 });
  // The comparison with false is strict, so an undefined value does not count as having left the
  // local connection.
  await app.until(() => app.sandbox.connectivity.isLocal === false, 60);
  await app.until(() => app.sandbox.connectivity.isLocal, 90);
  await expectWell(app, "cloud");
});

test("a silent router, a return, signed in through local: the message stays until it answers", async () => {
  const app = await startApp({ signedIn: "local" });
  await comeBack(app, () => orders.routerFallsSilent(app.world));
  await app.until("You aren't connected to Harbour Home", 65);
  // Emptied once the message is up, so the check below covers just the 90 seconds in which the app
  // must stay where it is.
  app.visited.length = 0;
  await app.wait(90);
  expect(app.visited).toEqual([]);
  orders.routerComesBack(app.world);
  await watch(app, 30, 20);
  await expectWell(app, "local");
});

test("a slow phone, a sign-in without internet: once the line is mended the dashboard opens", async () => {
  const app = await startApp({ hasSlowPhone: true, arrange: orders.internetDown });
  await app.open("vantrel_login/login2", { loginType: "local" });
  await app.wait(10);
  await app.type("Password", "Harbour-2026!");
  await app.tap("Log In");
  await app.until("Harbour Home has no internet connection");
  // Nothing is tapped after this wait, so the app has to notice the mended line by itself.
  await app.wait(30);
  orders.internetUp(app.world);
  await watch(app, 30);
  await expectWell(app, "local");
});
