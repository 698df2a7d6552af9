import { expect, test, vi } from "vitest";
import { orders } from "../../../../simulator/orders";
import type { World } from "../../../../simulator/world";
import type { StartOptions } from "../../../../testing/arrange";
import { type App, startApp } from "../../../../testing/startApp";
import { getDisplayDate } from "./displayDate";

const trouble = "We're having trouble communicating with the server.";
const goodNews = "No one's tried any funny business yet.";
const network = (world: World) => `GET /bastion-service/rest/networks/${world.router.networkId}`;
const logReads = (app: App) => app.sent.filter(({ url }) => url.includes("securitylogs"));
const forgetEvents = ({ cloud }: World) => {
  for (const { blocked } of cloud.networks) blocked.length = 0;
};

async function start(options: StartOptions = {}) {
  const app = await startApp({
    signedIn: "cloud",
    scene: "networkSecurity",
    screen: "vantrel_network_security",
    ...options,
  });
  await app.wait(4);
  return app;
}

/** Answers a function that scrolls to the row that the log observes. */
function fakeScrolling() {
  let report = () => {};
  class Observer {
    constructor(listener: (reports: unknown[]) => void) {
      report = () => listener([{ isIntersecting: true }]);
    }
    observe() {}
    disconnect() {}
  }
  vi.stubGlobal("IntersectionObserver", Observer);
  return () => report();
}

test.each([
  ["2026-09-30T23:30:00-11:00", "September 30, 2026"],
  ["2026-09-30T00:30:00", "September 30, 2026"],
  ["", ""],
])("the signature date %j reads %j", (dateTime, shown) => {
  expect(getDisplayDate(dateTime)).toBe(shown);
});

test("the dashboard counts the last 30 days and all time", async () => {
  const app = await start({ away: true });
  expect(app.texts(".count")).toEqual(["1030", "420", "3"]);
  await app.sees("up to date as of September 30, 2026");
  await app.seesNo(goodNews);
});

test("good news needs an answer", async () => {
  const app = await start({
    arrange: (world) => {
      forgetEvents(world);
      world.staging.add(`${network(world)}/securitycountersummary`, {
        result: "OK",
        output: { threats: "many" },
        times: "always",
      });
    },
  });
  await app.until(trouble);
  await app.seesNo(goodNews);
  expect(app.texts(".count")).toEqual([]);
});

test("a silent cloud does not keep the user from the switch", async () => {
  const app = await start({
    arrange: (world) =>
      world.staging.add(`${network(world)}/securitycountersummary`, { silent: true, times: "always" }),
  });
  await app.sees("Please wait");
  await app.wait(8);
  await app.seesNo("Please wait");
  await app.tap("Settings");
  await app.toggle("Network Security");
  await app.wait(3);
  expect(app.world.router.settings.networkSecurity.isThreatDetectionEnabled).toBe(false);
  await app.back();
  await app.until(trouble);
  await app.tap("Try again");
  await app.sees("Please wait");
});

test("without an account the switch works, and the cloud is not asked", async () => {
  const app = await start({ signedIn: "local" });
  await app.sees("Log in with your Vantrel account");
  await app.tap("Settings");
  orders.deviceGetsRule(app.world, { name: "Leo's tablet" });
  await app.toggle("Network Security");
  await app.wait(3);
  expect(app.world.router.settings.networkSecurity).toMatchObject({
    isThreatDetectionEnabled: false,
    isMaliciousWebsiteDetectionEnabled: false,
    isParentalControlEnabled: true,
    engineConfigs: { profiles: { deviceSpecificProfiles: [{}] } },
  });
  await app.back();
  await app.sees("Network Security is OFF");
  await app.tap("Go to Settings");
  await app.sees("Turn Network Security ON");
  expect(app.sent.filter(({ url }) => url.includes("bastion"))).toEqual([]);
});

test("a refused switch goes back, and each flag keeps its own value", async () => {
  const app = await start({
    arrange: (world) => {
      forgetEvents(world);
      world.router.settings.networkSecurity.isMaliciousWebsiteDetectionEnabled = false;
    },
  });
  await app.sees(goodNews);
  await app.tap("Settings");
  orders.scene(app.world, { name: "parentalControlFails" });
  await app.toggle("Network Security");
  await app.until("cannot be turned ON/OFF");
  await app.wait(1);
  expect(await app.isOn("Network Security")).toBe(true);
  const { parentalControlSettings } = await import("../../../extensions/models/parentalControls/settings");
  expect(parentalControlSettings.get("isMaliciousWebsiteDetectionEnabled")).toBe(false);
  await app.toggle("Network Security");
  await app.wait(3);
  await app.seesNo("cannot be turned ON/OFF");
});

test("the website log names the devices, shows addresses as text, and asks for one page at a time", async () => {
  const app = await start({
    scene: [],
    arrange(world) {
      // By its second address
      orders.deviceJoins(world, { name: "Leo's tablet", wired: true });
      orders.scene(world, { name: "networkSecurity" });
    },
  });
  const scroll = fakeScrolling();
  await app.tap("Malicious Websites Blocked");
  await app.until("Threats in the last 30 days: 3");
  expect(app.texts("#log_0, #log_2")).toEqual([
    expect.stringMatching(/\d{4} \| .* Blocked site: free-prizes.example\/claim Device: Leo's tablet$/),
    expect.stringContaining("<img src=x onerror=alert(1)>.example Device: Disconnected"),
  ]);
  scroll();
  scroll();
  await app.wait(2);
  expect([logReads(app).length, app.all(".log li").length]).toEqual([2, 100]);

  // A page without records ends the log.
  forgetEvents(app.world);
  for (const _ of [1, 2]) {
    scroll();
    await app.wait(2);
  }
  expect([logReads(app).length, app.all(".log li").length]).toEqual([3, 100]);
});

test("a log says that nothing was found only after an answer, which may lack its fields", async () => {
  const app = await start();
  const action = `${network(app.world)}/securitylogs`;
  orders.answer(app.world, { action, result: "NOT_FOUND" });
  await app.tap("Network Threats Blocked");
  await app.until(trouble);
  await app.seesNo("haven't found any threats yet");
  orders.answer(app.world, { action, result: "OK", output: {} });
  await app.tap("Close");
  await app.tap("Try again");
  await app.until("haven't found any threats yet");
});

test("a malformed record neither hides the others of its log nor makes it look empty", async () => {
  const app = await start();
  const malformed = { time: null };
  for (const securitylog of [
    [malformed],
    [malformed, { time: app.world.clock.now(), ruleName: "Port scan" }],
  ]) {
    const { length } = securitylog;
    app.world.staging.add(`${network(app.world)}/securitylogs`, {
      result: "OK",
      output: { securitylog, pagination: { returned: length, total: length } },
    });
  }
  await app.tap("Network Threats Blocked");
  await app.until(trouble, 5);
  await app.tap("Try again");
  await app.until("Port scan", 5);
});

test("the website log is read although the home has no devices", async () => {
  const app = await start({ scene: ["networkSecurity", "noDevices"] });
  fakeScrolling();
  await app.tap("Malicious Websites Blocked");
  await app.until("free-prizes.example");
});
