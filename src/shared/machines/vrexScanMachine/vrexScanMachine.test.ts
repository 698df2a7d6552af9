import { expect, test } from "vitest";
import { orders } from "../../../../simulator/orders";
import type { Staged } from "../../../../simulator/staging";
import type { World } from "../../../../simulator/world";
import { requestsOf, runMachine } from "../../../../testing/runMachine";
import { startApp } from "../../../../testing/startApp";
import type { SetupContext } from "../setup/context";

const mac = (node: number) => `70:B3:D5:40:00:0${node}`;
const scanRequest = "/nodes/bluetooth/BTRequestScanUnconfigured";
const scanResult = "/nodes/bluetooth/BTGetScanResult";
const versionResult = "/nodes/btplyvo/BTGetVersionInfoResult";

async function scan(fields: Partial<SetupContext>, arrange?: (world: World) => unknown) {
  const app = await startApp({
    scene: "newNodePluggedIn",
    signedIn: "local",
    arrange: (world) => arrange?.(world),
  });
  const { vrexScanMachine } = await import(".");
  return {
    app,
    ...(await runMachine(app, vrexScanMachine, { isChild: true, simpleSetup: true, ...fields })),
  };
}

test.each([true, false])(
  "a simple scan lists the new nodes and connects to none (Bluetooth2: %s)",
  async (on) => {
    const { app, context, end } = await scan(
      { children: [{ macAddress: mac(1) }], isWakingUp: true },
      (world) => {
        orders.service(world, { service: "/nodes/bluetooth/Bluetooth2", on });
        for (const kind of [{ modeLimitation: 8 }, { modeLimitation: 8, isOlder: true }, {}, {}] as const) {
          orders.nodeIsUnpacked(world, { isPluggedIn: true, ...kind });
        }
      },
    );
    expect(await end()).toBe("FINISHED");
    expect(context.children.map(({ macAddress }) => macAddress)).toEqual([1, 4, 5].map(mac));
    expect(context.device).toMatchObject({ address: mac(4), isChild: true });
    expect(requestsOf(app, scanResult)).toEqual([on ? {} : { requestId: "bt-1" }]);
    expect(app.world.router.radio.node).toBeUndefined();
  },
);

test("a parent that may still be starting is given three minutes", async () => {
  const { reaches, seconds } = await scan({ simpleSetup: false, isWakingUp: true });
  await reaches("waitForScanResult");
  expect(seconds()).toBe(180);
});

test.each<[string, Staged, string]>([
  [scanRequest, { result: "ErrorBTCentralAlreadyWorking", times: "always" }, "ERROR"],
  [scanRequest, { silent: true }, "FINISHED"],
  [scanResult, { result: "ErrorBTRequestFailed", times: "always" }, "ERROR"],
  [scanResult, { result: "OK", output: {} }, "FINISHED"],
  [scanResult, { delay: 21_000, times: "always" }, "FINISHED"],
])("%s with %j ends in %s without a node", async (action, staged, event) => {
  const { app, context, end } = await scan({}, (world) => orders.answer(world, { action, ...staged }));
  expect(await end()).toBe(event);
  await app.wait(30);
  expect([context.device, context.children]).toEqual([{}, []]);
});

test.each<[string, Staged]>([
  [scanRequest, { cut: "answer" }],
  [scanRequest, { result: "_ErrorNotReady" }],
  [scanResult, { result: "ErrorBTDataNotReady" }],
  [scanResult, { result: "OK", output: { discovery: [{ rssi: -40 }, { address: mac(1) }] } }],
])("after %s with %j the node is found", async (action, staged) => {
  const { context, end } = await scan({}, (world) => orders.answer(world, { action, ...staged }));
  expect(await end()).toBe("FINISHED");
  expect(context.children).toMatchObject([{ address: mac(1), macAddress: mac(1) }]);
});

test("a node that is chosen already is connected without a scan, and tells its model", async () => {
  const { app, context, end } = await scan({ device: { macAddress: mac(1), isChild: true } }, (world) =>
    orders.answer(world, { action: versionResult, result: "OK", output: { isRunning: true }, times: 3 }),
  );
  await end();
  expect(context.device).toMatchObject({ address: mac(1), modelNumber: "QX300" });
  expect(requestsOf(app, scanRequest)).toEqual([]);
});

test("a node whose version never comes is given up after 15 reads", async () => {
  const device = { macAddress: mac(1), isChild: true };
  const { app, context, end } = await scan({ device }, (world) =>
    orders.answer(world, {
      action: versionResult,
      result: "OK",
      output: { isRunning: true },
      times: "always",
    }),
  );
  expect(await end()).toBe("FINISHED");
  expect([context.device, context.erroredChildren]).toEqual([{}, [device]]);
  expect(requestsOf(app, versionResult)).toHaveLength(15);
  expect(app.world.router.radio.node).toBeUndefined();
});
