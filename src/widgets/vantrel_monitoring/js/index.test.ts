/*
 * Runs the app against a simulated home, router and motion service, and checks what the user sees
 * together with what was sent. A test arranges the world or stages answers, opens the widget, lets
 * events happen through `orders`, and then reads screen texts, requests, open connections or the
 * state of the engine. Staged answers take the place of the simulator's own until they are used up
 * or cleared. Waits count in seconds, and many are chosen to fall just before or after a limit of
 * the widget, so changing a limit means changing them too.
 */
import { describe, expect, test, vi } from "vitest";
import { motionEngine } from "../../../../simulator/features/motion";
import { orders } from "../../../../simulator/orders";
import { scanOf } from "../../../../simulator/router/actions/motionScan";
import { sensingOf } from "../../../../simulator/router/sensing";
import type { World } from "../../../../simulator/world";
import { startApp } from "../../../../testing/startApp";
import { connections, enginesPath, requests, startMotion, watch } from "./testing";

/**
 * The heartbeats sent so far, in order; each carries `run` and a `timestamp`.
 */
const beats = (app: Parameters<typeof requests>[0]) => requests(app, "realtimeHeartbeat");

describe("finding the engine", () => {
  test("the tile creates none; the first visit creates one, and welcomes once", async () => {
    const app = await startApp({ signedIn: "cloud", scene: "motionUnused" });
    // The tile has to have asked for the engines first, and then had time to react; otherwise the
    // empty list below would prove nothing.
    await app.until(() => requests(app, "/engines").length > 0);
    await app.wait(5);
    expect(requests(app, "defaultSoftSecurityEngine")).toEqual([]);

    await app.tap("Vantrel Vigil");
    await app.until("Welcome to Vantrel Vigil!");
    await app.back();
    await app.until("No Motion");
    await app.tap("Close Schedule alerts");
    expect(requests(app, "defaultSoftSecurityEngine")).toEqual([
      { id: "harbour-home-1", overallSensitivity: 88 },
    ]);
    expect(app.errors).toEqual([]);

    // What was welcomed and closed has to be remembered across a restart, not just while the app
    // runs.
    await app.restart();
    await app.tap("Vantrel Vigil");
    await app.until("No Motion");
    await app.seesNo("Welcome to");
    await app.seesNo("Schedule alerts");
    await app.sees("Fine-tune sensitivity");
  });

  // Only the 404 is asked again, since an engine may not be listed yet; the other two statuses end
  // the search at the first answer.
  test.each([
    [404, 7, "error code M104"],
    [403, 1, "error code M102"],
    [503, 1, "we can't reach the server right now"],
  ])("status %i is asked %i times and shows %s; the next visit recovers", async (status, times, text) => {
    const app = await startMotion({
      arrange: ({ staging }) => staging.add(`GET ${enginesPath}`, { result: "NO", status, times: "always" }),
    });
    await app.wait(5);
    // Emptied in place after the start has settled, so that the count below covers this visit and
    // not the requests of the dashboard.
    app.sent.length = 0;
    await app.open("vantrel_monitoring");
    await app.until(text);
    expect(requests(app, "/engines")).toHaveLength(times);
    await app.seesNo("Please wait...");

    // The staged answer would otherwise go on for good, and the second visit could not recover.
    app.world.staging.clear();
    await app.back();
    await app.open("vantrel_monitoring");
    await app.until("No Motion");
  });

  test("an engine that is never listed is created once", async () => {
    const app = await startMotion({
      scene: "motionUnused",
      // An empty list is a successful answer, unlike the 404 above, yet it ends in the same error
      // code. The retries must ask for the list again without creating a second engine.
      arrange: ({ staging }) =>
        staging.add(`GET ${enginesPath}`, { result: "OK", output: [], times: "always" }),
    });
    await app.open("vantrel_monitoring");
    await app.until("error code M104");
    expect(requests(app, "defaultSoftSecurityEngine")).toHaveLength(1);
  });

  test("leaving during the retries ends them, and the spinner", async () => {
    const app = await startMotion({
      arrange: ({ staging }) =>
        staging.add(`GET ${enginesPath}`, { result: "NO", status: 404, times: "always" }),
    });
    await app.open("vantrel_monitoring");
    await app.sees("Please wait...");
    await app.open("vantrel_wireless");
    await app.seesNo("Please wait...");
    // Cleared after leaving, so that any request in the next 40 seconds must come from a retry
    // that was not ended.
    app.sent.length = 0;
    await app.wait(40);
    expect(requests(app, "/engines")).toEqual([]);
  });

  test("a local sign-in sends nothing to the motion service", async () => {
    const app = await startMotion({ signedIn: "local" });
    await app.tap("Vantrel Vigil");
    await app.until("Oops, something went wrong.");
    expect(app.sent.filter(({ url }) => url.includes("//motion"))).toEqual([]);
  });

  test("without a device list the wait ends, and the next list goes on", async () => {
    const app = await startMotion({
      atOnce: true,
      // Staged before the app starts, so that no earlier list with devices can satisfy the widget.
      arrange: ({ staging }) =>
        staging.add("/devicelist/GetDevices", {
          result: "OK",
          output: { revision: 1, devices: [] },
          times: "always",
        }),
    });
    await app.until("Dashboard");
    await app.wait(5);
    await app.open("vantrel_monitoring");
    await app.until("Oops, something went wrong.", 35);
    app.world.staging.clear();
    // Stands in for the next regular list. The open screen must recover from it without another
    // visit, and the promise is left alone because the screen is what is waited for.
    void app.sandbox.sharedModels.devicelist?.deviceCollection.fetch();
    await app.until("No Motion");
  });
});

describe("the compatibility check", () => {
  // Takes Office offline and then deletes it, which leaves the router without another node.
  const alone = ({ router }: World) => {
    router.devices.setPresent("Office", false);
    router.devices.deleteOffline([router.devices.find("Office")?.deviceID ?? ""]);
  };
  const wired = (world: World) => orders.nodeConnects(world, { name: "Office", wired: true });
  // Wraps an arrangement and then marks the scan as successful. This is what separates "found
  // nothing" from "never searched", as the answer with the empty list is the same in both.
  const searched = (arrange: (world: World) => void) => (world: World) => {
    arrange(world);
    scanOf(world.router).status = "Success";
  };
  const found = { result: "OK", output: { deviceIDs: ["a-plug"] } };
  const none = { result: "OK", output: { deviceIDs: [] } };
  // A successful answer in which the list itself is missing, as opposed to being empty.
  const noList = { result: "OK", output: {} };
  const notSearched = "Let's see if you have compatible devices.";
  const foundNone = "Unfortunately we didn't find any devices on your network.";
  const cables = "We see you have 1 or more wired nodes.";

  // Each row gives the arrangement, the router's answer and the text expected. Without a text, the
  // explanation screen must not appear at all.
  test.each([
    ["a lone router that has never searched", alone, none, notSearched],
    ["a lone router that has found nothing", searched(alone), none, foundNone],
    ["a lone router, a device found", searched(alone), found, "We've detected compatible smart devices"],
    ["a lone router, the read fails", alone, { result: "_ErrorUnexpected" }, undefined],
    ["a lone router that answers without a list", searched(alone), noList, foundNone],
    ["wired nodes, a device found", searched(wired), found, cables],
    ["wired nodes that have never searched", wired, none, "We only see one motion device."],
    ["a lone router, answered after the user has left", alone, { ...none, delay: 5000 }, undefined],
  ])("%s", async (_, arrange, answer, explanation) => {
    const app = await startMotion({ scene: "motionUnused", arrange });
    app.world.staging.add("/motionsensing/GetAvailableMotionSensingBots", answer);
    // The other list of devices has to lack its field as well, and at every read, so that the
    // widget meets the gap wherever it looks.
    if (answer === noList)
      app.world.staging.add("/motionsensing/GetActiveMotionSensingBots", { ...answer, times: "always" });
    await app.open("vantrel_monitoring");
    if ("delay" in answer) {
      // Leaves once the question is out but before its answer, which takes 5 seconds. The wait of
      // 8 seconds then outlasts it, so a late answer that still opened the explanation would be
      // noticed.
      await app.until(() => app.asked().includes("/motionsensing/GetAvailableMotionSensingBots"));
      await app.open("vantrel_wireless");
    }
    await app.wait(8);
    if (explanation) await app.sees(explanation);
    else await app.seesNo("It's lonely in here!");
  });
});

describe("the live view", () => {
  test.each([{}, { away: true }, { platform: "iPhone" as const }])(
    "shows where somebody moves: %j",
    async (options) => {
      const app = await watch(options);
      expect(app.texts(".legendEntry")).toEqual(["Kitchen speaker", "Living room", "Office", "Thermostat"]);
      orders.somebodyMoves(app.world, { near: "Office", seconds: 3, strength: 90 });
      await app.until("Motion Detected");
      expect(app.texts(".legendEntry.active")).toEqual(["Office"]);
      expect(app.all(".waves")[0]?.getAttribute("aria-label")).toBe("Strong motion near Office");
      await app.until("No Motion");
      expect(app.texts(".legendEntry.active")).toEqual([]);

      // The log may tell of motion but not hold the token, the owner's mail address or an auth
      // field. The default keeps the pattern meaningful if there is no token.
      const { token = "no token" } = app.sandbox.connectivity.getCredentials();
      expect(app.log.filter((line) => line.includes("MOTION")).join()).not.toMatch(
        new RegExp(`${token}|owner@|"auth"`),
      );
      // Only a phone with a host keeps this second log, so the status is looked for there alone.
      if (app.world.phone.hasHost)
        expect(JSON.stringify(app.world.log.entries)).toContain(
          '"vigilEngineStatus","data":{"run":true,"running":true}',
        );
    },
  );

  test("shows motion although the service knows neither a schedule nor every intensity", async () => {
    const app = await startMotion();
    const engine = motionEngine(app.world);
    // Overrides three fields of an otherwise complete configuration, so that a failure can be
    // traced to these nulls.
    const unknown = { schedules: null, until: null, updated: null };
    const output = [{ id: engine.id, engineconfig: { ...engine.config, ...unknown } }];
    app.world.staging.add(`GET ${enginesPath}`, { result: "OK", output, times: "always" });
    // Bound before the replacement below, which calls it; looking it up later would make the
    // replacement call itself.
    const publish = engine.publish.bind(engine);
    // Goes through text to turn each zero under "s" into null at any depth, and works on a copy,
    // so the engine's own data stays as it is.
    engine.publish = (event, data) =>
      publish(event, JSON.parse(JSON.stringify(data).replaceAll('"s":0', '"s":null')));
    await app.open("vantrel_monitoring");
    await app.until("No Motion");
    orders.somebodyMoves(app.world, { near: "Office" });
    await app.until("Motion Detected");
    expect(app.texts(".legendEntry.active")).toEqual(["Office"]);
  });

  test("older firmware has a status, but no legend", async () => {
    const app = await watch({ scene: "motionOldFirmware" });
    orders.somebodyMoves(app.world);
    await app.until("Motion Detected");
    expect(app.all(".legendEntry")).toEqual([]);
    expect(app.errors).toEqual([]);
  });

  test("beats every six seconds with one time stamp; leaving ends beats, socket and drawing", async () => {
    const app = await watch();
    await app.wait(12);
    await app.back();
    // Beats at 0, 6 and 12 seconds make three, and leaving adds a last one with `run` false. All
    // four share the time stamp of the visit.
    expect(beats(app).map(({ run }) => run)).toEqual([true, true, true, false]);
    expect(new Set(beats(app).map(({ timestamp }) => timestamp)).size).toBe(1);

    // Set up after leaving, so it counts only frames asked for once the view is gone. A minute
    // would have room for ten more beats, yet the total must stay at four.
    const frames = vi.spyOn(window, "requestAnimationFrame");
    await app.wait(60);
    expect([beats(app).length, connections(app), frames.mock.calls.length]).toEqual([4, 0, 0]);
    await app.tap("Vantrel Vigil");
    await app.until("No Motion");
  });

  test("the channel stays within the widget, and ends from any of its screens", async () => {
    const app = await watch();
    await app.open("vantrel_monitoring/tips");
    await app.tap("You can find more info in help.");
    // The tips keep the connection open but end the watching, so the two are checked apart; only
    // leaving the widget closes the connection.
    expect([connections(app), motionEngine(app.world).isWatched]).toEqual([1, false]);
    await app.open("vantrel_wireless");
    expect(connections(app)).toBe(0);
  });

  test("rests in the background, and comes back after the token has run out", async () => {
    const app = await watch();
    app.world.phone.pause();
    await app.wait(1);
    expect([connections(app), motionEngine(app.world).isWatched]).toEqual([0, false]);
    await app.wait(90);
    // Expires while the app rests, so the return has to get a new token before it can connect. No
    // restart means that the user stayed signed in.
    orders.tokensExpire(app.world, {});
    orders.somebodyMoves(app.world);
    app.world.phone.resume();
    await app.until("Motion Detected");
    expect(app.restarts).toBe(0);
  });

  test("a token that the service refuses, and for which there is no other, ends the sign-in", async () => {
    const app = await watch();
    await app.wait(61);
    orders.accountGetsPassword(app.world, { password: "Another-2026!" });
    // The end of the sign-in shows as a restart of the app, the very thing that must not happen
    // when a token has merely expired.
    await app.until(() => app.restarts > 0);
  });

  test("pauses after 15 minutes until it is resumed", async () => {
    const app = await watch();
    // The callbacks never run, which spares the test the drawing of 15 minutes of frames.
    vi.spyOn(window, "requestAnimationFrame").mockReturnValue(0);
    // 890 seconds is just short of the 900 of the pause, and 12 more pass it. Going to the tips
    // and back must not lift the pause; only the tap does.
    await app.wait(890);
    await app.seesNo("Resume Live Motion?");
    await app.wait(12);
    await app.open("vantrel_monitoring/tips");
    await app.back();
    expect(motionEngine(app.world).isWatched).toBe(false);
    await app.tap("Resume Live Motion?");
    await app.until("No Motion");
  });

  // Each row has the code shown, the reason reported and the trouble that causes both. The reasons
  // are compared exactly, including their capitals.
  test.each([
    ["M106", "Unknown", (world: World) => orders.readingsAreAbnormal(world, { seconds: 20 })],
    ["M105", "addBots", (world: World) => orders.engineStops(world, { reason: "addBots", restarts: true })],
    ["M100", "unknown", (world: World) => orders.engineStops(world, { restarts: true })],
  ])("shows and reports %s once, and recovers", async (errorCode, reason, trouble) => {
    const app = await watch();
    const logEvent = vi.spyOn(app.sandbox.mintReport, "logEvent");
    trouble(app.world);
    await app.until(`See what I can do (error code ${errorCode})`);
    await app.until("No Motion");
    // Comparing the whole list also proves that the error was reported once, however many times
    // the engine's state was read while it lasted.
    expect(logEvent.mock.calls.filter(([name]) => name.startsWith("MOTION"))).toEqual([
      ["MOTION: Error code found", expect.objectContaining({ errorCode, reason })],
    ]);
  });

  test("waits for an engine that restarts slowly after devices were changed", async () => {
    const app = await watch();
    await app.open("vantrel_monitoring/tips");
    // Set before the engine stops, so that this restart takes 40 seconds. At 38 there must be no
    // notice, and the 5 seconds after that cover the return.
    orders.engineTakes(app.world, { restart: 40 });
    orders.engineStops(app.world, { reason: "addBots", restarts: true });
    await app.open("vantrel_monitoring", { skipError: true });
    await app.wait(38);
    expect(app.all(".liveNotice")).toEqual([]);
    await app.until("No Motion", 5);
  });

  test("holds errors back for a minute after devices were changed, on that visit only", async () => {
    const app = await watch();
    await app.open("vantrel_monitoring/tips");
    // Without `restarts` the engine stays stopped, so the error is real and merely held back. It
    // is absent at 58 seconds and appears after the minute; the visit that follows has no
    // `skipError` and shows it.
    orders.engineStops(app.world, { reason: "addBots" });
    await app.open("vantrel_monitoring", { skipError: true });
    await app.wait(58);
    expect(app.all(".liveNotice")).toEqual([]);
    await app.sees("M105");
    await app.open("vantrel_monitoring/tips");
    await app.back();
    await app.sees("M105");
  });

  test("says when too few devices can sense", async () => {
    const app = await watch({
      arrange: (world) => {
        orders.deviceLeaves(world, { name: "Thermostat" });
        orders.nodeCannotSense(world, { name: "Office" });
        // Gives the first place among the sensing devices to a laptop. The legend is then down to
        // two names, and losing Office and the laptop leaves a single device.
        sensingOf(world.router).bots[0] = world.router.devices.find("Maya's laptop")?.deviceID ?? "";
      },
    });
    await app.sees("Location disabled");
    expect(app.texts(".legendEntry")).toEqual(["Living room", "Office"]);
    orders.deviceLeaves(app.world, { name: "Office" });
    orders.deviceLeaves(app.world, { name: "Maya's laptop" });
    void app.sandbox.sharedModels.devicelist?.deviceCollection.fetch();
    await app.until("We only see one motion device.");
  });

  test("ignores an outdated push, and takes a partial one", async () => {
    const app = await watch();
    // Older than the configuration that the app holds, so it must not stop the watching. The push
    // after it has no time stamp and just one field, and is applied.
    orders.enginePushes(app.world, { run: false, updated: "2020-01-01T00:00:00Z" });
    await app.wait(2);
    expect(motionEngine(app.world).isWatched).toBe(true);
    orders.enginePushes(app.world, { run: false });
    await app.until("Vantrel Vigil is OFF.");
  });
});

test("the hidden alert switch goes back when the service never shows the change", async () => {
  // The span of 10,080 is 7 × 24 × 60, the minutes of a week, which is why the text reads "all
  // day, every day".
  const schedules = [{ timeInstant: [0, 10_080], active: false }];
  const app = await watch({ arrange: (world) => orders.anotherPhoneWrites(world, { schedules }) });
  // The switch is in the page but hidden, so the test uncovers it before it can be seen and
  // toggled.
  document.querySelector(".motionAlerts")?.removeAttribute("hidden");
  await app.sees("Off all day, every day");
  await app.toggle("Motion Alerts");
  await app.until("On all day, every day");
  await app.wait(2);

  // From here the service accepts a write without ever showing it. The switch must return to on,
  // the last state that was confirmed, and not stay where the tap put it.
  orders.engineTakes(app.world, { write: "never" });
  await app.toggle("Motion Alerts");
  await app.until("Your changes were not saved. Please try again.");
  expect(await app.isOn("Motion Alerts")).toBe(true);
});

describe("switching on", () => {
  const off = (world: World) => orders.anotherPhoneWrites(world, { run: false });

  test("works after a subscription was refused while sensing was off; a refusal shows the error line", async () => {
    const app = await startMotion({ arrange: off });
    orders.subscriptionIsRefused(app.world);
    // Cuts off the first attempt to switch on. The second tap finds the service answering again,
    // and must also clear the error line.
    app.world.staging.add(`POST /api/engineconfigs/${motionEngine(app.world).configId}/run`, {
      cut: "request",
    });
    await app.open("vantrel_monitoring");
    await app.wait(6);
    await app.tap("Turn it back ON");
    await app.sees("Your changes were not saved. Please try again.");
    // A failed attempt must not start the heartbeats.
    expect(beats(app)).toEqual([]);

    await app.tap("Turn it back ON");
    await app.until("No Motion");
    await app.seesNo("Your changes were not saved");
    expect(app.world.router.settings.motionSensing.isMotionSensingEnabled).toBe(true);
  });

  // The first engine is ready within the minute, the second never is. `as const` keeps 50 and
  // "never" as literal types, which the order for the engine accepts.
  test.each([
    [50, "No Motion"],
    ["never", "error code M106"],
  ] as const)("has a minute: an engine that takes %s seconds ends with %s", async (start, ending) => {
    const app = await startMotion({ arrange: off });
    orders.engineTakes(app.world, { start });
    await app.open("vantrel_monitoring");
    await app.tap("Turn it back ON");
    // Still within the minute, so there is a spinner and no error yet. The 20 seconds that follow
    // reach past its end for both rows.
    await app.wait(48);
    expect([app.all(".liveNotice"), app.all(".vigil-loading").length]).toEqual([[], 1]);
    await app.until(ending, 20);
  });

  test("is left to the user, also after a tap on an alert", async () => {
    const app = await watch();
    await app.back();
    off(app.world);
    // Opened as by a tap on an alert. Half a minute later the engine must still be off, because
    // only the user's own tap may switch it on.
    await app.open("vantrel_monitoring", { shouldShowLiveView: true });
    await app.wait(30);
    expect(motionEngine(app.world).run).toBe(false);
    await app.tap("Turn it back ON");
    await app.until("No Motion");
  });
});

test("nothing starts while the app is put away, and every screen connects again on the return", async () => {
  const app = await watch();
  await app.open("vantrel_monitoring/tips");
  orders.phonePauses(app.world);
  orders.phoneResumes(app.world);
  // The tips do not watch the engine, yet they too must get their connection back.
  await app.until(() => connections(app) === 1, 10);

  // As when devices were added, and the router's answer comes late
  orders.phonePauses(app.world);
  orders.engineStops(app.world, { reason: "addBots", restarts: true });
  // Opened while the phone is still paused: nothing may connect before the return, and the errors
  // stay held back after it.
  await app.open("vantrel_monitoring", { skipError: true });
  await app.wait(3);
  expect([connections(app), motionEngine(app.world).isWatched]).toEqual([0, false]);
  orders.phoneResumes(app.world);
  await app.wait(3);
  expect(app.all(".liveNotice")).toEqual([]);
  await app.until("No Motion");
});

test("an error that outlasts a visit does not pause the next one", async () => {
  const app = await watch();
  orders.engineStops(app.world);
  await app.until("M100");
  await app.open("vantrel_monitoring/tips");
  await app.back();
  // Longer than the 900 seconds after which a live view pauses. Once the engine restarts, the
  // status must come back without a tap on the resume button.
  await app.wait(910);
  motionEngine(app.world).restart();
  await app.until("No Motion", 30);
});

test("leaving on an iPhone ends beats and socket", async () => {
  const app = await watch({ platform: "iPhone" });
  // Checked on its own for the iPhone, with two seconds for the leaving to take effect.
  await app.back();
  await app.wait(2);
  expect([connections(app), motionEngine(app.world).isWatched]).toEqual([0, false]);
});

test("the tips lead on to the help, whose answers unfold", async () => {
  const app = await startApp({ signedIn: "cloud", scene: "motionQuiet", screen: "vantrel_monitoring/tips" });
  await app.sees("TIP #4");
  await app.tap("You can find more info in help.");
  // Proves that the answer starts folded; without it, the last check would also pass for a text
  // that is open from the start.
  await app.seesNo("Notifications that you get when");
  await app.tap("What are motion alerts?");
  await app.sees("Notifications that you get when");
});
