import { expect, test } from "vitest";
import { orders } from "../../../simulator/orders";
import type { Staged } from "../../../simulator/staging";
import { requestsOf } from "../../../testing/runMachine";
import { startApp } from "../../../testing/startApp";
import { freshSetupContext, type SetupContext } from "./setup/context";

const macAddress = "70:B3:D5:40:00:01";
const path = (name: string) => `/nodes/bluetooth/${name}`;

async function start(fields: Partial<SetupContext> = {}) {
  const app = await startApp({ scene: "newNodePluggedIn", signedIn: "local" });
  const context: SetupContext = { ...freshSetupContext(), device: { macAddress }, ...fields };
  const { Failure } = await import("../../vrex-js/failure");
  const refusal = (result?: string) => new Failure("refused", result ? { result } : {});
  const sent = (name: string) => requestsOf(app, path(name));
  return { app, context, refusal, sent, ...(await import("./vrexBluetoothHelper")) };
}

test.each([
  [false, [{ requestId: "bt-1" }, { macAddress }, { requestId: "bt-2" }]],
  [true, [{}, {}, {}]],
])("with Bluetooth2 %s the parent connects and disconnects", async (supportsBluetooth2, requests) => {
  const { app, context, connect, disconnect, sent } = await start({ supportsBluetooth2 });
  orders.service(app.world, { service: path("Bluetooth2"), on: supportsBluetooth2 });
  expect(await app.finish(connect(context))).toBe(true);
  expect(await app.finish(disconnect(context))).toBe(true);
  expect(["BTGetConnectResult", "BTRequestDisconnect", "BTGetDisconnectResult"].flatMap(sent)).toEqual(
    requests,
  );
  expect(app.world.router.radio.node).toBeUndefined();
});

test.each<[string, Staged, boolean, number, number]>([
  ["connect", { result: "ErrorBTNotConnected", times: 2 }, true, 3, 2],
  ["connect", { result: "OK", output: { isRunning: true }, times: "always" }, false, 6, 0],
  ["connect", { result: "OK", output: { isRunning: false } }, false, 1, 0],
  ["connect", { result: "ErrorBTUnsupportedMode" }, false, 1, 0],
  ["connect", { cut: "answer" }, true, 1, 0],
  ["disconnect", { result: "ErrorBTNotConnected" }, true, 1, 0],
  ["disconnect", { result: "ErrorInvalidBTRequestId" }, false, 1, 0],
  ["disconnect", { result: "OK", output: { status: "Connected" } }, false, 1, 0],
  ["disconnect", { result: "ErrorBTDisconnectRequestFailed", times: "always" }, false, 6, 0],
])(
  "%s whose result is %j gives %s after %i requests",
  async (operation, staged, outcome, requests, retries) => {
    const { app, context, connect, disconnect, sent } = await start();
    const name = operation === "connect" ? "Connect" : "Disconnect";
    orders.answer(app.world, { action: path(`BTGet${name}Result`), ...staged });
    expect(await app.finish((operation === "connect" ? connect : disconnect)(context))).toBe(outcome);
    expect(sent(`BTRequest${name}`)).toHaveLength(requests);
    expect(context.btConnectRetries + context.btDisconnectRetries).toBe(retries);
  },
);

test.each<[Staged, boolean, number]>([
  [{ result: "ErrorBTCentralAlreadyWorking" }, true, 2],
  [{ silent: true }, true, 2],
  [{ result: "ErrorBTUnsupportedMode" }, false, 1],
])("a connection whose request meets %j gives %s after %i requests", async (staged, outcome, requests) => {
  const { app, context, connect, sent } = await start();
  orders.answer(app.world, { action: path("BTRequestConnect"), ...staged });
  expect(await app.finish(connect(context))).toBe(outcome);
  expect(sent("BTRequestConnect")).toHaveLength(requests);
});

test.each([
  ["_ErrorNotReady", 3],
  ["ErrorBTCentralAlreadyWorking", 10],
  ["ErrorBTNotConnected", 6],
  ["_ErrorUnauthorized", 0],
  [undefined, 0],
])(
  "a step that keeps failing with %s is repeated %i times, then the node is given up",
  async (code, times) => {
    const { app, context, handleBluetoothError, refusal, sent } = await start({
      erroredChildren: [{ macAddress }],
    });
    let repeats = 0;
    while (await app.finish(handleBluetoothError(context, refusal(code)))) repeats++;
    expect(repeats).toBe(times);
    expect(context.device).toEqual({});
    expect(context).toMatchObject({ retries: 0, erroredChildren: [{ macAddress }] });
    expect(sent("BTRequestDisconnect")).toEqual([{ macAddress }]);
  },
);

test("a node that the parent cannot connect to again is given up", async () => {
  const { app, context, handleBluetoothError, refusal } = await start();
  orders.nodeMoves(app.world, { inReach: false });
  expect(await app.finish(handleBluetoothError(context, refusal("ErrorBTNotConnected")))).toBe(false);
  expect(context.erroredChildren).toEqual([{ macAddress }]);
});
