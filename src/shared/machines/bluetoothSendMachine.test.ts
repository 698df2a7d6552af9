/*
 * Runs the Bluetooth sender against a simulated home with two new nodes, from the bytes written to
 * a peripheral up to the fields copied onto the device record. The tests stage what a node answers
 * through `orders`, start requests with `send`, and let `app.finish` drive them until they settle.
 * What happened is then read from the settled promise, the record, the world's log or the
 * peripheral's link.
 */
import { expect, test, vi } from "vitest";
import type { NewNode } from "../../../simulator/nodes/newNode";
import { orders } from "../../../simulator/orders";
import { startApp } from "../../../testing/startApp";
import type { SetupDevice } from "./setup/context";

const admin = { auth: "admin" } as const;

/**
 * The record starts with an address alone, so whatever else a test finds on it was copied there by
 * `send`.
 */
async function start() {
  const app = await startApp({ scene: "newHomePluggedIn" });
  const { world } = app;
  world.phone.bluetooth.status = "authorized";
  const [node, other] = world.newNodes as [NewNode, NewNode];
  const device: SetupDevice = { address: node.macAddress };
  return { app, world, node, other, device, ...(await import("./bluetoothSendMachine")) };
}

test("a request travels behind its length in pieces of 20 bytes, and its answer lands on the record", async () => {
  const { app, world, node, device, send } = await start();
  await app.finish(send(device, "/nodes/setup/GetSerialNumber", admin));
  expect(world.log.entries.filter(({ to }) => to === "bluetooth")).toHaveLength(1);
  // Set after the first request, so that the recorded pieces belong to the second alone.
  const write = vi.spyOn(node.peripheral, "write");
  await app.finish(
    send(device, "/nodes/setup/StartCloudProvisioning", { ...admin, payload: { provisionId: "é" } }),
  );

  const pieces = write.mock.calls.map(([piece]) => piece);
  const bytes = Buffer.concat(pieces);
  expect(Math.max(...pieces.map(({ length }) => length))).toBe(20);
  // The length is two bytes, big-endian, and does not count itself: a request of 300 bytes is
  // written as 302.
  expect(bytes.readUInt16BE()).toBe(bytes.length - 2);
  // The "é" takes two bytes in UTF-8, so a length counted in characters would be one too small.
  expect(bytes.subarray(2).toString().split("\r\n")).toEqual([
    "Host:www.vantrel.example",
    "X-VREX-Action:http://vantrel.example/vrex/nodes/setup/StartCloudProvisioning",
    "Content-Type:application/json; charset=utf-8",
    "X-VREX-Authorization:Basic YWRtaW46dmV4b3I=",
    "",
    '{"provisionId":"é"}',
  ]);
  // This came with the first answer. The second request went out on the same record and leaves it
  // in place.
  expect(device.serialNumber).toBe(node.serialNumber);
  expect(app.log.join()).not.toMatch(/vexor|YWRtaW46dmV4b3I/);
});

test("requests made at once take turns, and one to another node closes the link before it", async () => {
  const { app, node, other, device, send, closeBluetoothConnection } = await start();
  const second: SetupDevice = { address: other.macAddress };
  // Both calls are made before either has an answer, so it is the sender's queue that puts them in
  // order.
  await app.finish(
    Promise.all([device, second].map((to) => send(to, "/nodes/setup/GetSerialNumber", admin))),
  );
  expect([device.serialNumber, second.serialNumber]).toEqual([node.serialNumber, other.serialNumber]);
  // Linking to the second node has closed the first link, and the second stays open for further
  // requests.
  expect([node, other].map(({ peripheral }) => Boolean(peripheral.central))).toEqual([false, true]);
  await app.finish(closeBluetoothConnection());
  expect(other.peripheral.central).toBeUndefined();
});

// Each row holds a name, what the node does and what the read comes to. A link that drops once is
// made good by another try, while a refusal ends the read at once, though it is not staged as
// "always".
test.each([
  ["a link that drops once", { cut: "answer" }, { result: "OK" }],
  ["a link that always drops", { cut: "request", times: "always" }, { result: "ErrorBTNotConnected" }],
  ["silence", { silent: true, times: "always" }, { error: "timeout" }],
  ["an answer after the limit", { delay: 16_000 }, { result: "OK" }],
  ["a refusal", { result: "_ErrorNotReady" }, { result: "_ErrorNotReady" }],
  ["a malformed answer", { result: "OK", output: { pin: 7 }, times: "always" }, { kind: "lost" }],
] as const)("a read that meets %s", async (_case, staged, outcome) => {
  const { app, world, node, device, send } = await start();
  const action = "/nodes/plyvo/GetPlyvoPIN";
  orders.answer(world, { action, ...staged });
  // A failure is turned into a value, so that one comparison serves answers and failures alike.
  const answer = await app.finish(send(device, action).catch((failure: unknown) => failure));
  expect(answer).toMatchObject(outcome);
  // Only an accepted answer reaches the record. The malformed one fails its check first, so the 7
  // is never copied.
  expect(device.pin).toBe("result" in outcome && outcome.result === "OK" ? node.pin : undefined);
});

test("a read is repeated until the line is up, and fails with the last answer if it never is", async () => {
  const { app, world, device, send } = await start();
  const read = () =>
    send(device, "/nodes/setup/GetInternetConnectionStatus", {
      ...admin,
      maxRetries: 10,
      retryDelay: 3000,
      requiredResponse: { connectionStatus: "InternetConnected" },
    });
  orders.modemHangs(world);
  // The failure carries the last answer, so a caller can still tell what the node said about the
  // line.
  await expect(app.finish(read())).rejects.toMatchObject({
    output: { connectionStatus: "NoInternetConnection" },
  });
  orders.modemRestarts(world);
  await app.finish(read());
  expect(device.connectionStatus).toBe("InternetConnected");
});

test("the password goes along where a node refuses a request without it, and only there", async () => {
  const { app, world, device, send } = await start();
  const action = "/nodes/setup/GetDeviceID";
  await app.finish(send(device, action));
  orders.answer(world, { action, result: "_ErrorUnauthorized" });
  await app.finish(send(device, action));
  const sent = world.log.entries.filter(({ to }) => to === "bluetooth");
  // The first send needs one unsigned request. The second is refused unsigned and repeated with
  // the password within the same turn, which makes three entries.
  expect(sent.map(({ detail }) => detail)).toEqual([false, false, true].map((isSigned) => ({ isSigned })));
});

test("closing the connection ends a request that is being repeated", async () => {
  const { app, node, device, send, closeBluetoothConnection } = await start();
  // Sixty retries, three seconds apart, would go on for about three minutes if nothing ended them.
  const settings = { ...admin, maxRetries: 60, retryDelay: 3000, rejectResponse: { wanStatus: "Connected" } };
  // The handler is attached at once, because the rejection comes before the test awaits the
  // outcome.
  const outcome = send(device, "/nodes/setup/GetWANDetectionStatus", settings).catch(
    (failure: unknown) => failure,
  );
  await app.wait(5);
  void closeBluetoothConnection();
  expect(await app.finish(outcome, 5)).toMatchObject({ result: "ErrorBTNotConnected" });
  expect(node.peripheral.central).toBeUndefined();
});
