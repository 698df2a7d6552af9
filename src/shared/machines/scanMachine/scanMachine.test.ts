import { expect, test } from "vitest";
import { orders } from "../../../../simulator/orders";
import type { World } from "../../../../simulator/world";
import { funnelOf, runMachine } from "../../../../testing/runMachine";
import { startApp } from "../../../../testing/startApp";
import type { SetupContext, SetupDevice } from "../setup/context";

const numbers = (nodes: SetupDevice[]) => nodes.map(({ macAddress }) => Number(macAddress?.slice(-2)));
const third = (world: World, kind = {}) => orders.nodeIsUnpacked(world, { isPluggedIn: true, ...kind });

async function scan(arrange?: (world: World) => unknown, fields?: Partial<SetupContext>) {
  const app = await startApp({
    scene: "newHomePluggedIn",
    arrange(world) {
      world.phone.bluetooth.status = "authorized";
      arrange?.(world);
    },
  });
  const { scanMachine } = await import(".");
  const found: true[] = [];
  app.sandbox.globalEvent.on("FOUNDCHILD", () => found.push(true));
  const asked = (node: number) =>
    app.world.log.entries
      .filter(({ to, what }) => to === "bluetooth" && what.startsWith(`47A1C000400${node} /nodes`))
      .map(({ what }) => what.split("/").pop());
  return { app, scanMachine, found, asked, ...(await runMachine(app, scanMachine, fields)) };
}

test.each(["Android", "iPhone"] as const)(
  "%s: the node that advertises WAN is the parent",
  async (platform) => {
    const { context, end, seconds, asked, found } = await scan((world) => {
      orders.phoneBecomes(world, { platform });
      third(world);
    });
    expect(await end()).toBe("FINISHED");
    expect(seconds()).toBe(6);
    expect(context.device).toMatchObject({ serialNumber: "47A1C0004001", modelNumber: "QX300" });
    expect(context.parent).toBe(context.device);
    expect(context).toMatchObject({ childCount: 2, hasScanned: true, forceNoAutoOnboarding: false });
    expect([asked(1), asked(2), found]).toEqual([["GetVersionInfo", "GetSerialNumber"], [], []]);
  },
);

test("without an advertised WAN every node is asked, and the one with the cable is the parent", async () => {
  const { app, context, end, asked, found } = await scan((world) => {
    third(world, { modelNumber: "TR410" });
    orders.lineIs(world, { kind: "PPPoE" });
    orders.cablesAre(world, { node: 1, count: 0 });
    orders.cablesAre(world, { node: 3, count: 1 });
  });
  await end();
  expect(context.parent).toMatchObject({ isChild: false, isArdentMesh: true, detectedWANType: "PPPoE" });
  expect([numbers([context.device]), numbers(context.children), found]).toEqual([[3], [1, 2], [true]]);
  expect(context.children.map(({ isChild }) => isChild)).toEqual([true, true]);
  expect(asked(2).join()).toBe(
    "GetInternetConnectionStatus,GetWANDetectionStatus,GetMACAddress,GetVersionInfo,GetSerialNumber,BTSelfDisconnect",
  );
  expect(app.world.newNodes.filter(({ peripheral }) => peripheral.central)).toEqual([]);
});

test("a failed request ends the questions to that node only", async () => {
  const { context, end, asked } = await scan((world) => {
    orders.modemHangs(world);
    orders.answer(world, { action: "/nodes/setup/GetMACAddress", result: "_ErrorUnexpected" });
  });
  await end();
  expect([asked(1).at(-1), asked(2).at(-1)]).toEqual(["GetMACAddress", "BTSelfDisconnect"]);
  expect(numbers([context.device])).toEqual([1]);
});

test.each([
  ["no cable", "errorNoCables", { node: 1, count: 0 }, false],
  ["two nodes online", "errorTooManyCables", { node: 2, count: 1 }, false],
  ["two nodes on a dead line", "errorTooManyCables", { node: 2, count: 1 }, true],
] as const)("%s: the user rewires and scans again", async (_case, state, cables, isDead) => {
  const { app, scanMachine, context, reaches, end } = await scan((world) => {
    orders.cablesAre(world, cables);
    world.clock.advance(5000);
    if (isDead) orders.lineIs(world, { kind: "dead" });
  });
  await reaches(state);
  orders.cablesAre(app.world, { node: 1, count: 0 });
  orders.cablesAre(app.world, { node: 2, count: 1 });
  scanMachine.send("NEXT");
  await end();
  expect([numbers([context.device]), numbers(context.children)]).toEqual([[2], [1]]);
});

test("a scan for children passes over a parent-only node and the parent itself", async () => {
  const { context, end, asked } = await scan(
    (world) => {
      orders.cablesAre(world, { node: 1, count: 0 });
      third(world, { modeLimitation: 8 });
    },
    { isChild: true, parent: { macAddress: "70:B3:D5:40:00:01" } },
  );
  await end();
  expect([numbers([context.device]), numbers(context.children)]).toEqual([[2], [2]]);
  expect([asked(2)[0], asked(3)]).toEqual(["GetMACAddress", []]);
});

test("a quick scan only counts, and notices an older node", async () => {
  const { context, end, asked } = await scan((world) => third(world, { isOlder: true }), {
    doQuickScan: true,
  });
  await end();
  expect(context).toMatchObject({ childCount: 3, forceNoAutoOnboarding: true });
  expect(asked(1)).toEqual([]);
});

test.each([
  [
    "no node has power",
    "FINISHED",
    10,
    (world: World) => [1, 2].map((node) => orders.nodeIsUnplugged(world, { node })),
  ],
  [
    "the phone has no central",
    "FINISHED",
    0,
    (world: World) => world.phone.faults.set("BluetoothLePlugin", "missing"),
  ],
  ["the scan fails", "ERROR", 0, orders.scanFails],
])("when %s the run ends without a device", async (_case, event, after, arrange) => {
  const { app, context, end, seconds } = await scan(arrange, { device: { macAddress: "of an earlier run" } });
  expect([await end(), seconds(), context.device]).toEqual([event, after, {}]);
  await app.wait(1);
  expect(funnelOf(app).includes("Scan: NOT FOUND")).toBe(event === "FINISHED");
});
