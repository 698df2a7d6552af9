/*
 * Drives the screens for motion devices against a simulated router and cloud, and checks what the
 * page shows as well as what the router was asked and now holds. A test starts the app in a scene,
 * changes the world through `orders` or by writing into the router's state, then taps through the
 * page and waits for texts. Most of the cases follow a search for devices through leaving,
 * pausing, failing and repeating; the others cover removal, warnings, locking and the lonely
 * screen. The order of the steps matters: an order given before a tap shapes the search which that
 * tap begins, and one given after it disturbs a search under way.
 */
import { expect, test } from "vitest";
import { harbourHome } from "../../../../../simulator/home";
import { orders } from "../../../../../simulator/orders";
import { scanOf } from "../../../../../simulator/router/actions/motionScan";
import { sensingOf } from "../../../../../simulator/router/sensing";
import type { World } from "../../../../../simulator/world";
import { startApp } from "../../../../../testing/startApp";

/**
 * The request that a running search repeats. Tests count it to see whether polling goes on, and
 * replace its answer to disturb a search.
 */
const status = "/motionsensing/GetBotScanningStatus";

/**
 * Waiting for the Thermostat row means that the lists have been loaded before a test acts.
 * `senses` looks into the router's own state and not at the page, so it proves that a change was
 * really written.
 */
async function openDevices() {
  const app = await startApp({
    signedIn: "cloud",
    scene: "motionQuiet",
    screen: "vantrel_monitoring/manageDevices",
  });
  await app.until("Thermostat");
  const senses = (name: string) =>
    sensingOf(app.world.router).bots.includes(app.world.router.devices.find(name)?.deviceID ?? "");
  return { app, senses };
}

test("a search is left, picked up again, and one of its devices added", async () => {
  const { app, senses } = await openDevices();
  // 150 seconds outlast the minute spent away below, so the second visit meets a search that is
  // still running.
  orders.motionScanGoes(app.world, { seconds: 150 });
  await app.tap("Add smart home device");
  await app.until("This could take a few minutes.");
  await app.back();
  // A poll already under way may still be counted here. Without this pause it could arrive after
  // `polls` is taken and look like continued polling.
  await app.wait(1);
  const asked = (action: string) => app.asked().filter((name) => name === action).length;
  const polls = asked(status);
  await app.wait(60);
  // Leaving clears the timer of the scan. With a pause of 3 seconds between polls, a scan left
  // running would have added up to 20 in this minute.
  expect(asked(status)).toBe(polls);

  await app.tap("Add smart home device");
  await app.until("Devices found:");
  // One start for two visits: the second one reads the status "Running" and goes on polling
  // instead of starting over.
  expect(asked("/motionsensing/StartMotionSensingBotScanning")).toBe(1);
  expect(app.texts(".tickable")).not.toContain("Thermostat");
  await app.toggle("Front door");
  await app.tap("Add");
  await app.until(() => app.path === "vantrel_monitoring");
  expect(senses("Front door")).toBe(true);
});

// Both rows leave nothing to add, since a device that senses already does not count as addable. An
// old result like that is replaced by a new search, while one that offers a device is shown as it
// is.
test.each([
  ["has found nothing", []],
  ["has found only what senses already", ["Thermostat"]],
])("a search of weeks ago that %s is repeated, and no other", async (_, names) => {
  const { app } = await openDevices();
  const { devices } = app.world.router;
  const found = names.map((name) => devices.find(name)?.deviceID ?? "");
  // Writes a finished search into the router that this app neither started nor saw running, so its
  // result is not awaited and an empty one leads to a new start.
  Object.assign(scanOf(app.world.router), { status: "Success", found });
  await app.tap("Add smart home device");
  await app.until("Searching for devices...", 5);
  await app.until("Front door", 200);
  await app.back();
  await app.tap("Add smart home device");
  // The short limit is the proof: the result of the repeated search is shown at once, where
  // another search would not be done in time.
  await app.until("Front door", 5);
});

test("a search that ends without a device while the app is put away says so", async () => {
  const { app } = await openDevices();
  await app.tap("Add smart home device");
  await app.until("This could take a few minutes.");
  orders.phonePauses(app.world);
  await app.wait(150);
  // Emptied while the app is away, so the end without devices is the first thing it can read on
  // its return. The user's own search is still awaited, so the empty result is shown and not taken
  // for an old one that needs repeating.
  scanOf(app.world.router).found = [];
  orders.phoneResumes(app.world);
  await app.until("Devices found: 0", 10);
});

test("a search that fails says so, and offers another one", async () => {
  const { app } = await openDevices();
  // A status of "Error" counts as a failure when no addable device was found. Devices found in
  // spite of it would be listed.
  orders.motionScanGoes(app.world, { ending: "Error" });
  await app.tap("Add smart home device");
  await app.until("Oops, something went wrong.", 200);
  await app.seesNo("Devices found:");
  orders.motionScanGoes(app.world, { ending: "Success" });
  await app.tap("Search again");
  await app.until("Front door", 200);
});

test("a search whose status cannot be read ends with one alert and an offer to search again", async () => {
  const { app } = await openDevices();
  await app.tap("Add smart home device");
  await app.until("This could take a few minutes.");
  // Given after the search has begun, so it is the polls that fail. The fourth failure in a row
  // ends the scan, about 12 seconds later and well within the limit of 30. Just the first of them
  // is read loudly, the others quietly, hence the single alert.
  orders.answer(app.world, { action: status, result: "ErrorBusy", times: "always" });
  await app.until("Search again", 30);
  expect(app.log.filter((line) => line.includes("An unexpected error has occurred"))).toHaveLength(1);
});

test("a search that goes on while the internet is down is picked up afterwards", async () => {
  const { app } = await openDevices();
  await app.tap("Add smart home device");
  await app.until("This could take a few minutes.");
  orders.internetDown(app.world);
  await app.until("has no internet connection");
  await app.wait(20);
  orders.internetUp(app.world);
  // Nothing is tapped after the connection returns, so the page has to find its way back to the
  // search by itself.
  await app.until("Front door", 200);
});

test("a client device is removed after a question, and a node cannot be", async () => {
  const { app, senses } = await openDevices();
  await app.tap("Office");
  await app.sees("See details");
  await app.seesNo("Remove device");
  await app.back();
  await app.tap("Thermostat");
  await app.tap("Remove device");
  await app.sees("Are you sure you want to remove Thermostat");
  // The same label twice: the first tap chose the entry in the device's menu, this one confirms
  // the question.
  await app.tap("Remove device");
  await app.wait(3);
  expect(senses("Thermostat")).toBe(false);
  await app.seesNo("Thermostat");
});

test("a device that another phone has removed leaves the list when this one tries to", async () => {
  const { app } = await openDevices();
  const sensing = sensingOf(app.world.router);
  const thermostat = app.world.router.devices.find("Thermostat")?.deviceID;
  // Changes the router behind the app's back, so the page still shows a row for a device that no
  // longer senses.
  sensing.bots = sensing.bots.filter((id) => id !== thermostat);
  for (const name of ["Thermostat", "Remove device", "Remove device"]) await app.tap(name);
  await app.wait(3);
  expect(app.texts(".motionDevice .title")).not.toContain("Thermostat");
});

test.each(["Office", "Thermostat"])("the details of %s lead back to the motion devices", async (name) => {
  const { app } = await openDevices();
  await app.tap(name);
  await app.tap("See details");
  // A node leads to `routerDetails` and a client device to `detail`, so the pattern ignores case
  // to fit both.
  await app.until(() => /detail/i.test(app.path));
  await app.wait(1);
  await app.back();
  await app.until("Manage Devices");
});

test("the tips outlast a long absence, and end at the device list", async () => {
  const { app } = await openDevices();
  // "Read More Tips" opens the first tip, and four times "Next" leads to the fifth and last. The
  // absence must not lose that place.
  for (const name of ["Add smart home device", "Help", "Read More Tips", "Next", "Next", "Next", "Next"])
    await app.tap(name);
  orders.phonePauses(app.world);
  await app.wait(300);
  orders.phoneResumes(app.world);
  await app.wait(10);
  await app.sees("Tip 5 of 5");
  await app.tap("Back to Device List");
  await app.until("Select Devices");
});

/**
 * A home with the main router alone. Devices that name a node are dropped too, as their node is no
 * longer there.
 */
const loneRouter = {
  ...harbourHome(),
  nodes: harbourHome().nodes.slice(0, 1),
  devices: harbourHome().devices.filter(({ node }) => !node),
};

test.each([
  ["a single router", loneRouter, () => {}],
  [
    "a node with a cable",
    harbourHome(),
    (world: World) => orders.nodeConnects(world, { name: "Office", wired: true }),
  ],
])("removing the last motion device beside %s explains why nothing is sensed", async (_, home, arrange) => {
  const app = await startApp({
    signedIn: "cloud",
    home,
    scene: "motionQuiet",
    screen: "vantrel_monitoring/manageDevices",
    // Dropping one sensing device before the app starts leaves two, which brings the advice
    // awaited below. Removing the Thermostat then leaves one, and with it the matching consequence
    // in the question.
    arrange(world) {
      sensingOf(world.router).bots.shift();
      arrange(world);
    },
  });
  await app.until("You only have 2 devices");
  for (const name of ["Thermostat", "Remove device"]) await app.tap(name);
  await app.sees("Doing so will leave you with 1 motion device.");
  await app.tap("Remove device");
  await app.until("It's lonely in here!");
  await app.back();
  // Back from the lonely screen goes to the home screen, not to the device list that the last
  // device has just left.
  await app.until(() => app.path === "vantrel_homescreen");
});

test("a search is not polled while the app is put away, and is picked up on the return", async () => {
  const { app } = await openDevices();
  const polls = () => app.asked().filter((name) => name === status).length;
  await app.tap("Add smart home device");
  await app.until("This could take a few minutes.");
  orders.phonePauses(app.world);
  // Lets a poll that was under way finish before the count is taken. In the 30 seconds that
  // follow, an active scan would have asked about ten times.
  await app.wait(1);
  const before = polls();
  await app.wait(30);
  expect(polls()).toBe(before);
  orders.phoneResumes(app.world);
  await app.until("Devices found:", 130);
  await app.tap("Search again");
  await app.until("Devices found:", 130);
  await app.sees("Front door");
});

// `times` says how many reads get the odd answer before the router speaks for itself. With the old
// "Success" and nothing to add, read 1 starts a search; reads 2 and 3 come too early to be
// believed and count as failures 1 and 2 of the 4 that would end it.
test.each([
  { first: "{}", result: "OK", output: {}, times: 2 },
  { first: "empty", result: "OK", output: { remainingScanTime: "0", status: "" }, times: 2 },
  { first: "empty, also when the search has begun", result: "OK", output: {}, times: 5 },
  {
    first: "an old end, also when the search has begun",
    result: "OK",
    output: { status: "Success" },
    times: 3,
  },
  { first: "refused", result: "ErrorBusy", times: 1 },
])("a router whose first status is $first searches", async ({ first: _, ...answer }) => {
  const { app } = await openDevices();
  // `first` is taken out of the row above because it just names the case; the rest is the answer
  // itself.
  orders.answer(app.world, { action: status, ...answer });
  await app.tap("Add smart home device");
  await app.until("Devices found:", 200);
  await app.sees("Front door");
});

test("the search does not wait for a slow cloud, which tells what senses already", async () => {
  const app = await startApp({
    signedIn: "cloud",
    scene: "motionQuiet",
    screen: "vantrel_monitoring/deviceList",
    arrange(world) {
      // The cloud's record of the engine, which tells what senses already, is held back far longer
      // than the 2 seconds after which the search must have been started.
      const action = `GET /api/devices/${world.router.networkId}/engines`;
      orders.answer(world, { action, delay: 20_000, times: "always" });
      Object.assign(scanOf(world.router), { status: "", found: [] });
    },
  });
  await app.wait(2);
  expect(app.asked()).toContain("/motionsensing/StartMotionSensingBotScanning");
  await app.until("Devices found:", 200);
  // The late answer of the cloud must have been taken in by the time the results are listed, or
  // the Thermostat would be offered a second time.
  expect(app.texts(".tickable")).not.toContain("Thermostat");
});

test("the progress of a long search does not fall back while the app is put away", async () => {
  const { app } = await openDevices();
  // Without a progress bar this is NaN, and a comparison with NaN fails, so the test cannot pass
  // on a page that shows no progress.
  const progress = () => Number(document.querySelector("[role=progressbar]")?.getAttribute("aria-valuenow"));
  orders.motionScanGoes(app.world, { seconds: 240 });
  await app.tap("Add smart home device");
  await app.wait(150);
  const before = progress();
  orders.phonePauses(app.world);
  await app.wait(1);
  orders.phoneResumes(app.world);
  await app.wait(6);
  // After 150 of 240 seconds about 90 are left, which makes 63 percent. Measured against the usual
  // 120 seconds, the same 90 would drop to 25, so the scan after the return has to keep the longer
  // total.
  expect(progress()).toBeGreaterThan(before);
});

test("only a stopped engine locks the devices, and no partial or outdated push", async () => {
  const { app } = await openDevices();
  const isLocked = () => document.querySelector(".manageDevices .group[inert]") !== null;
  // Gives the push channel time to subscribe, as pushes from before that are lost and would prove
  // nothing.
  await app.wait(3);
  orders.enginePushes(app.world, { overallSensitivity: 32 });
  // The push before this one does not say whether the engine runs; this one says that it does not,
  // but carries an old time. Neither may lock the page.
  orders.enginePushes(app.world, { running: false, updated: "2020-01-01T00:00:00Z" });
  await app.wait(2);
  expect(isLocked()).toBe(false);
  orders.engineStops(app.world);
  await app.until(isLocked, 5);

  // The engine may have stopped for lack of a device, so the next visit can add one.
  await app.open("vantrel_monitoring/tips");
  // Opening the page anew resets its lock although the engine is still stopped. The visit to
  // another screen in between makes it a new opening.
  await app.open("vantrel_monitoring/manageDevices");
  await app.tap("Add smart home device");
  await app.until("Select Devices");
});

test.each([
  ["read on opening", false, 1],
  ["that cannot be read", true, 0],
])("devices behind a node that cannot sense, with a list of capable nodes %s", async (_, fails, warnings) => {
  const app = await startApp({
    signedIn: "cloud",
    scene: "motionQuiet",
    screen: "vantrel_monitoring/manageDevices",
    arrange(world) {
      orders.nodeCannotSense(world, { name: "Office" });
      // Puts a laptop among the sensing devices in place of the first one, so that a device
      // connected through the incapable node has a row.
      sensingOf(world.router).bots[0] = world.router.devices.find("Maya's laptop")?.deviceID ?? "";
      if (fails)
        world.staging.add("/motionsensing/GetMotionSensingCapableSlaves", {
          result: "OK",
          output: {},
          times: "always",
        });
    },
  });
  await app.until("Thermostat");
  // Counts the warnings of all rows together. If the list of capable nodes cannot be read, no row
  // may claim that its node is incapable.
  expect(app.all('.disc [aria-label="Warning"]')).toHaveLength(warnings);
});

test("the router's name is text in the lonely lines", async () => {
  // Holds a tag and a placeholder at once. It must appear letter for letter, neither parsed as
  // HTML nor filled in a second time by the translation.
  const name = "<img src=x>{routerName}";
  const home = harbourHome();
  const app = await startApp({
    signedIn: "cloud",
    home: { ...home, nodes: home.nodes.slice(0, 1).map((node) => ({ ...node, name })), devices: [] },
    scene: "motionUnused",
    screen: "vantrel_monitoring/lonelyDevice",
  });
  await app.until(`${name} needs to talk`, 10);
});

test("the lonely screen leads through the introduction to the search for devices", async () => {
  const app = await startApp({
    signedIn: "cloud",
    scene: "motionQuiet",
    screen: "vantrel_monitoring/lonelyDevice",
  });
  // No `lonelyViewType` is given here, so the page assumes that there are devices to add and
  // offers this button.
  await app.tap("I need to know more");
  await app.sees("Compatible devices may already be in your home");
  await app.tap("Check for Compatible Devices");
  await app.until("Devices found:", 300);
});

test("the owner of a lone router finds its first motion device, and then sees it at work", async () => {
  const app = await startApp({
    signedIn: "cloud",
    home: { ...harbourHome(), nodes: harbourHome().nodes.slice(0, 1) },
    scene: "motionUnused",
  });
  await app.tap("Vantrel Vigil");
  await app.tap("Check for Compatible Devices");
  await app.until("Devices found:", 200);
  await app.toggle("Thermostat");
  await app.tap("Add");
  await app.until("No Motion");
});

test.each([
  ["something", loneRouter, "We've detected compatible smart devices"],
  ["nothing", { ...loneRouter, devices: [] }, "Unfortunately we didn't find any devices"],
])("who comes back from a first search that found %s is told so", async (_, home, result) => {
  const app = await startApp({ signedIn: "cloud", home, scene: "motionUnused" });
  await app.tap("Vantrel Vigil");
  await app.until("Let's see if you have compatible devices.");
  await app.tap("Check for Compatible Devices");
  await app.until("Devices found:", 200);
  await app.back();
  // Coming back from the device list makes the lonely screen look for the obstacle again, which
  // replaces the newcomer's text with the outcome of the search.
  await app.until(result, 5);
});

test("older firmware is asked to update instead of searching", async () => {
  const app = await startApp({
    signedIn: "cloud",
    scene: "motionOldFirmware",
    screen: "vantrel_monitoring/manageDevices",
  });
  await app.tap("Add smart home device");
  await app.tap("update your firmware");
  await app.until(() => app.path === "vantrel_router_admin");
  // The button must stop at the firmware notice: if the device list had opened, its first act
  // would have been to read this status.
  expect(app.asked()).not.toContain(status);
});

test.each([
  ["", 1],
  [", unless the router does not tell where devices are connected", 0],
])("a wired node without devices on its Wi-Fi has a warning%s", async (_, warnings) => {
  const app = await startApp({
    signedIn: "cloud",
    scene: "motionQuiet",
    screen: "vantrel_monitoring/manageDevices",
    arrange: (world) => {
      orders.nodeConnects(world, { name: "Office", wired: true });
      const { devices } = world.router;
      // Bound because the original is called without its object once the method below has replaced
      // it.
      const list = devices.list.bind(devices);
      const isHidden = (name: string) => name === "parentDeviceID" && warnings === 0;
      // A reviver that returns undefined deletes the property at any depth, so the parent vanishes
      // from every device. In the case with a warning this is just a copy.
      devices.list = (revision) =>
        JSON.parse(JSON.stringify(list(revision), (name, value) => (isHidden(name) ? undefined : value)));
    },
  });
  await app.until("Office");
  const office = app.all(".motionDevice").find(({ textContent }) => textContent?.includes("Office"));
  // If the row is missing, this is undefined and has no length, so the test fails even where no
  // warning is expected.
  expect(office?.querySelectorAll('[aria-label="Warning"]')).toHaveLength(warnings);
});
