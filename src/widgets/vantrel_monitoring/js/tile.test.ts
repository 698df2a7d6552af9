import { expect, test } from "vitest";
import { orders } from "../../../../simulator/orders";
import type { World } from "../../../../simulator/world";
import { startApp } from "../../../../testing/startApp";
import { requests, startMotion } from "./testing";

const tile = ".tile.vantrel_monitoring";

test("a router that cannot sense has no tile, and the motion service is not asked", async () => {
  const app = await startApp({ signedIn: "cloud" });
  await app.wait(5);
  expect([app.all(tile), requests(app, "/engines")]).toEqual([[], []]);
});

test.each([
  ["On", "sensing", () => {}],
  ["On · Needs attention", "offline", (world: World) => orders.deviceLeaves(world, { name: "Thermostat" })],
  ["On · Needs attention", "offline", (world: World) => orders.deviceLeaves(world, { name: "Office" })],
  ["Off", "issue", (world: World) => orders.engineStops(world)],
  ["Off", "stopped", (world: World) => orders.anotherPhoneWrites(world, { run: false })],
])("the tile says %s with the mark %s", async (text, mark, arrange) => {
  const app = await startMotion({ arrange });
  await app.wait(5);
  expect(app.texts(`${tile} .subtitle`)[0]).toMatch(new RegExp(`${text}$`));
  expect(document.querySelector(`${tile} .motionState`)?.classList).toContain(mark);
});

test("an engine that is still starting is read once more after 40 seconds", async () => {
  const app = await startMotion();
  await app.wait(5);
  await app.open("vantrel_wireless");
  orders.engineStops(app.world, { restarts: true });
  await app.back();
  await app.until(() => document.querySelector(".motionState.issue"), 5);
  await app.until(() => document.querySelector(".motionState.sensing"), 41);
});

test("a restart for a new time zone is followed while the dashboard is closed", async () => {
  const app = await startMotion();
  await app.wait(5);
  await app.open("vantrel_wireless");
  app.sent.length = 0;
  orders.engineStops(app.world, { restarts: true });
  app.sandbox.globalEvent.emit("fetchMotionRunningStatus");
  await app.wait(60);
  expect(requests(app, "/engineconfig")).toHaveLength(2);
});
