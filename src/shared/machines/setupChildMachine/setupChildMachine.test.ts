/*
 * Runs the child setup machine against a simulated home and checks how each run ends, what the
 * parent then lists and what the context holds. `join` starts the app, gathers the emitted
 * statuses and starts the machine; the tests then drive it with events, simulator orders and
 * staged answers. The first block repeats its cases over the phone's radio and the parent's,
 * because the two pass through different states. Later tests cover the scan, retries, lost links
 * and resumed joins. Faults that depend on a state are placed after `reaches`, or in a follower of
 * the machine.
 */
import { describe, expect, test } from "vitest";
import type { NewNode } from "../../../../simulator/nodes/newNode";
import { orders } from "../../../../simulator/orders";
import type { World } from "../../../../simulator/world";
import type { StartOptions } from "../../../../testing/arrange";
import { funnelOf, requestsOf, runMachine } from "../../../../testing/runMachine";
import { startApp } from "../../../../testing/startApp";
import type { SetupContext, SetupDevice } from "../setup/context";

/**
 * Address of the scene's first new node. A second one, where a test unpacks it, ends in 02.
 */
const macAddress = "70:B3:D5:40:00:01";
const plyvo = (name: string) => `/nodes/plyvo/${name}`;

/** Joins the new node of Harbour Home. With `simpleSetup`, the default, it has been found already. */
async function join(fields: Partial<SetupContext>, options: StartOptions = {}) {
  const app = await startApp({ scene: "newNodePluggedIn", signedIn: "local", ...options });
  const { setupChildMachine: machine } = await import(".");
  const node = app.world.newNodes[0] as NewNode;
  const device: SetupDevice = { macAddress, address: macAddress };
  // The same `device` object stands in `children`, so when `markJoined` sets `isSetup` on the
  // child, the tests can read it from `device`. With `simpleSetup: false` this is `false`, whose
  // spread adds nothing, and the run has to scan for the node.
  const found = fields.simpleSetup !== false && { simpleSetup: true, device, children: [device] };
  const statuses: string[] = [];
  // Turns the two arguments into one string, such as "Onboarding Success".
  machine.event.on("childSetupStatus", (...status) => statuses.push(status.join(" ")));
  const run = await runMachine(app, machine, { ...found, ...fields });
  return {
    ...{ app, machine, node, device, statuses, ...run },
    // A function, so the parent's list is read at the moment of the check and not when the run
    // starts.
    isListed: () => app.world.router.devices.find(node.deviceID) !== undefined,
    // Takes the run from the tip through the plug-in screens. The three events go out at once,
    // without waiting for a state between them.
    async plugsIn() {
      await run.reaches("placementTip");
      for (const event of ["PLUGIN", "NEXT", "NEXT"] as const) machine.send(event);
    },
  };
}

describe.each([
  ["the phone's", true],
  ["the parent's", false],
])("over %s radio", (_radio, isEnabled) => {
  test.each(["local", "cloud"] as const)("a node joins, signed in through %s", async (signedIn) => {
    // The cloud case also puts the phone away from home, so both ways of reaching the parent are
    // covered.
    const { app, node, device, context, end, statuses, isListed } = await join(
      { isEnabled },
      { signedIn, away: signedIn === "cloud" },
    );
    expect(await end()).toBe("FINISHED");
    expect([isListed(), device.isSetup, context.erroredChildren]).toEqual([true, true, []]);
    expect(sessionStorage.getItem("nthNodeUUID")).toBe(node.deviceID);
    // The run counts as finished while `BackhaulPerformance` is still running; it does not wait
    // for that step to succeed.
    expect(statuses.slice(-2)).toEqual(["ConnectivityOptimization Success", "BackhaulPerformance Running"]);
    // `setCommType` writes nothing when the phone's own radio is used.
    expect(context.commType).toBe(isEnabled ? undefined : "parentToChild");
    expect(funnelOf(app)).toEqual(["XConnect: START", "XConnect: FINISH", "XConnect: SUCCESS"]);
    // Tells the two routes apart: the parent is asked to connect once, or not at all.
    expect(requestsOf(app, "/nodes/bluetooth/BTRequestConnect")).toHaveLength(isEnabled ? 0 : 1);
    // Neither the PIN nor the `setupAP` may turn up in the app's log, in local storage or in what
    // the world has logged.
    for (const secret of [node.pin, app.world.router.plyvo.setupAP]) {
      expect(app.log.join() + JSON.stringify([{ ...localStorage }, app.world.log.entries])).not.toContain(
        secret,
      );
    }
  });

  // The parent's route has `waitForPin` and `waitForClient`, as its results are fetched in a
  // second call.
  const steps = isEnabled
    ? ["getdeviceID", "getSetupAP", "btPin", "startServer", "btStartClient", "monitorSetupStatus"]
    : ["getdeviceID", "vrexPin", "waitForPin", "startServer", "waitForClient", "monitorSetupStatus"];

  /** Lets a mishap strike when the machine first enters a state. */
  async function joinWith(mishap: (world: World) => unknown, state: string) {
    const run = await join({ isEnabled });
    let hasStruck = false;
    run.machine.follow(({ currentState }) => {
      // Strikes once. A retry enters the same state again, and without the flag the mishap would
      // hit that try as well.
      if (currentState !== state || hasStruck) return;
      hasStruck = true;
      mishap(run.app.world);
    });
    const event = await run.end();
    // Without this check a misspelt or skipped state would leave the mishap out and the test could
    // still pass.
    expect(hasStruck).toBe(true);
    return { ...run, event };
  }

  test.each(steps)(
    "a link that drops in %s is made again, or the node is reported as failed",
    async (state) => {
      const { device, context, isListed } = await joinWith(orders.bluetoothDrops, state);
      // A request that the parent's radio has lost stays failed, however often its result is asked for.
      const joins = !state.startsWith("waitFor");
      // The three answers must agree: the node is listed, marked as set up and free of errors, or
      // none of these. Comparing `isSetup` with `true` turns its undefined into `false`.
      expect([isListed(), device.isSetup === true, context.erroredChildren.length === 0]).toEqual([
        joins,
        joins,
        joins,
      ]);
    },
  );

  test.each(steps)("a phone that is off the Wi-Fi for five seconds in %s costs no node", async (state) => {
    const { context, isListed } = await joinWith(orders.phoneStrays, state);
    expect([isListed(), context.erroredChildren]).toEqual([true, []]);
  });

  test.each(steps)("a node that loses its power in %s is reported as failed", async (state) => {
    const { device, context, event, isListed } = await joinWith(orders.nodeIsUnplugged, state);
    expect([isListed(), device.isSetup]).toEqual([false, undefined]);
    // For a run that ends in `ERROR` the list of errored children is left unchecked; the event
    // itself reports the failure.
    if (event !== "ERROR") expect(context.erroredChildren).toEqual([device]);
  });

  // The expected texts are JSON, as `markFailed` writes them: a refusal is kept whole, while a
  // timeout shrinks to its quoted word.
  test.each([
    [{ failsIn: "Onboarding" }, '{"kind":"refused","error":"Onboarding Failed"}'],
    [{ hangsIn: "ConnectivityOptimization" }, '"timeout"'],
  ] as const)("a join that goes %j fails, and is read no further", async (mishap, error) => {
    const { app, device, context, end } = await join(
      { isEnabled },
      { arrange: (world) => orders.joinGoes(world, mishap) },
    );
    expect(await end()).toBe("FINISHED");
    // Counted at the end and again after a wait. An equal number shows that the polling of the
    // status stopped with the run.
    const reads = requestsOf(app, plyvo("GetSlaveSetupStatus")).length;
    await app.wait(200);
    expect(requestsOf(app, plyvo("GetSlaveSetupStatus"))).toHaveLength(reads);
    expect([context.device, context.erroredChildren]).toEqual([device, [device]]);
    expect(funnelOf(app)).toEqual(["XConnect: START", "XConnect: ERROR", "XConnect: FAILED"]);
    expect(app.world.log.entries.findLast(({ what }) => what.endsWith("FAILED"))?.detail).toMatchObject({
      error,
    });
  });
});

test.each(["Android", "iPhone"] as const)("%s: tip, plug-in, scan and join", async (platform) => {
  const { context, plugsIn, end, isListed } = await join(
    { isEnabled: true, simpleSetup: false },
    { platform },
  );
  await plugsIn();
  await end();
  expect(isListed()).toBe(true);
  expect(context.children).toMatchObject([{ macAddress, modelNumber: "QX300", isSetup: true }]);
});

test.each([
  ["CONFIRM", true],
  ["DENY", false],
  ["BACK", false],
] as const)("a node that the parent has found is joined after %s: %s", async (answer, joins) => {
  const { app, node, context, plugsIn, end, isListed } = await join({ simpleSetup: false });
  const { vrexScanMachine } = await import("../vrexScanMachine");
  await plugsIn();
  // The question belongs to the nested scan machine, so the test waits for that one's state and
  // sends the answer there, not to `machine`.
  await app.until(() => vrexScanMachine.currentState === "confirmDevice");
  vrexScanMachine.send(answer);
  expect(await end()).toBe("FINISHED");
  // `+joins` makes 1 or 0. After a refusal the count is back at 0 and `device` is empty, which is
  // the state `dropDevice` leaves.
  expect([isListed(), context.device.macAddress === macAddress, context.childCount]).toEqual([
    joins,
    joins,
    +joins,
  ]);
  // A declined node must have no join begun and no link held open, or it could not be found by a
  // later search.
  if (!joins) expect([node.join, node.peripheral.central]).toEqual([undefined, undefined]);
});

test("back leads from the plug-in screen to the tip, and from there out", async () => {
  const { machine, reaches, end } = await join({ isEnabled: true, simpleSetup: false });
  await reaches("placementTip");
  machine.send("PLUGIN");
  machine.send("BACK");
  await reaches("placementTip");
  machine.send("BACK");
  expect(await end()).toBe("BACK");
});

test("of two new nodes with cables, one joins and the other is known", async () => {
  const { context, plugsIn, end, isListed } = await join(
    { isEnabled: true, simpleSetup: false },
    {
      arrange(world) {
        orders.nodeIsUnpacked(world, { isPluggedIn: true });
        // Both nodes get one cable, and the clock then moves on by 60,000 before the app starts.
        for (const node of [1, 2]) orders.cablesAre(world, { node, count: 1 });
        world.clock.advance(60_000);
      },
    },
  );
  await plugsIn();
  expect(await end()).toBe("FINISHED");
  // `toMatchObject` also compares the length of an array, so `children` holds the second node
  // alone; the one that joined is in `context.device`.
  expect([context.device.macAddress, context.children, context.erroredChildren]).toMatchObject([
    macAddress,
    [{ macAddress: "70:B3:D5:40:00:02" }],
    [],
  ]);
  expect(isListed()).toBe(true);
});

// Finding nothing is an ordinary end, while a scan that breaks is an `ERROR`. Neither leaves a
// device behind or counts a child as failed.
test.each([
  ["finds nothing", orders.nodeIsUnplugged, "FINISHED"],
  ["fails", orders.scanFails, "ERROR"],
])("a scan that %s ends the run", async (_case, arrange, event) => {
  const { context, plugsIn, end } = await join({ isEnabled: true, simpleSetup: false }, { arrange });
  await plugsIn();
  expect([await end(), context.device, context.erroredChildren]).toEqual([event, {}, []]);
});

// Each row gives the action, its staged answer, the final event, the number of requests and
// whether the node joined. Three refusals are survived by a fourth request; a fourth refusal ends
// the tries without a join. For the server, 7 is the first request plus the 6 retries that
// `patiently` allows.
test.each([
  [plyvo("StartPlyvoClient"), { result: "_ErrorNotReady", times: 3 }, "FINISHED", 4, true],
  [plyvo("StartPlyvoClient"), { result: "_ErrorNotReady", times: 4 }, "FINISHED", 4, false],
  [plyvo("StartPlyvoClient"), { cut: "answer" }, "FINISHED", 2, true],
  [plyvo("StartPlyvoClient"), { cut: "request", times: "always" }, "ERROR", 6, false],
  [plyvo("StartPlyvoServer"), { result: "_ErrorNotReady", times: "always" }, "ERROR", 7, false],
] as const)("under a parent without a radio, %s with %j ends in %s after %i requests", async (...one) => {
  const [action, staged, event, requests, joins] = one;
  const { app, end, isListed } = await join(
    { isEnabled: true },
    {
      arrange(world) {
        // Both versions of the service go off, since leaving either on would still give the parent
        // a radio.
        for (const version of ["", "2"])
          orders.service(world, { service: `/nodes/bluetooth/Bluetooth${version}`, on: false });
        orders.answer(world, { action, ...staged });
      },
    },
  );
  expect([await end(), requestsOf(app, action).length, isListed()]).toEqual([event, requests, joins]);
});

test("the phone makes a broken link again, since the parent may not reach the node", async () => {
  const { end, isListed } = await join(
    { isEnabled: true },
    {
      arrange(world) {
        // The parent's connect result says `isRunning: false` however often it is asked, and one
        // client start is lost on its way, so the join must come about through the phone.
        const [action, output] = ["/nodes/bluetooth/BTGetConnectResult", { isRunning: false }];
        orders.answer(world, { action, result: "OK", output, times: "always" });
        orders.answer(world, { action: plyvo("StartPlyvoClient"), cut: "request" });
      },
    },
  );
  await end();
  expect(isListed()).toBe(true);
});

test("an older parent gets the PIN alone, and only a failed result is asked again", async () => {
  const { app, end, isListed } = await join(
    {},
    {
      arrange(world) {
        orders.service(world, { service: plyvo("Plyvo3"), on: false });
        orders.answer(world, { action: plyvo("BTGetPlyvoPINResult"), result: "ErrorBTDataNotReady" });
      },
    },
  );
  await end();
  // With `Plyvo3` off, `startServer` leaves out the device ID. The PIN shows as dots because the
  // recorded request is masked.
  expect(requestsOf(app, plyvo("StartPlyvoServer"))).toEqual([{ pin: "•••" }]);
  const counts = ["BTRequestGetPlyvoPIN", "BTGetPlyvoPINResult"].map(
    (name) => requestsOf(app, plyvo(name)).length,
  );
  // The PIN is requested once and its result fetched twice, so a late result does not start the
  // whole request again.
  expect([counts, isListed()]).toEqual([[1, 2], true]);
});

test("a parent whose radio needs 20 seconds longer for each result is given them by a phone that strays", async () => {
  const { app, reaches, end, isListed } = await join({});
  for (const [state, result] of [
    ["waitForPin", "BTGetPlyvoPINResult"],
    ["waitForClient", "BTGetStartPlyvoClientResult"],
  ] as const) {
    await reaches(state);
    orders.answer(app.world, { action: plyvo(result), result: "ErrorBTDataNotReady", times: "always" });
    // The phone strays at 16,000, while the result is still held back; it becomes available at
    // 25,000, when the staging is cleared. The second round begins once the first result has come
    // through.
    app.world.clock.after(16_000, () => orders.phoneStrays(app.world));
    app.world.clock.after(25_000, () => app.world.staging.clear());
  }
  await end();
  expect(isListed()).toBe(true);
});

test.each([true, false])(
  "a phone that wakes up while the status cannot be read reports no failure (isEnabled: %s)",
  async (isEnabled) => {
    const { app, machine, device, context, end, isListed } = await join({ isEnabled });
    const action = plyvo("GetSlaveSetupStatus");
    machine.event.on("childSetupStatus", (state, progress) => {
      // The twelve bad answers begin only after onboarding has succeeded, so they hit the watching
      // of a join that is under way and not its start.
      if (`${state} ${progress}` === "Onboarding Success")
        orders.answer(app.world, { action, result: "_ErrorUnexpected", times: 12 });
    });
    await end();
    expect([isListed(), context.device, context.erroredChildren]).toEqual([true, device, []]);
  },
);

test("a phone that is carried away from the node asks the parent how the join goes", async () => {
  const { app, machine, reaches, end, isListed, context } = await join({ isEnabled: true });
  await reaches("monitorSetupStatus");
  // Turned off once the watching has begun, so the join can be followed to its end only through
  // the parent.
  orders.phoneIsSet(app.world, { what: "bluetooth", isOn: false });
  await end();
  expect([isListed(), context.erroredChildren, machine.currentState]).toEqual([true, [], "idle"]);
});

test("a join is watched on when the node's link and then the way to the parent are lost for a while", async () => {
  const { app, reaches, end, isListed, context } = await join({ isEnabled: true });
  await reaches("monitorSetupStatus");
  orders.phoneIsSet(app.world, { what: "bluetooth", isOn: false });
  // Comes on top of the lost Bluetooth: for six requests neither way gives a status, and the node
  // must still not be counted as errored.
  orders.answer(app.world, { action: plyvo("GetSlaveSetupStatus"), cut: "request", times: 6 });
  await end();
  expect([isListed(), context.erroredChildren]).toEqual([true, []]);
});

test("a radio that was late while the node was looked for costs its join no try", async () => {
  const { app, plugsIn, end, isListed } = await join({ simpleSetup: false });
  const { vrexScanMachine } = await import("../vrexScanMachine");
  const version = "/nodes/btplyvo/BTGetVersionInfoResult";
  // Three late results and a good one make the 4 requests expected below. The single refusal of
  // `GetDeviceID` then needs a retry that the search must not have used up.
  orders.answer(app.world, { action: version, result: "ErrorBTDataNotReady", times: 3 });
  orders.answer(app.world, { action: "/nodes/setup/GetDeviceID", result: "_ErrorNotReady" });
  await plugsIn();
  await app.until(() => vrexScanMachine.currentState === "confirmDevice");
  vrexScanMachine.send("CONFIRM");
  await end();
  expect([requestsOf(app, version).length, isListed()]).toEqual([4, true]);
});

test("an older parent that will not start its server lets go of the node, for the next search", async () => {
  const { app, node, end } = await join(
    {},
    {
      arrange(world) {
        orders.service(world, { service: "/nodes/bluetooth/Bluetooth2", on: false });
        // Seven refusals use up the first request and all 6 retries of `patiently`, so the run
        // ends in `ERROR`.
        orders.answer(world, { action: plyvo("StartPlyvoServer"), result: "_ErrorNotReady", times: 7 });
      },
    },
  );
  expect(await end()).toBe("ERROR");
  // `closeParentLink` does not wait for the disconnect, so the link may outlast the end of the run
  // for a moment.
  await app.wait(5);
  expect(node.peripheral.central).toBeUndefined();
});

test("a request for the parent's radio that is lost is sent again", async () => {
  const { end, isListed } = await join(
    {},
    {
      arrange(world) {
        for (const action of ["/nodes/bluetooth/BTRequestConnect", plyvo("BTRequestGetPlyvoPIN")])
          orders.answer(world, { action, cut: "request" });
        // This request gets no answer at all, unlike the two above, which are lost on the way. On
        // the parent's route `getDeviceID` allows one retry, enough for a single silence.
        orders.answer(world, { action: "/nodes/setup/GetDeviceID", silent: true });
      },
    },
  );
  await end();
  expect(isListed()).toBe(true);
});

test("a resumed join is only watched, and one that the parent has forgotten counts as done", async () => {
  const { app, machine, device, end, isListed } = await join({ isEnabled: true });
  await end();
  expect(isListed()).toBe(true);
  // Gives the parent time to forget the finished join before it is asked about it again.
  await app.wait(180);
  // With a `resumePoint` the run goes straight to watching. The parent no longer knows the join,
  // which counts as joined, so the run finishes in 0 seconds with no errored child.
  const saved = { device, simpleSetup: true, isEnabled: false, resumePoint: "MONITOR" } as const;
  const resumed = await runMachine(app, machine, saved);
  expect([await resumed.end(), resumed.seconds(), resumed.context.erroredChildren]).toEqual([
    "FINISHED",
    0,
    [],
  ]);

  // Calls `stopResuming`, after which `shouldResume` is false for the very same saved fields, and
  // the run begins with `connect`.
  machine.event.emit("isInsideSetup");
  await (await runMachine(app, machine, saved)).reaches("connect");
});
