/*
 * Checks the motion tile on the dashboard: when it appears, which state it tells and when it reads
 * that state again. Conditions are set up in the simulated world, either before the app starts or
 * while another screen is open. The results are read from the tile itself or from the requests
 * that the app has sent.
 */
import { expect, test } from "vitest";
import { orders } from "../../../../simulator/orders";
import type { World } from "../../../../simulator/world";
import type { StartOptions } from "../../../../testing/arrange";
import { startApp } from "../../../../testing/startApp";
import { enginesPath, requests, startMotion } from "./testing";

const tile = ".tile.vantrel_monitoring";
/**
 * Answers every read of the engine list alike, so that a repeated read cannot succeed and reveal a
 * state.
 */
const stageList = (world: World, answer: object) =>
  orders.answer(world, { action: `GET ${enginesPath}`, times: "always", ...answer });

test("a router that cannot sense has no tile, and the motion service is not asked", async () => {
  const app = await startApp({ signedIn: "cloud" });
  await app.wait(5);
  expect([app.all(tile), requests(app, "/engines")]).toEqual([[], []]);
});

test.each([
  ["On", "sensing", () => {}],
  ["On", "offline", (world: World) => orders.deviceLeaves(world, { name: "Thermostat" })],
  ["On", "offline", (world: World) => orders.deviceLeaves(world, { name: "Office" })],
  ["Off", "issue", (world: World) => orders.engineStops(world)],
  ["Off", "stopped", (world: World) => orders.anotherPhoneWrites(world, { run: false })],
])("the tile says %s with the mark %s", async (text, mark, arrange) => {
  const app = await startMotion({ arrange });
  await app.wait(5);
  // Only the end of the subtitle has to match.
  expect(app.texts(`${tile} .subtitle`)[0]).toMatch(new RegExp(`${text}$`));
  expect(document.querySelector(`${tile} .motionState`)?.classList).toContain(mark);
});

// An empty list means that the tile has no subtitle at all. The slow answer takes longer than the
// 5 seconds waited.
test.each([
  ["with the router's password", { signedIn: "local" }, []],
  ["while the service is slow", { arrange: (world) => stageList(world, { delay: 20_000 }) }, []],
  ["when the service fails", { arrange: (world) => stageList(world, { result: "DOWN", status: 500 }) }, []],
  ["once the network is known to have no engine", { scene: "motionUnused" }, ["Off"]],
] satisfies [string, StartOptions, string[]][])(
  "%s the tile tells no state but a known one",
  async (_, options, state) => {
    const app = await startMotion(options);
    await app.wait(5);
    expect(app.texts(`${tile} .subtitle`)).toEqual(state);
  },
);

test("an engine that is still starting is read once more after 40 seconds", async () => {
  const app = await startMotion();
  await app.wait(5);
  await app.open("vantrel_wireless");
  orders.engineStops(app.world, { restarts: true });
  await app.back();
  await app.until(() => document.querySelector(".motionState.issue"), 5);
  // One second more than the 40 after which the state is read again.
  await app.until(() => document.querySelector(".motionState.sensing"), 41);
});

test("a restart for a new time zone is followed while the dashboard is closed", async () => {
  const app = await startMotion();
  await app.wait(5);
  await app.open("vantrel_wireless");
  // Forgets the requests made so far, so that the count below covers only those after the restart.
  app.sent.length = 0;
  orders.engineStops(app.world, { restarts: true });
  app.sandbox.globalEvent.emit("fetchMotionRunningStatus");
  // Leaves room for the repeated read after 40 seconds.
  await app.wait(60);
  expect(requests(app, "/engineconfig")).toHaveLength(2);
});
