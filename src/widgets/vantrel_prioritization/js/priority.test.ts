/*
 * Drives the priority screens of the whole app against a simulated router, by the labels that a
 * user sees. Most tests start from withRule, change the world through its last argument or through
 * orders, act, and then compare the screen with what the router holds. The router's settings are
 * the measure of a save, and its log shows how many speed checks were started.
 */
import { expect, test } from "vitest";
import { orders } from "../../../../simulator/orders";
import { speedCheckOf } from "../../../../simulator/router/actions/healthcheck";
import type { SceneName } from "../../../../simulator/scenes";
import type { World } from "../../../../simulator/world";
import { type App, startApp } from "../../../../testing/startApp";
import type { DeviceEntry } from "../../../corvex-lib/corvex-vrex/actions/devicelist";

const screen = "vantrel_prioritization";
const notSaved = "Your data has not been saved.";
/**
 * The simulated router's own settings, not the app's model. Assigning to them acts like a change
 * made from elsewhere, which the app has yet to read.
 */
const qos = (app: App) => app.world.router.settings.qos;
const prioritized = (app: App) => qos(app).deviceRules.map(({ description }) => description);
const starts = (app: App) =>
  app.world.log.entries.filter(({ what }) => what.endsWith("StartHealthCheck")).length;

/** The game console has a rule, and the router knows a speed of 100 Mbps. */
const withRule = (isQoSEnabled: boolean, scene: SceneName[] = [], more?: (world: World) => void) =>
  startApp({
    signedIn: "local",
    screen,
    scene,
    arrange(world) {
      const { devices, settings } = world.router;
      const macAddress = devices.find("Game console")?.knownInterfaces[0]?.macAddress ?? "";
      const deviceRules = [
        { macAddress, description: "Game console", priority: "High", trafficType: "Video" },
      ];
      Object.assign(settings.qos, {
        isQoSEnabled,
        deviceRules,
        downstreamBandwidthbps: 1e8,
        upstreamBandwidthbps: 1e7,
      });
      // Comes last, so that a test can alter or remove what was arranged above.
      more?.(world);
    },
  });

async function removeFirstEntry(app: App) {
  // The first click uncovers the delete button that the second one needs. Both happen before the
  // first await, which lets a caller look at the screen before the router has answered.
  for (const control of [".trash", ".slidingButtons .delete"]) app.all(control)[0]?.click();
  await app.wait(1);
}

test("three devices get priority, and the check that follows outlives the screen", async () => {
  const longName = "The projector in the attic über the stairs";
  const app = await startApp({
    signedIn: "local",
    scene: "clock31MinutesOff",
    arrange: (world) => orders.deviceRenames(world, { name: "Holiday projector", to: longName }),
  });
  for (const name of ["Menu", "Priority", "Add a Device"]) await app.tap(name);
  for (const name of ["Game console", "Vacuum", longName]) await app.toggle(name);
  // Just the three ticked rows are still enabled, since the limit disables the others.
  expect(app.all(".tickable:enabled")).toHaveLength(3);
  await app.tap("Save");
  await app.until("We are running a speed check");
  await app.sees("Change");
  // The name is cut by bytes, not characters: the part that is kept has 31 characters but 32
  // bytes, as "ü" takes two in UTF-8.
  expect(prioritized(app)).toEqual(["Game console", "Vacuum", "The projector in the attic über"]);

  await app.back();
  await app.tap("Menu");
  // The check goes on after the screen is left, and meanwhile the menu does not offer another one.
  expect(app.texts(".menuItem:disabled")).toEqual(["Speed Check"]);
  await app.wait(90);
  expect(qos(app)).toMatchObject({
    isQoSEnabled: true,
    downstreamBandwidthbps: 312.4e6,
    upstreamBandwidthbps: 41.8e6,
  });
  // Opening and leaving screens during the check must not start a second one.
  expect(starts(app)).toBe(1);
  await app.tap("Priority");
  await app.sees("based on a speed of 312 Mbps");
  expect(app.errors).toEqual([]);
});

test("devices of one name are told apart by their addresses", async () => {
  let phones: DeviceEntry[] = [];
  const app = await withRule(true, [], ({ router: { devices } }) => {
    phones = [0, 1].map(() => devices.add({ name: "iPhone", kind: "smartphone" }));
    devices.setPresent("iPhone", false);
  });
  await app.tap("Add");
  // A phone with a connection is told by its IP address, and one without by its MAC address.
  const [away, home] = phones.map(
    ({ knownInterfaces, connections }) => connections[0]?.ipAddress ?? knownInterfaces[0]?.macAddress,
  );
  await app.toggle(`iPhone ${away}`);
  await app.toggle(`iPhone ${home}`);
  // The pattern is anchored: a device whose name is unique must show no address after it.
  await app.sees(/^Vacuum$/);
  await app.tap("Save");
  await app.until("Change");
  // The empty first text belongs to the game console, which shares its name with no other device.
  expect(app.texts(".deletableItem .subtitle")).toEqual(["", away, home]);
});

test("a console that has moved from the cable to Wi-Fi gets priority there, and keeps it while it is away", async () => {
  const name = "Game console";
  const app = await withRule(true, [], (world) => orders.deviceJoins(world, { name, wired: false }));
  const { devices } = app.world.router;
  const addresses = () => qos(app).deviceRules.map(({ macAddress }) => macAddress);
  const add = async (other: string) => {
    await app.tap("Add");
    await app.toggle(other);
    await app.tap("Save");
    await app.until(() => prioritized(app).includes(other));
  };
  await add("Vacuum");
  // The console's rule began with the address of its first known interface. Saving another device
  // must also bring that rule to the address now in use.
  expect(addresses()).toEqual([name, "Vacuum"].map((each) => devices.addressOf(each)));

  orders.deviceLeaves(app.world, { name });
  await app.wait(130);
  await add("Printer");
  // A save made while the console is away must not put its older address back.
  expect(addresses()[0]).toBe(devices.addressOf(name));
});

test.each<[string, (app: App) => Promise<void>]>([
  ["the switch", (app) => app.toggle("Prioritize Devices")],
  ["a removal", removeFirstEntry],
])(
  "%s gives priority to the address that a console has got, and opening the screen writes nothing",
  async (_, act) => {
    const app = await withRule(true, [], (world) => {
      const { deviceRules } = world.router.settings.qos;
      // Just the address differs from the console's rule, even the description is the same. The
      // screen still says "Front door", because an entry takes its name from the device.
      deviceRules.push({ ...deviceRules[0]!, macAddress: world.router.devices.addressOf("Front door") });
      orders.deviceJoins(world, { name: "Game console", wired: false });
    });
    const hasPriority = () =>
      qos(app).deviceRules.some(
        ({ macAddress }) => macAddress === app.world.router.devices.addressOf("Game console"),
      );
    await app.sees("Front door");
    // The rule still has the old address after the screen has opened, which shows that opening
    // alone has written nothing.
    expect(hasPriority()).toBe(false);
    await act(app);
    // In the removal case this also shows that the other device's rule went, since the console
    // still has one.
    await app.until(hasPriority);
  },
);

test("while the rules are unknown no device can be added, which would replace them", async () => {
  const refusal = { action: "/qos/GetQoSSettings", result: "_ErrorUnexpected", times: "always" } as const;
  const app = await startApp({ signedIn: "local", arrange: (world) => orders.answer(world, refusal) });
  await app.open(screen);
  await app.until("These settings could not be loaded.");
  await app.seesNo("Add a Device");
});

// The columns are the age of the last result in minutes, its exit code, its speed in Mbps and the
// number of new checks expected. A result is used again just if it is recent, successful and equal
// to the 100 Mbps that withRule stores.
test.each([
  [20, "Success", 100, 0],
  [31, "Success", 100, 1],
  [5, "NoInternet", 100, 1],
  // From the page for speed checks: priority doesn't divide it yet.
  [5, "Success", 312, 1],
])(
  "a result of %i minutes ago with %s and %i Mbps takes %i checks",
  async (minutes, exitCode, speed, checks) => {
    const app = await withRule(false, [], ({ router }) => {
      // The age is taken from the router's clock: 20 minutes are 1,200,000 ms before its present
      // time.
      const timestamp = new Date(router.now - minutes * 60_000).toISOString();
      speedCheckOf(router).results.push({
        timestamp,
        speedTestResult: { exitCode, downloadBandwidth: speed * 1000 },
      });
    });
    expect(app.all(".addDevices:disabled")).toHaveLength(1);
    await app.toggle("Prioritize Devices");
    // 312 Mbps is what a new check measures here, so this number shows that the old result was not
    // used.
    await app.until(`speed of ${checks ? 312 : 100} Mbps`);
    expect(starts(app)).toBe(checks);
  },
);

test("priority can be turned off though its only device is gone", async () => {
  const app = await withRule(true, [], (world) => {
    orders.deviceLeaves(world, { name: "Game console" });
    // The rule stays on the router, but its device can no longer be looked up, so the screen has
    // no entry to show. The switch must remain as long as priority is on.
    world.router.devices.deleteOffline();
  });
  await app.sees("Add up to 3 devices to prioritize.");
  await app.seesNo("We are prioritizing your devices");
  await app.toggle("Prioritize Devices");
  await app.until(() => !qos(app).isQoSEnabled);
  await app.seesNo("Prioritize Devices");
});

const problem = "We had a problem measuring your available speed.";
// Three ways to fail: no connection to the internet, a check that yields no results, and a router
// that is busy. The busy answer comes twice, so a single repeated start would not get past it.
test.each<[string, (world: World) => void]>([
  [problem, (world) => orders.internetDown(world, { wan: true })],
  [
    problem,
    ({ staging }) =>
      staging.add("/healthcheck/GetHealthCheckResults", { result: "OK", output: { healthCheckResults: [] } }),
  ],
  [
    "Speed check is busy right now.",
    ({ staging }) =>
      staging.add("/healthcheck/StartHealthCheck", { result: "ErrorHealthCheckAlreadyRunning", times: 2 }),
  ],
])("a failed check turns priority off and stores no speed: %s", async (message, fail) => {
  const app = await withRule(false);
  fail(app.world);
  await app.toggle("Prioritize Devices");
  await app.until(message);
  // 1e8 is the speed from withRule. A failed check must leave it as it was.
  expect(qos(app)).toMatchObject({ isQoSEnabled: false, downstreamBandwidthbps: 1e8 });
  await app.back();
  await app.until("We had a problem turning on device prioritization.");
});

// The phone cannot see how the check ended. An unchanged 1e8 counts as a failure and turns
// priority off, while a new value, 5e7 for 50 Mbps, is taken as a result.
test.each([
  [false, 1e8],
  [true, 5e7],
])("after a check that a lost Wi-Fi has ended, priority is on: %s, with %i bps", async (isOn, speed) => {
  const app = await withRule(false);
  await app.toggle("Prioritize Devices");
  await app.wait(5);
  orders.phoneLeavesWifi(app.world);
  await app.wait(60);
  // Priority is already on at the router while the check runs, so a failure has to switch it off
  // again.
  expect(qos(app).isQoSEnabled).toBe(true);
  // Another phone may have measured the line meanwhile.
  qos(app).downstreamBandwidthbps = speed;
  orders.phoneJoinsWifi(app.world);
  await app.until(isOn ? "speed of 50 Mbps" : problem);
  // Leaves time for a late write that would change the outcome.
  await app.wait(5);
  expect(qos(app)).toMatchObject({ isQoSEnabled: isOn, downstreamBandwidthbps: speed });
  if (!isOn) return;
  await app.toggle("Prioritize Devices");
  await app.wait(2);
  await app.seesNo(problem);
});

test.each([1, 60])(
  "a check during which the app was closed is made up for %i s later, once",
  async (seconds) => {
    const app = await startApp({ signedIn: "local", screen });
    await app.tap("Add a Device");
    await app.toggle("Vacuum");
    await app.tap("Save");
    await app.until("We are running a speed check");
    await app.restart();
    await app.wait(seconds);
    // The closed app has left priority on without a speed, which is the state that the next
    // opening must recognise.
    expect(qos(app)).toMatchObject({ isQoSEnabled: true, downstreamBandwidthbps: 0 });
    await app.open(screen);
    await app.until("speed of 312 Mbps");
    await app.back();
    // A missing upload speed alone is no reason for another check. The two starts counted below
    // are the interrupted check and the one that made up for it.
    Object.assign(qos(app), { upstreamBandwidthbps: 0 });
    await app.restart();
    await app.open(screen);
    await app.wait(5);
    expect(starts(app)).toBe(2);
  },
);

test("switched off during its check, priority takes the result and stays off", async () => {
  const app = await withRule(false);
  await app.toggle("Prioritize Devices");
  await app.wait(5);
  await app.toggle("Prioritize Devices");
  await app.until("We are shutting down speed check...");
  await app.wait(40);
  // The result is stored although priority is off by then, and storing it must not switch priority
  // on.
  expect(qos(app)).toMatchObject({ isQoSEnabled: false, downstreamBandwidthbps: 312.4e6 });
});

test("a check by hand is stopped, then run to its end", async () => {
  const app = await withRule(true);
  orders.lineMeasures(app.world, { download: 1500 });
  await app.tap("100 Mbps");
  await app.tap("Run Speed Check");
  await app.wait(8);
  await app.tap("Stop Speed Check");
  await app.until("Run Speed Check", 5);
  // The stopped check has no result, so the stored speed is shown again.
  expect(app.texts(".number")).toEqual(["100"]);
  await app.tap("Run Speed Check");
  await app.until("1500");
  // The screen counts in Mbps and the router in bits per second, so 1500 becomes 1.5e9.
  expect(qos(app).downstreamBandwidthbps).toBe(1.5e9);
});

test("failed saves leave what the router holds, and the last device takes the switch with it", async () => {
  const app = await withRule(true);
  // Each call makes one save fail; the one after it goes through.
  const refuse = () => app.world.staging.add("/qos/SetQoSSettings", { result: "_ErrorUnexpected" });
  refuse();
  await app.tap("Add");
  await app.toggle("Vacuum");
  await app.tap("Save");
  await app.until(notSaved);
  expect(await app.isOn("Vacuum")).toBe(true);
  // The first step back undoes the unsaved tick and stays on the screen, and the second one leaves
  // it.
  await app.back();
  expect(await app.isOn("Vacuum")).toBe(false);
  await app.back();

  refuse();
  // Not awaited yet: the entry must vanish at once and return when the router refuses the removal.
  const removal = removeFirstEntry(app);
  expect(app.all(".deletableItem")).toHaveLength(0);
  await removal;
  await app.until(notSaved);
  expect(app.all(".deletableItem")).toHaveLength(1);

  await removeFirstEntry(app);
  await app.until("Add up to 3 devices");
  expect(qos(app)).toMatchObject({ isQoSEnabled: false, deviceRules: [] });
});

test("video calls are switched on a router that has no other priority", async () => {
  const app = await startApp({
    signedIn: "local",
    scene: "videoCalls",
    screen,
    arrange: ({ router }) => {
      router.services.switch("/qos/QoS", false);
      // The router refuses each request for these settings, so a screen that depended on them
      // would show a failure.
      router.world.staging.add("/qos/GetQoSSettings", { result: "_ErrorUnknownAction", times: "always" });
    },
  });
  await app.tap("Video Calls");
  await app.toggle("Video Calls");
  await app.until(() => app.world.router.settings.lvvp.isEnabled);
  await app.wait(5);
  await app.seesNo(notSaved);
  expect(await app.isOn("Video Calls")).toBe(true);
});

test("video calls and priority by device switch each other off, or neither changes", async () => {
  const app = await withRule(true, ["videoCalls", "withoutSpeedTest"]);
  // Video calls first, then priority by device.
  const states = () => [app.world.router.settings.lvvp.isEnabled, qos(app).isQoSEnabled];
  // Devices are added on the inner screen.
  expect(app.all(".addDevices")).toEqual([]);
  await app.tap("Video Calls");
  await app.toggle("Video Calls");
  await app.until("We turned OFF priority by device");
  expect(states()).toEqual([true, false]);
  await app.back();
  await app.tap("By device");
  await app.sees("Home phone");

  // Turning priority on has to switch video calls off. When the router refuses that, the states
  // must stay "On" and "Off", not end with both on.
  app.world.staging.add("/lvvp/SetLVVPSettings", { result: "_ErrorUnexpected" });
  await app.toggle("Prioritize Devices");
  await app.until(notSaved);
  await app.back();
  expect(app.texts(".row .value")).toEqual(["On", "Off"]);
  await app.tap("By device");
  await app.seesNo(notSaved);
  await app.toggle("Prioritize Devices");
  await app.until("We turned OFF Video Calls");
  expect(states()).toEqual([false, true]);
});

test("on a gaming router a device's screen leads to its priority and back", async () => {
  const app = await startApp({
    signedIn: "local",
    scene: "mobileGaming",
    screen: "vantrel_devicelist",
    arrange: ({ router }) => Object.assign(router.settings.qos, { maxPrioritizedDevices: 5 }),
  });
  await app.tap("Game console");
  await app.tap("Priority By Device");
  // The router's own maximum replaces the usual 3, here and in the help text.
  await app.sees("choose up to 5");
  await app.tap("Learn more about Mobile Gaming");
  await app.sees("up to 5 phones");
  await app.back();
  await app.tap("Add a Device");
  await app.toggle("Game console");
  await app.tap("Save");
  await app.until("Prioritize Devices");
  await app.back();
  expect(app.path).toBe("vantrel_devicelist/detail");
  expect(app.texts(".priority")[0]).toContain("On");
});

test("removing the last entry does not switch priority on, nor video calls off", async () => {
  const app = await startApp({
    signedIn: "local",
    scene: "videoCalls",
    screen: `${screen}/index`,
    arrange: ({ router }) => Object.assign(router.settings.lvvp, { isEnabled: true }),
  });
  await removeFirstEntry(app);
  await app.until("Add up to 3 devices");
  expect(qos(app)).toMatchObject({ isQoSEnabled: false, applicationRules: [] });
  // Video calls go off when priority goes on, so a removal that saves the settings with priority
  // off must leave them alone.
  expect(app.world.router.settings.lvvp.isEnabled).toBe(true);
});

test.each<[string, (app: App) => Promise<void>]>([
  ["the switch", (app) => app.toggle("Prioritize Devices")],
  ["a removal", removeFirstEntry],
  [
    "a selection",
    async (app) => {
      await app.tap("Add");
      await app.toggle("Vacuum");
      await app.tap("Save");
    },
  ],
  [
    "a check by hand",
    async (app) => {
      for (const name of ["100 Mbps", "Run Speed Check"]) await app.tap(name);
    },
  ],
])("%s keeps a rule that was added on the web in the meantime", async (_, act) => {
  const app = await withRule(true);
  // Taken before the web rule arrives, for the comparison at the end of the test.
  const before = JSON.stringify(qos(app));
  const portRanges = [{ from: 5060, to: 5061 }];
  const applicationRules = [{ description: "Radio", trafficType: "Voice", portRanges }];
  Object.assign(qos(app), { applicationRules });
  await act(app);
  // Long enough for the speed check that some of these actions start.
  await app.wait(45);
  expect(qos(app).applicationRules).toEqual(applicationRules);
  // With the web rule taken out again, the settings must still differ from before. Otherwise the
  // test would also pass if the action had written nothing.
  expect(JSON.stringify({ ...qos(app), applicationRules: [] })).not.toBe(before);
});

test("an application from the web stands among the choices, and gives its place to a device", async () => {
  const app = await withRule(true, ["videoCalls"]);
  await app.open(`${screen}/index`);
  await app.tap("Add");
  expect(await app.isOn("Home phone")).toBe(true);
  await app.toggle("Home phone");
  await app.toggle("Vacuum");
  await app.tap("Save");
  await app.until(() => qos(app).applicationRules.length === 0);
  // Sorted, because the order of the rules is not what is tested.
  expect(prioritized(app).toSorted()).toEqual(["Game console", "Vacuum"]);
});

test("rules and speeds that the router leaves out take their defaults", async () => {
  const app = await withRule(true, [], ({ router: { settings } }) => {
    const { isQoSEnabled, deviceRules, maxDescriptionLength } = settings.qos;
    const rules = deviceRules.map(({ macAddress }) => ({ macAddress, priority: "Low", trafficType: null }));
    // Replaces the whole object, so that the speeds, the application rules and the description are
    // really absent and not just empty.
    Object.assign(settings, { qos: { isQoSEnabled, maxDescriptionLength, deviceRules: rules } });
  });
  // The rule has no description here, so the name can come just from the device.
  await app.sees("Game console");
  await app.toggle("Prioritize Devices");
  await app.until(() => !qos(app).isQoSEnabled);
  // Turning the switch off writes the settings back, which shows the defaults that were filled in.
  // "Low" stays as it was, and the null traffic type becomes "Video".
  expect(qos(app)).toMatchObject({
    isQoSAutoPrioritizingEnabled: false,
    upstreamBandwidthbps: 0,
    deviceRules: [{ priority: "Low", trafficType: "Video", description: "" }],
    applicationRules: [],
  });
});
