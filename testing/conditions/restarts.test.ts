/*
 * Checks that the app stays calm and truthful while the router restarts or updates, and while
 * reads or tokens are refused or slow. The first two tests follow a restart to its end or start
 * the app in the middle of one. The last one crosses conditions with courses: the condition is a
 * function of the world, which a course either hands to `startApp` or calls on a running app. In
 * each test `watch` then looks for messages that stay too long.
 */
import { expect, test } from "vitest";
import { orders } from "../../simulator/orders";
import type { World } from "../../simulator/world";
import { type App, startApp } from "../startApp";
import { watch } from "./truth";

type Login = "local" | "cloud";

/** What the user starts, watches and is told the end of */
const restarts = {
  async "a restart from the app"(app: App) {
    await app.open("vantrel_router_admin");
    await app.tap("Restart Network");
    await app.tap("Restart");
    await app.until("Restarted.", 200);
  },
  async "a firmware update"(app: App) {
    await app.until("Important update available.");
    await app.tap("Get it now");
    await app.until("Update Now");
    await app.tap("Update Now");
    await app.until("Firmware was updated.", 600);
  },
};

test.each<[keyof typeof restarts, Login]>([
  ["a restart from the app", "local"],
  ["a restart from the app", "cloud"],
  ["a firmware update", "local"],
  ["a firmware update", "cloud"],
])("a late line, %s, signed in through %s", async (restart, signedIn) => {
  const app = await startApp({ signedIn, scene: ["updateAvailable", "slowToStart"] });
  await restarts[restart](app);
  // The user has just been told that it is over, so the line must be up by now, although this
  // router gets it late.
  expect(app.world.router.isOnline).toBe(true);
  await app.back();
  // Cleared after the step back, which is a change of screen itself. From here on, any screen the
  // app opens by itself fails the test.
  app.visited.length = 0;
  await watch(app, 90);
  expect(app.visited).toEqual([]);
  expect(app.credentials.loginType).toBe(signedIn);
});

test.each(["Devices", "Parental Controls"])(
  "a start while the router still starts, and %s at once: what it refuses is told for a moment",
  async (tile) => {
    const app = await startApp({ signedIn: "cloud", scene: "slowToStart" });
    await app.wait(70);
    orders.routerRestarts(app.world);
    // The app starts 24 seconds after the router was told to restart, and the tile is tapped
    // without a wait, so that the request meets a router that is not ready.
    await app.wait(24);
    await app.restart();
    await app.tap(tile);
    await app.until("An unexpected error has occurred");
    // `watch` counts an unexpected error as false at any time, so the message may stay for 35
    // seconds at most. The screen must then show its real content.
    await watch(app, 90);
    await app.sees(/^(Connected Devices|Control a Device)/);
  },
);

const conditions = {
  "refused reads"(world: World) {
    orders.routerTakes(world, { wan: 0, reads: 40 });
    orders.routerRestarts(world, { seconds: 0 });
  },
  "slow reads"(world: World) {
    for (const action of ["/devicelist/GetDevices", "/nodes/setup/GetInternetConnectionStatus"])
      orders.answer(world, { action, delay: 13_000, times: "always" });
  },
  "slow tokens": (world: World) => orders.tokensSpread(world, { seconds: 40 }),
};

/**
 * Each course resolves to a started app. The first starts have the condition arranged from the
 * outset, while the other two sign in under good conditions and meet it later.
 */
const courses = {
  "a first start": (signedIn: Login, arrange: (world: World) => void) =>
    startApp({ signedIn, arrange, atOnce: true }),
  "a first start away": (signedIn: Login, arrange: (world: World) => void) =>
    startApp({ signedIn, arrange, atOnce: true, away: true }),
  async "a return"(signedIn: Login, begin: (world: World) => void) {
    const app = await startApp({ signedIn });
    app.world.phone.pause();
    await app.wait(130);
    begin(app.world);
    // The condition gets a second to take hold while the app is still paused.
    await app.wait(1);
    app.world.phone.resume();
    return app;
  },
  async "the dashboard in use"(signedIn: Login, begin: (world: World) => void) {
    const app = await startApp({ signedIn });
    begin(app.world);
    return app;
  },
};

test.each<[keyof typeof conditions, keyof typeof courses, Login]>([
  ["refused reads", "a first start", "local"],
  ["refused reads", "a first start", "cloud"],
  ["refused reads", "a return", "local"],
  ["refused reads", "a return", "cloud"],
  ["slow reads", "a first start", "local"],
  ["slow reads", "a first start", "cloud"],
  ["slow reads", "the dashboard in use", "local"],
  ["slow reads", "the dashboard in use", "cloud"],
  ["slow tokens", "a first start", "cloud"],
  ["slow tokens", "a first start away", "cloud"],
])("%s, %s, signed in through %s", async (condition, course, signedIn) => {
  const app = await courses[course](signedIn, conditions[condition]);
  await watch(app, 90);
  expect(app.credentials.loginType).toBe(signedIn);
  expect(app.path).toBe("vantrel_homescreen");
  await app.sees("Harbour Home is Online");
});
