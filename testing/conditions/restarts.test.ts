import { expect, test } from "vitest";
import type { StartOptions } from "../arrange";
import { type App, startApp } from "../startApp";
import { watch } from "./truth";

type Login = NonNullable<StartOptions["signedIn"]>;

/** From the app: the user watches it and is told of its end. */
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
])("%s ends when the late line is there, signed in through %s", async (restart, signedIn) => {
  const app = await startApp({ signedIn, scene: ["updateAvailable", "slowToStart"] });
  await restarts[restart](app);
  expect(app.world.router.isOnline).toBe(true);
  await app.back();
  app.visited.length = 0;
  await watch(app, 90);
  expect(app.visited).toEqual([]);
  expect(app.credentials.loginType).toBe(signedIn);
});
