import { expect, test } from "vitest";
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

test("a parent is provisioned", async () => {
  const { app, setupHelper, ble, settle, node } = await start({ signedIn: "cloud" });
  const { serialNumber } = node.router.node;
  node.router.isCablePlugged = true;
  node.router.settings.unsecuredWiFiWarning = false;
  sessionStorage.setItem("masterSerial", serialNumber);
  setupHelper.setComm("bluetooth");
  ble.set({ address: node.macAddress });
  expect(await settle(setupHelper.startCloudProvisioning())).toEqual({ status: "success" });
  expect(app.world.cloud.networks.map(({ networkId }) => networkId)).toContain(node.router.networkId);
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
