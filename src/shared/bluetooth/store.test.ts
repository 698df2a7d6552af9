/*
 * Runs the Bluetooth setup store in a started app with a simulated new node. The tests check which
 * screens it asks for, what a reset keeps, how failed requests end and what its tracking record
 * gathers. `start` prepares each of them and returns the list of opened screens, which most
 * expectations read, and `show`, which sets the screen that the store believes to be on display.
 */
import { expect, test } from "vitest";
import { orders } from "../../../simulator/orders";
import { startApp } from "../../../testing/startApp";

const address = "70:B3:D5:40:00:01";

async function start() {
  const app = await startApp({ scene: "newNodePluggedIn", signedIn: "local" });
  // Loaded only after `startApp` has finished, because a static import would run these modules
  // before the app is there.
  const { ble } = await import(".");
  const { shown } = await import("../../runtime/screens");
  const opened: string[] = [];
  app.sandbox.globalEvent.off("navigate");
  // The common prefix is cut off: `vantrel_nodes_setup/nodeBlink` is noted as `nodeBlink`.
  app.sandbox.globalEvent.on("navigate", (path) => opened.push(path.replace("vantrel_nodes_setup/", "")));
  const show = (screen: string) => Object.assign(shown, { path: `vantrel_nodes_setup/${screen}` });
  return { app, ble, opened, show };
}

test("the next screen follows from what is still missing", async () => {
  const { ble, opened, show } = await start();
  localStorage.removeItem("agreedEULA");
  const steps = [
    () => {},
    () => ble.set({ hasPermission: true }),
    () => ble.set({ declinedBT: true }),
    () => localStorage.setItem("agreedEULA", "true"),
    () => ble.set({ connectComplete: true }),
    () => show("searchNode"),
    () => ble.set({ isChildNodeRestarting: true }),
  ];
  // The state adds up from step to step. Seven calls open four screens, so `navigate` must also be
  // able to open nothing.
  for (const step of steps) {
    step();
    ble.navigate();
  }
  expect(opened).toEqual(["grantPermissions", "turnOnBluetooth", "termsAndConditions", "nodeBlink"]);
});

test.each([
  [true, { noBluetooth: true, declinedBT: false }],
  [false, { noBluetooth: false, declinedBT: true }],
])(
  "a reset with startOver %s closes the link and keeps what is known of the phone",
  async (startOver, kept) => {
    const { app, ble } = await start();
    // `noBluetooth` and `declinedBT` start as the opposite of what the first row expects and equal
    // to what the second expects, so one row proves a change and the other that nothing changed.
    ble.set({
      address,
      nth: true,
      noBluetooth: false,
      declinedBT: true,
      hasPermission: true,
      isConnected: true,
    });
    // A request brings the link up. Without it, `isActive` would prove nothing when it is false
    // after the reset.
    await app.finish(ble.send("/nodes/setup/GetVersionInfo", {}));
    expect(app.sandbox.ble.get("isActive")).toBe(true);
    await app.finish(app.sandbox.ble.reset(startOver));
    expect(ble.attributes).toMatchObject({ ...kept, hasPermission: true, slaveSetupState: "" });
    expect([ble.get("nth"), ble.get("address"), ble.get("isActive")]).toEqual([undefined, undefined, false]);
    // Seen from the node's side: it must have no central left.
    expect(app.world.newNodes[0]?.peripheral.central).toBeUndefined();
  },
);

// The first row is the one case that opens `startOver`. Each of the others differs from it in one
// thing: the screen, the setup state or the kind of failure.
test.each([
  ["silence", { silent: true }, "searchNode", "", ["startOver"]],
  ["silence on a screen that waits", { silent: true }, "checkWiring", "", []],
  ["silence while the node joins", { silent: true }, "searchNode", "onboarding", []],
  ["a refusal", { result: "_ErrorUnexpected" }, "searchNode", "", []],
])("a request that meets %s", async (_case, staged, screen, slaveSetupState, expected) => {
  const { app, ble, opened, show } = await start();
  const action = "/nodes/setup/GetVersionInfo";
  orders.answer(app.world, { action, times: "always", ...staged });
  ble.set({ address, slaveSetupState });
  show(screen);
  await expect(app.finish(ble.send(action, {}))).rejects.toThrow();
  expect(opened).toEqual(expected);
});

test("the tracking record collects failed steps until it is started anew", async () => {
  const { ble } = await start();
  // `canSend` is passed in but must not show up in the record.
  ble.updateBleConnectionTracking({ setupHelperStepFailure: "connect", canSend: true });
  ble.updateBleConnectionTracking({ btConnectionType: "N2N" });
  ble.updateBleConnectionTracking({ setupHelperStepFailure: "pin" });
  // Set on the store and not through the record, which is why it is still there after the record
  // has been started anew.
  ble.set({ isConnected: true });
  expect(ble.getBleConnectionTracking()).toEqual({
    btConnectionType: "N2N",
    setupHelperStepFailure: ["connect", "pin"],
    isConnected: true,
  });
  ble.updateBleConnectionTracking();
  expect(ble.getBleConnectionTracking()).toEqual({ setupHelperStepFailure: [], isConnected: true });
});

test("silence after the child has joined opens no screen", async () => {
  const { ble, opened, show } = await start();
  const { setupState } = await import("../setupState");
  // Same screen as in the silent request that opens `startOver`, so the completed onboarding has
  // to be what prevents it.
  setupState.set({ onboarding: "complete" });
  show("searchNode");
  ble.timeoutNavigate();
  expect(opened).toEqual([]);
});
