/*
 * Runs the slow-internet wizard in a started app, tapping through it by its visible labels.
 * Progress lives in `sessionStorage` under `troubleshooting_` keys, so the tests seed or read
 * those keys to stand for checks that were done. Between them they follow the wizard from the
 * dashboard tile to its closing event, the ways out to the speed tests, and the restart.
 */
import { expect, test, vi } from "vitest";
import { startApp } from "../../../../../testing/startApp";
import { settings } from "../../../../runtime/settings";

const checklist = "vantrel_troubleshooting/confirmNotNetwork";

test("the tile begins a fresh run, and the closing event carries what was checked", async () => {
  const app = await startApp({ signedIn: "local" });
  const logEvent = vi.spyOn(app.sandbox.mintReport, "logEvent");
  // This is left over from an earlier run: the tile has to clear it, or "Checked" would show after
  // Start.
  sessionStorage.setItem("troubleshooting_isSpeedTestChecked", "true");
  await app.tap("Internet slow?");
  await app.tap("Start");
  await app.seesNo("Checked");

  // The record is filled only now, because the tap on the tile would have wiped it.
  const channels = [{ channel: 1, band: "2.4GHz", optimizedChannel: 6 }];
  sessionStorage.setItem("troubleshooting_isSpeedTestChecked", "true");
  sessionStorage.setItem("troubleshooting_isChannelOptimized", "true");
  sessionStorage.setItem(
    "troubleshooting_channelOptimized_channels",
    JSON.stringify([{ isOptimized: true, channels }]),
  );
  // Skip and back return to the checklist, which offers "Continue" once something counts as
  // checked.
  await app.tap("Skip");
  await app.back();
  await app.tap("Continue");
  await app.tap("Continue");
  await app.tap("Close Troubleshooter");
  // The speed test is marked as checked but no speeds were stored, hence the dashes; `result` is
  // the channel list out of the stored entry.
  expect(logEvent).toHaveBeenCalledWith("TroubleShooter - Close", {
    speedTest: { downloadMbps: "---", uploadMbps: "---" },
    channelOptimizer: { isOptimized: true, result: channels },
  });
  expect([app.path, sessionStorage.getItem("troubleshooting_isChannelOptimized")]).toEqual([
    "vantrel_homescreen",
    "false",
  ]);
});

test.each([
  { view: "selection", options: { signedIn: "local" } },
  { view: "intro", options: { signedIn: "cloud", away: true } },
  { view: "introThirdParty", options: { signedIn: "local", scene: "withoutSpeedTest" } },
] as const)("the speed row opens $view, which leads back", async ({ view, options }) => {
  const app = await startApp({ ...options, screen: checklist });
  await app.tap("Check internet speeds");
  expect(app.path).toBe(`vantrel_nodes_speed_test/${view}`);
  await app.back();
  expect(app.path).toBe(checklist);
});

test("a single router has no channels to optimize", async () => {
  const app = await startApp({ signedIn: "local", scene: "plainRouter" });
  // With one check done the checklist offers "Continue", and seeing that first proves the page is
  // drawn before the missing row is looked for.
  sessionStorage.setItem("troubleshooting_isSpeedTestChecked", "true");
  await app.open(checklist);
  await app.sees("Continue");
  await app.seesNo("Optimize channels");
});

test("a visit to the outside speed check counts as checked", async () => {
  const app = await startApp({ signedIn: "local", screen: "vantrel_troubleshooting/externalSpeedTest" });
  const { name, address } = settings.speedTests.provider;
  await app.tap(name);
  expect(JSON.stringify(app.world.phone.browser)).toContain(address);
  app.world.phone.closeBrowser();
  await app.open(checklist);
  await app.sees("Checked");
});

test("the restart ends on the dashboard", async () => {
  const app = await startApp({ signedIn: "local", screen: "vantrel_troubleshooting/stillHaveIssues" });
  await app.tap("Restart Router");
  // The first tap only raises `RESTART`; this one answers the question that comes before the
  // reboot.
  await app.tap("Restart");
  await app.until(() => app.path === "vantrel_homescreen", 300);
  expect(app.asked()).toContain("/core/Reboot");
});
