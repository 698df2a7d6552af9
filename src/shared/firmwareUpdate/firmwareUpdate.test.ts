/*
 * Drives the app against a simulated home and follows firmware updates from the offer to the
 * closing message. `orders` changes that home, either through `arrange` at the start or by a call
 * midway, so the place of such a call among the taps is part of the test. Results are read in
 * three places: the screen, the versions the simulated devices run, and the log of requests that
 * reached the router. The block on the check calls `check.ts` directly and counts events and
 * requests, and the last test needs no app at all.
 */
import { describe, expect, test, vi } from "vitest";
import { newVersion } from "../../../simulator/features/firmware";
import { orders } from "../../../simulator/orders";
import type { World } from "../../../simulator/world";
import type { StartOptions } from "../../../testing/arrange";
import { startApp } from "../../../testing/startApp";
import { versionList } from "./versionList";

const oldVersion = "2.4.11.210387";
const failureText = "Something went wrong and we can't talk to the server.";
const checkAction = "/firmwareupdate/GetAvailableUpdate";
const startAction = "/firmwareupdate/StartUpdate";

/**
 * Devices without a firmware version drop out through the empty array. The order is that of the
 * simulated device list, with Living room before Office, and tests that expect a pair such as new,
 * old depend on it.
 */
const versions = ({ router }: World) =>
  router.devices.entries.flatMap(({ unit }) => unit.firmwareVersion ?? []);

/** From the dashboard's herald to the question */
async function atQuestion(options: StartOptions = {}) {
  // `options` is spread last, so a given scene replaces "updateAvailable" instead of adding to it.
  // Tests that want both have to name both in an array.
  const app = await startApp({ signedIn: "local", scene: "updateAvailable", ...options });
  await app.until("Important update available.");
  await app.tap("Get it now");
  await app.until("Firmware Update");
  await app.until("Update Now");
  return app;
}

describe("an update", () => {
  test.each([
    { from: "the node tree", taps: ["Update"] },
    { from: "a node's details", taps: ["Office", "Update Router"] },
  ])("is started from $from", async ({ taps }) => {
    const app = await startApp({ signedIn: "local", scene: "updateAvailable" });
    await app.until("Important update available.");
    await app.open("vantrel_router_admin/nodes");
    for (const name of taps) await app.tap(name);
    await app.until("Update Now");
    await app.tap("Update Now");
    await app.until("Firmware was updated.", 600);
    // Comparing sets asks that no device is left on another version, however many the scene has.
    expect(new Set(versions(app.world))).toEqual(new Set([newVersion]));
  });

  // The empty case is the default of `atQuestion`: a local sign-in and the scene with an update.
  // The others vary the kind of home and the way the router is reached.
  test.each<StartOptions>([
    {},
    { scene: ["plainRouter", "updateAvailable"] },
    { signedIn: "cloud" },
    { signedIn: "cloud", away: true },
  ])("passes its phases and ends with the new version: %j", async (options) => {
    const app = await atQuestion(options);
    await app.sees(oldVersion);
    await app.sees(newVersion);
    await app.tap("Update Now");
    // The titles are awaited one after the other, so a run that leaves out a phase gets stuck
    // here.
    for (const title of ["Downloading...", "Installing...", "Restarting..."]) await app.until(title);
    await app.until("Firmware was updated.");
    expect(new Set(versions(app.world))).toEqual(new Set([newVersion]));
    await app.seesNo("Firmware update available");

    await app.wait(2);
    await app.tap("Living room");
    await app.sees(newVersion);
    await app.sees("Up to date");
    await app.back();
    // The wait gives a late refresh time to bring the offer back by mistake; the node tree and
    // then the dashboard must both stay without it.
    await app.wait(5);
    await app.seesNo("Update Now");
    await app.back();
    await app.until("is Online");
    await app.seesNo("Important update available.");
    // Without new services `updateFirmware` reports success in the running app; the restart is
    // kept for the case where services were added.
    expect(app.restarts).toBe(0);
    expect(app.errors).toEqual([]);
  });

  test("on an iPhone asks the router for its new version, not the host's cache", async () => {
    const app = await startApp({
      signedIn: "local",
      platform: "iPhone",
      scene: "updateAvailable",
      screen: "vantrel_router_admin/nodes",
    });
    await app.until("Firmware update available");
    await app.tap("Office");
    await app.tap("Update Router");
    await app.tap("Update Now");
    await app.until("Firmware was updated.");
    await app.sees("Network Administration");
    expect(versions(app.world)).toEqual([newVersion, newVersion]);
  });

  test("is offered to a node that was off when an iPhone's host kept the list", async () => {
    const app = await startApp({ signedIn: "local", platform: "iPhone", scene: "officeOffline" });
    await app.wait(5);
    // Office joins and gets its offer after the app has read its list. The restart then lets the
    // app begin with what was kept while Office was off, and the offer must show all the same.
    orders.deviceJoins(app.world, { name: "Office" });
    orders.updateIsOffered(app.world, { node: "Office" });
    await app.restart();
    await app.wait(20);
    await app.open("vantrel_router_admin/nodes");
    await app.sees("Firmware update available");
  });

  test("that is declined sends nothing, and one with two pairs of versions names its nodes", async () => {
    const app = await atQuestion({ scene: "twoUpdates" });
    // The class `multipleGroups` is set only for more than one row, so the selector alone proves
    // two groups. The cells alternate between current version with node names and offered version.
    expect(app.texts(".confirmFwUpdate.multipleGroups td")).toEqual([
      `${oldVersion} Living room`,
      newVersion,
      "2.2.8.190114 Office",
      "2.4.12.211050",
    ]);
    await app.back();
    await app.wait(5);
    await app.sees("Firmware update available");
    // The back key counts as a refusal: `confirmUpdate` gives false and no start request may reach
    // the router.
    expect(app.world.log.count(startAction)).toBe(0);
  });

  test("that brings a service restarts the app into the node tree", async () => {
    const app = await atQuestion({
      // A new service makes the run end with `hasNewServices`, which outside a setup leads to
      // `restartApp` instead of an immediate message.
      arrange: (world) => orders.updateGoes(world, { newService: "/lvvp/LVVP" }),
    });
    await app.tap("Update Now");
    await app.until("Firmware was updated.");
    // The success message seen above comes from the restarted app, which was told through local
    // storage to open the node tree and call `displaySuccessMessage`. The back step below checks
    // the stored `backButtonPath` as well.
    expect(app.restarts).toBe(1);
    await app.sees("Office");
    await app.back();
    await app.sees("Restart Network");
  });

  test("goes on when the answer to its start is lost, and does not start twice", async () => {
    const app = await atQuestion();
    // Cutting the answer means that the router did get the request and starts updating. The app
    // sees a failed call, yet must find out that the update runs; a count of 1 shows that it did
    // not send the start again.
    orders.answer(app.world, { action: startAction, cut: "answer" });
    await app.tap("Update Now");
    await app.until("Firmware was updated.");
    expect(app.world.log.count(startAction)).toBe(1);
  });

  test("that runs already is followed when the app is opened again and offers it", async () => {
    // The long update keeps the router busy across the restart, so the second "Update Now" meets
    // an update that is already under way.
    const app = await atQuestion({ arrange: (world) => orders.routerTakes(world, { update: 300 }) });
    await app.tap("Update Now");
    await app.until("Installing...", 300);
    await app.restart();
    await app.until("Important update available.");
    await app.tap("Get it now");
    await app.tap("Update Now");
    // Five seconds are enough only if the app picks up the phase the router has reached; the first
    // time, the same title was given up to 300.
    await app.until("Installing...", 5);
    await app.until("Firmware was updated.", 400);
    expect(versions(app.world)).toEqual([newVersion, newVersion]);
  });

  test.each([
    ["AutomaticallyCheckAndInstall", true],
    ["AutomaticallyCheck", false],
  ])(
    "promises later ones overnight only where the router installs them by itself: %s",
    async (updatePolicy, isPromised) => {
      const app = await atQuestion({
        arrange: ({ router }) => Object.assign(router.settings.firmwareUpdate, { updatePolicy }),
      });
      await app.tap("Update Now");
      await app.until("Restarting your Wi-Fi");
      // The text is looked for among the paragraphs of the progress popup, while it is still open.
      expect(app.texts(".firmwareUpdate p").some((line) => line.includes("overnight"))).toBe(isPromised);
    },
  );

  // The number is the time in seconds within which the failure has to show. An update that never
  // ends is given 31 * 60 = 1860, far less than the 100,000 it would take, so the app has to give
  // up by itself.
  test.each<[string, (world: World) => void, number]>([
    ["fails while installing", (world) => orders.updateGoes(world, { ending: "fails" }), 30],
    [
      "never reached the router",
      (world) => orders.answer(world, { action: startAction, cut: "request" }),
      90,
    ],
    ["never ends", (world) => orders.routerTakes(world, { update: 100_000 }), 31 * 60],
  ])("that %s says so, and stays on offer", async (_, arrange, seconds) => {
    const app = await atQuestion();
    // Arranged after the question, so that the offer and the dialog come about undisturbed and the
    // trouble hits the run alone.
    arrange(app.world);
    await app.tap("Update Now");
    await app.until(failureText, seconds);
    expect(versions(app.world)).toEqual([oldVersion, oldVersion]);
    // Asking again works only when the failed run has given up its busy state, since
    // `updateFirmware` returns at once while `isBusy()` holds.
    await app.tap("Update");
    await app.until("Update Now");
  });

  test("is followed on after the phone has slept, though the first poll fails", async () => {
    const app = await atQuestion();
    orders.routerTakes(app.world, { update: 900 });
    await app.tap("Update Now");
    await app.wait(5);
    // Moves the clock by 2400 seconds without firing the timers in between, as a sleeping phone
    // would. That is more than the 1860 seconds after which an endless update counts as failed, so
    // time slept through must not be held against the update.
    vi.setSystemTime(Date.now() + 40 * 60_000);
    // The first poll after waking is lost too; one failed request must not end the run either.
    orders.answer(app.world, { action: "/firmwareupdate/GetUpdateProgress", cut: "request" });
    await app.wait(15);
    await app.sees("Downloading...");
    await app.seesNo(failureText);
  });

  test.each([{ hesitation: 50 }, { childDelay: 300 }])("goes well with a slow home: %j", async (how) => {
    const app = await atQuestion({ arrange: (world) => orders.updateGoes(world, how) });
    await app.tap("Update Now");
    await app.until("Firmware was updated.", 500);
    expect(versions(app.world)).toEqual([newVersion, newVersion]);
  });

  test("succeeds when the maker has replaced the offered version by a later one", async () => {
    const app = await atQuestion();
    // The question showed the earlier offer, but the router installs the later version. Success
    // may therefore not depend on finding exactly the version the user agreed to.
    orders.updateIsOffered(app.world, { version: "2.10.0.220118" });
    await app.tap("Update Now");
    await app.until("Firmware was updated.");
  });

  test("may lead back to an earlier version, and is not over before it has begun", async () => {
    const version = "2.3.9.200611";
    const arrange = (world: World) => orders.updateIsOffered(world, { version });
    const app = await atQuestion({ arrange });
    // The nodes run 2.4.11, which is higher than the offered 2.3.9. If "higher" counted as
    // installed, the offer would be dropped during this wait or the run would end at once. The
    // length lets the device list be read again, as in the next test.
    await app.wait(130);
    await app.tap("Update Now");
    await app.until("Firmware was updated.");
    expect(versions(app.world)).toEqual([version, version]);
  });

  test("is no longer offered once the router has updated itself", async () => {
    const app = await startApp({ signedIn: "local", scene: "updateAvailable" });
    await app.until("Important update available.");
    // Stands for the router's own update of one node: the offer remains in the answer, but the
    // node already runs that version.
    const update = (node: string) => orders.updateIsOffered(app.world, { node, from: newVersion });
    update("Living room");
    await app.wait(130);
    // Office still lacks the update, so `dropInstalled` must keep the herald. It closes once the
    // second node has caught up and nothing is left on offer.
    await app.sees("Important update available.");
    update("Office");
    await app.wait(130);
    await app.seesNo("Important update available.");
    await app.tap("Nodes");
    await app.sees("Office");
    await app.seesNo("Firmware update available");
  });

  test("keeps its popup when the back key is pressed", async () => {
    const app = await atQuestion();
    await app.tap("Update Now");
    await app.until("Downloading...");
    await app.back();
    await app.until("Installing...");
    await app.until("Firmware was updated.");
  });

  test("is no success while a node that was offered it runs the old version", async () => {
    const app = await atQuestion();
    await app.tap("Update Now");
    await app.until("Installing...");
    // Office goes away in the middle of the installation and keeps its old version. The router's
    // own success is not enough, because Office was part of the offer.
    orders.deviceLeaves(app.world, { name: "Office" });
    await app.until(failureText, 500);
    expect(versions(app.world)).toEqual([newVersion, oldVersion]);
  });

  test("is neither offered to a node that is off nor waits for it", async () => {
    const app = await atQuestion({ scene: ["officeOffline", "twoUpdates"] });
    // This is the version that "twoUpdates" offers to Office. Its absence shows that a node that
    // is off gets no row in the question.
    await app.seesNo("2.4.12.211050");
    await app.tap("Update Now");
    await app.until("Firmware was updated.");
  });

  test("from which the router does not come back ends with a message", async () => {
    const app = await atQuestion({ scene: "updateLosesRouter" });
    await app.tap("Update Now");
    // Eight minutes is the upper limit for giving up. The two tests below bring the router back
    // after six, which must still be early enough.
    await app.until(failureText, 8 * 60);
    await app.seesNo("Restarting...");
  });

  test("succeeds after all when the router comes back late", async () => {
    const app = await atQuestion({ scene: "updateLosesRouter" });
    await app.tap("Update Now");
    await app.wait(6 * 60);
    orders.routerComesBack(app.world);
    await app.until("Firmware was updated.");
  });

  test("succeeds after all when a node tells its new version some time after the router", async () => {
    const app = await atQuestion({ scene: "updateLosesRouter" });
    await app.tap("Update Now");
    await app.wait(6 * 60);
    const { unit } = app.world.router.devices.find("Office") ?? {};
    // `unit` is the simulator's own object, so changing it changes what the router reports. Office
    // is set back to the old version before the router returns, and gets the new one further down.
    Object.assign(unit ?? {}, { firmwareVersion: oldVersion });
    orders.routerComesBack(app.world);
    // For these 40 seconds the router is back while Office still tells the old version; the app
    // has to go on waiting instead of reporting a failure.
    await app.wait(40);
    await app.seesNo(failureText);
    Object.assign(unit ?? {}, { firmwareVersion: newVersion });
    await app.until("Firmware was updated.");
  });

  test("that could not be started because the phone has left the Wi-Fi soon says so", async () => {
    const app = await atQuestion();
    orders.phoneLeavesWifi(app.world);
    await app.tap("Update Now");
    await app.until(failureText, 90);
    await app.seesNo("Downloading...");
  });

  test("is not started while the router is offline", async () => {
    const app = await startApp({
      signedIn: "local",
      scene: "updateAvailable",
      screen: "vantrel_router_admin/nodes",
    });
    await app.until("Firmware update available");
    orders.internetDown(app.world);
    await app.tap("Update");
    // Exactly one button in the firmware row turns disabled, and the question never opens. `until`
    // takes a condition here instead of a text.
    await app.until(() => app.all(".firmwareRow button:disabled").length === 1, 5);
    await app.seesNo("Update Now");
  });

  test("during a setup asks nothing, and leaves new services and failures to its caller", async () => {
    const app = await startApp({ signedIn: "local", scene: "updateFails" });
    await app.until("Important update available.");
    // Loaded here because a static import would run the module, and the state it shares, before
    // `startApp`.
    const { FirmwareUpdate } = await import(".");
    const { sandbox } = app;
    sandbox.globalEvent.emit("setupStarted");
    const [success, error] = [vi.fn(), vi.fn()];
    // The parent has neither message method, so results can reach the test only through the two
    // callbacks. A second run is possible because the first one, though it failed, released the
    // busy state.
    const run = () =>
      app.finish(new FirmwareUpdate({ sandbox, isOpen: true }).updateFirmware({ success, error }));
    await run();
    expect(error.mock.lastCall?.[0]).toMatchObject({ error: "UpdateFailed" });
    orders.updateGoes(app.world, { ending: "succeeds", newService: "/lvvp/LVVP" });
    await run();
    // One call over both runs: the failure went to `error` alone, and the second argument passes
    // on that services were added.
    expect(success.mock.calls).toEqual([["updated", true]]);
    // The same new service restarts the app outside a setup; here the caller decides how to go on.
    expect(app.restarts).toBe(0);
  });
});

describe("the check", () => {
  async function checked(arrange: (world: World) => void) {
    const app = await startApp({ signedIn: "local" });
    // The app makes a check of its own after starting. It must be over before the listeners and
    // the count begin, or `fwCheck` would return at once as busy.
    await app.wait(10);
    const check = await import("./check");
    const events: string[] = [];
    for (const name of ["firmwareAvailable", "firmwareUnavailable", "firmwareCheckFail"] as const) {
      app.sandbox.globalEvent.on(name, () => events.push(name));
    }
    orders.updateIsOffered(app.world, { node: "Office" });
    arrange(app.world);
    const before = app.world.log.count(checkAction);
    // Two calls at the same moment: the first sets `fwCheckInProgress` before its first `await`,
    // so the second finds the check busy and returns. One event and one series of requests must
    // come out.
    await app.finish(Promise.all([check.fwCheck(app.sandbox), check.fwCheck(app.sandbox)]));
    expect(check.isFirmwareCheckInProgress()).toBe(false);
    return [...events, app.world.log.count(checkAction) - before];
  }
  // Makes the router refuse the next `times` requests of one action, and answer normally again
  // after that.
  const refuse = (action: string, times: number) => (world: World) =>
    orders.answer(world, { action, result: "ErrorBusy", times });

  // The last column counts check requests. With one refusal `retryCount` falls from 1 to 0 and the
  // check is repeated, which makes 2. With three, the second failure takes it to -1 and ends the
  // check, so the third refusal is not used up. Offline, or without settings, the check stops
  // before its first request.
  test.each<[string, (world: World) => void, string, number]>([
    ["runs once at a time", () => {}, "firmwareAvailable", 1],
    ["is repeated after a failure", refuse(checkAction, 1), "firmwareAvailable", 2],
    ["is repeated only once", refuse(checkAction, 3), "firmwareUnavailable", 2],
    ["needs the router's line", (world) => orders.internetDown(world), "firmwareCheckFail", 0],
    ["needs the settings", refuse("/firmwareupdate/GetFirmwareUpdateSettings", 1), "firmwareCheckFail", 0],
  ])("%s", async (_, arrange, event, requests) => {
    expect(await checked(arrange)).toEqual([event, requests]);
  });

  test.each([
    { scene: "plainRouter", refusals: 0 },
    { scene: undefined, refusals: 0 },
    { scene: undefined, refusals: 3 },
  ] as const)(
    "says that a node is up to date only once it has found that: %j",
    async ({ scene, refusals }) => {
      // Three refusals outlast both attempts, so this check ends without a result. `setOffer` then
      // stores false instead of an empty list, which keeps "could not look" apart from "nothing
      // found".
      const arrange = refuse(checkAction, refusals);
      const app = await startApp({ signedIn: "local", ...(scene && { scene }), arrange });
      // Long enough for a failed attempt, the pause of 5 seconds and the second attempt.
      await app.wait(30);
      await app.open("vantrel_router_admin");
      if (!scene) await app.tap("Nodes");
      await app.tap("Living room");
      await app.sees(oldVersion);
      if (refusals) await app.seesNo("Up to date");
      else await app.sees("Up to date");
    },
  );

  test.each([undefined, null, false, ""])("offers one node's update beside another's %j", async (none) => {
    // The first node has an offer and the others carry one of the empty values. No offer for the
    // router itself is sent, so the update has to be found in the list of nodes, and an empty
    // entry must not hide it.
    const firmwareUpdateStatus = (world: World) =>
      world.router.devices.nodes.map(({ deviceID }, index) => ({
        deviceUUID: deviceID,
        availableUpdate: index === 0 ? { firmwareVersion: newVersion } : none,
      }));
    const answer = (world: World) =>
      orders.answer(world, {
        action: checkAction,
        result: "OK",
        output: { firmwareUpdateStatus: firmwareUpdateStatus(world) },
        times: "always",
      });
    expect((await checked(answer))[0]).toBe("firmwareAvailable");
  });

  // In "updateAvailable" both nodes run the same version, so there is nothing to even out. In
  // "twoUpdates" they run 2.4.11 and 2.2.8, two versions, and a check is needed unless an update
  // is already known.
  test.each([
    { scene: "updateAvailable", known: undefined, isNeeded: false },
    { scene: "twoUpdates", known: undefined, isNeeded: true },
    { scene: "twoUpdates", known: "firmwareAvailable", isNeeded: false },
  ] as const)("after a setup runs only where the nodes differ: %j", async ({ scene, known, isNeeded }) => {
    const app = await startApp({ signedIn: "local", scene });
    await app.wait(10);
    const { willCheckFirmwareUpdate } = await import("./check");
    app.sandbox.preCheckFwUpdateAvailable = known;
    expect(await app.finish(willCheckFirmwareUpdate(app.sandbox))).toBe(isNeeded);
    // The check begins in a timer after the answer was given, so the count has to wait for it. One
    // request belongs to the app's own start, which makes 2 with the additional check and 1
    // without.
    await app.wait(10);
    expect(app.world.log.count(checkAction)).toBe(isNeeded ? 2 : 1);
  });
});

test.each([
  { hardware: "1", names: [] },
  { hardware: "2", names: ["A", "B"] },
])("one pair of versions names its nodes only among mixed hardware: %j", ({ hardware, names }) => {
  const node = { hardwareVersion: "1", current: "1.0", offered: "2.0" };
  // C has no offer and so makes no row, but its hardware still counts: it alone decides whether
  // the home is mixed.
  const rows = versionList([
    { ...node, name: "A" },
    { ...node, name: "B" },
    { ...node, name: "C", hardwareVersion: hardware, offered: undefined },
  ]);
  // A and B share the pair 1.0 and 2.0 and become one row. With C on hardware 1 no names are
  // needed; with C on hardware 2 they tell which nodes the row is about.
  expect(rows).toEqual([{ currentFwVersion: "1.0", fwUpdateVersion: "2.0", routerNames: names }]);
});
