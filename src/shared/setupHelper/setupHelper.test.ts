import { expect, test, vi } from "vitest";
import type { NewNode } from "../../../simulator/nodes/newNode";
import { orders } from "../../../simulator/orders";
import type { StartOptions } from "../../../testing/arrange";
import { requestsOf } from "../../../testing/runMachine";
import { startApp } from "../../../testing/startApp";

async function start(options: StartOptions = {}) {
  const app = await startApp({ scene: "newNodePluggedIn", signedIn: "local", ...options });
  const { setupHelper } = await import(".");
  const { ble } = await import("../bluetooth");
  const { shown } = await import("../../runtime/screens");
  async function settle(work: Promise<unknown>): Promise<unknown> {
    let outcome: { value: unknown } | undefined;
    const keep = (value: unknown) => {
      outcome = { value };
    };
    work.then(keep, keep);
    await app.until(() => outcome, 600);
    return outcome?.value;
  }
  return { app, setupHelper, ble, shown, settle, node: app.world.newNodes[0] as NewNode };
}

test.each(["vrex", "bluetooth"])("a child is joined over %s", async (transport) => {
  const { app, setupHelper, ble, settle, node } = await start();
  const output = { discovery: [{ rssi: -40 }, { address: node.macAddress }] };
  orders.answer(app.world, { action: "/nodes/bluetooth/BTGetScanResult", result: "OK", output });
  setupHelper.setComm(transport);
  if (transport === "bluetooth") ble.set({ address: node.macAddress });
  else expect(await settle(setupHelper.scan().then(setupHelper.connect))).toBeUndefined();
  const joined = new Promise<void>((done, fail) => setupHelper.startPlyvo(() => done()).then(done, fail));
  expect(await settle(joined)).toBeUndefined();
  await app.until(() => app.world.router.devices.find(node.deviceID));
  expect(JSON.parse(localStorage.getItem("setup:state") ?? "")).toMatchObject({
    stage: 1,
    opts: { uuid: node.deviceID },
  });
  for (const secret of [node.pin, app.world.router.plyvo.setupAP])
    expect(app.log.join()).not.toContain(secret);
});

test("a join that hangs is handed to the caller after its time limit", async () => {
  const { setupHelper, settle } = await start({
    arrange: (world) => orders.joinGoes(world, { hangsIn: "ConnectivityOptimization" }),
  });
  await settle(setupHelper.scan().then(setupHelper.connect));
  expect(await settle(new Promise((done) => void setupHelper.startPlyvo(done)))).toBeTypeOf("number");
});

test("HTTP status 500 is repeated three times, 5 s apart, and a success starts the count again", async () => {
  const { app, setupHelper, settle } = await start();
  const { vrex } = await import("../../corvex-lib/corvex-vrex");
  const { Failure } = await import("../../vrex-js/failure");
  const send = vrex.send.bind(vrex) as (...args: unknown[]) => Promise<never>;
  let statuses: number[] = [];
  let times: number[] = [];
  vi.spyOn(vrex, "send").mockImplementation((action, ...rest) => {
    if (action !== "/core/IsServiceSupported") return send(action, ...rest);
    times.push(Date.now());
    const status = statuses.shift();
    return status ? Promise.reject(new Failure("lost", { status })) : send(action, ...rest);
  });
  async function askAfter(...failures: number[]) {
    [statuses, times] = [failures, []];
    const asked = setupHelper.isServiceSupported("/vrex/core/Core");
    const outcome = await settle(
      asked.then(
        () => "answered",
        () => "failed",
      ),
    );
    return [outcome, times.map((time) => Math.round((time - (times[0] ?? 0)) / 1000))];
  }
  expect(await askAfter(500, 500)).toEqual(["answered", [0, 5, 10]]);
  expect(await askAfter(500, 500, 500, 500)).toEqual(["failed", [0, 5, 10, 15]]);
  expect(await askAfter(500, 500, 500)).toEqual(["answered", [0, 5, 10, 15]]);
  expect(await askAfter(503)).toEqual(["failed", [0]]);
  expect(app.errors).toEqual([]);
});

const status = "/nodes/plyvo/GetSlaveSetupStatus";

/** A child that the parent's radio is connected to, and how its join ends: a failure, "joined" or "handed over" */
async function connected(arrange: NonNullable<StartOptions["arrange"]>) {
  const started = await start({ arrange });
  const { setupHelper, settle } = started;
  await settle(setupHelper.scan().then(setupHelper.connect));
  const join = () =>
    new Promise(
      (done) => void setupHelper.startPlyvo(() => done("handed over")).then(() => done("joined"), done),
    );
  return { ...started, join };
}

test("a failed onboarding is tried once more", async () => {
  const { app, settle, join } = await connected((world) =>
    orders.joinGoes(world, { failsIn: "Onboarding", idleAfter: 8 }),
  );
  expect(await settle(join())).toMatch(/joined|handed over/);
  expect(requestsOf(app, "/nodes/plyvo/StartPlyvoServer")).toHaveLength(2);
});

test.each([
  ["Idle", "NotStarted"],
  ["SomethingNew", "Running"],
])("a child that stays %s leads to the start-over screen", async (slaveSetupState, slaveSetupProgress) => {
  const output = { slaveSetupState, slaveSetupProgress };
  const { app, join } = await connected((world) =>
    orders.answer(world, { action: status, result: "OK", output, times: 1000 }),
  );
  void join();
  await app.until("Can we start over?");
});

test.each([
  ["/nodes/plyvo/BTRequestStartPlyvoClient", "_startPlyvo failure", 4],
  [status, "_monitorPlyvo failure", 6],
])(
  "when %s keeps failing the join ends in %s, and its reports hold no secret",
  async (action, failure, tries) => {
    const { app, settle, join, node } = await connected((world) =>
      orders.answer(world, { action, result: "ErrorNobodyKnows", times: 1000 }),
    );
    const reports = vi.spyOn(app.sandbox.mintReport, "logEvent");
    expect(await settle(join())).toMatchObject({ status: failure });
    expect([requestsOf(app, action).length, sessionStorage.getItem("plyvo running")]).toEqual([tries, null]);
    const readable = JSON.stringify(reports.mock.calls) + app.log.join();
    expect(readable).toContain("N2N: BT Start Client");
    for (const secret of [node.pin, app.world.router.plyvo.setupAP]) expect(readable).not.toContain(secret);
  },
);

test("a restarting child is looked for although a read of the device list fails", async () => {
  const { app, settle, join } = await connected((world) =>
    orders.answer(world, { action: status, result: "ErrorBTConnectionLost" }),
  );
  const ended = join();
  await app.until(() => requestsOf(app, status).length > 0);
  const { deviceManager } = await import("../../corvex-lib/device-manager");
  await app.wait(44);
  const read = vi.spyOn(deviceManager, "getDevices").mockRejectedValue(new Error("no answer"));
  await app.wait(5);
  read.mockRestore();
  expect(await settle(ended)).toBe("handed over");
});

test("a reset ends a join that is being prepared", async () => {
  const { app, setupHelper, join } = await connected(() => {});
  void join();
  await app.wait(5);
  setupHelper.reset();
  await app.wait(120);
  expect(requestsOf(app, "/nodes/plyvo/StartPlyvoServer")).toEqual([]);
  expect([sessionStorage.getItem("plyvo running"), localStorage.getItem("setup:state")]).toEqual([
    null,
    null,
  ]);
});

test("the phone's link that drops during onboarding is no restart of the child", async () => {
  const { app, setupHelper, ble, node } = await start({
    arrange: (world) => orders.answer(world, { action: status, cut: "answer", times: 3 }),
  });
  setupHelper.setComm("bluetooth");
  ble.set({ address: node.macAddress });
  void setupHelper.startPlyvo(() => {});
  await app.until(() => ble.get("slaveSetupState") || ble.get("isChildNodeRestarting"));
  expect(ble.get("isChildNodeRestarting")).toBe(false);
});

test("connecting ends after one round of the list when no node answers", async () => {
  const { app, setupHelper, settle } = await start();
  await settle(setupHelper.scan());
  orders.nodeIsUnplugged(app.world);
  expect(await settle(setupHelper.connect())).toMatchObject({ error: "no node answers" });
  expect([requestsOf(app, "/nodes/bluetooth/BTRequestConnect").length, setupHelper.isActive()]).toEqual([
    1,
    false,
  ]);
});

test.each([
  ["ErrorBTDataNotReady", true, 1, 2],
  ["ErrorBTRequestFailed", true, 2, 2],
  ["ErrorCloudProvisionAlreadyRunning", false, 1, 1],
  ["ErrorNobodyKnows", false, 1, 1],
])("a scan whose result is %s gives %s", async (result, outcome, requests, queries) => {
  const action = "/nodes/bluetooth/BTGetScanResult";
  const { app, setupHelper, settle } = await start({
    arrange: (world) => orders.answer(world, { action, result }),
  });
  expect(await settle(setupHelper.scan())).toBe(outcome);
  expect([
    requestsOf(app, "/nodes/bluetooth/BTRequestScanUnconfigured").length,
    requestsOf(app, action).length,
  ]).toEqual([requests, queries]);
});

test.each([
  [undefined, "success"],
  ["expired", "success"],
  ["invalid", "failure"],
] as const)("a parent whose first provision is %s ends in %s", async (first, status) => {
  const { app, setupHelper, ble, settle, node } = await start({ signedIn: "cloud" });
  if (first) orders.provisionGoes(app.world, { status: first });
  const { serialNumber } = node.router.node;
  node.router.isCablePlugged = true;
  node.router.settings.unsecuredWiFiWarning = false;
  sessionStorage.setItem("masterSerial", serialNumber);
  setupHelper.setComm("bluetooth");
  ble.set({ address: node.macAddress });
  expect(await settle(setupHelper.startCloudProvisioning())).toMatchObject({ status });
  const isLinked = app.world.cloud.networks.some(({ networkId }) => networkId === node.router.networkId);
  expect(isLinked).toBe(status === "success");
});

test("the last change of a burst is stored, unless a reset follows it", async () => {
  const { app } = await start();
  const { setupState } = await import("../setupState");
  setupState.record();
  for (const path of ["searchNode", "nodeLocation"]) setupState.set({ path });
  await app.wait(1);
  expect(localStorage.getItem("setup:state")).toContain("nodeLocation");
  for (const path of ["searchNode", "nodeLocation"]) setupState.set({ path });
  setupState.reset();
  await app.wait(1);
  expect(localStorage.getItem("setup:state")).toBeNull();
});
