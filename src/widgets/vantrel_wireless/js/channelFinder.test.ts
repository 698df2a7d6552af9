import { expect, test, vi } from "vitest";
import { orders } from "../../../../simulator/orders";
import { channelScanOf } from "../../../../simulator/router/actions/nodes/channels";
import type { World } from "../../../../simulator/world";
import { startApp } from "../../../../testing/startApp";

const screen = "vantrel_wireless/channelOptimizer";
const improved = "We improved your Wi-Fi speed and bandwidth in one area.";
const issue = "We ran into a problem running channel finder.";

test("the first scan tells what changed, the second that nothing did", async () => {
  const app = await startApp({
    signedIn: "local",
    screen: "vantrel_wireless",
    arrange: ({ router }) => {
      router.settings.dfs.isDFSEnabled = true;
    },
  });
  await app.tap("Advanced Wi-Fi Settings");
  await app.tap("Channel Finder");
  await app.seesNo("Auto Channel Finder");
  await app.tap("Scan Channels");
  await app.until("Scanning Channels");
  await app.back();
  expect(app.path).toBe(screen);
  await app.until(improved, 150);
  await app.sees("Office");
  await app.seesNo("Living room");
  expect(JSON.parse(sessionStorage.getItem("troubleshooting_channelOptimized_channels") ?? "")).toMatchObject(
    [
      { deviceName: "Living room", deviceIcon: "qx300" },
      { isOptimized: true, channels: [{ channel: 6 }, { channel: 36, optimizedChannel: 100 }] },
    ],
  );

  await app.tap("Technical details");
  await app.sees("Living room");
  expect(app.texts(".channelDetails td").at(-1)).toMatch(/^Channel 36\s+100 \(DFS\)$/);
  await app.back();
  await app.tap("Done");
  await app.tap("Channel Finder");
  await app.tap("Scan Channels");
  await app.until("already in the best configuration", 150);
  await app.tap("Done");
  await app.back();
  expect(app.path).toBe("vantrel_wireless");
});

test.each<[string, (world: World) => unknown, string]>([
  [
    "hides its scan behind a short list",
    (world) => orders.channelScanGoes(world, { hides: "short" }),
    improved,
  ],
  ["hides its scan behind no list", (world) => orders.channelScanGoes(world, { hides: "missing" }), improved],
  ["never finishes", (world) => orders.channelScanGoes(world, { neverEnds: true }), issue],
  ["is scanning already", ({ router }) => (channelScanOf(router).isRunning = true), "is already running"],
])("a router that %s", async (_, arrange, outcome) => {
  const app = await startApp({ signedIn: "local", screen: [screen, { troubleshooting: true }] });
  arrange(app.world);
  await app.sees("If we find a better channel");
  await app.tap("Scan Channels");
  await app.until(outcome, 300);
  await app.seesNo("Scanning Channels");
  expect(sessionStorage.getItem("troubleshooting_isChannelOptimized")).toBe("true");
});

test("three minutes of failed reads end the scan", async () => {
  const app = await startApp({ signedIn: "local", screen });
  await app.tap("Scan Channels");
  await app.until("Scanning Channels");
  app.world.staging.add("/nodes/setup/GetSelectedChannels", { cut: "request", times: "always" });
  await app.wait(280);
  await app.sees("Scanning Channels");
  await app.until(issue, 60);
});

test("a phone that has slept during a long scan follows it on, though its Wi-Fi is slow to return", async () => {
  const app = await startApp({ signedIn: "local", screen });
  orders.channelScanGoes(app.world, { hides: "short" });
  await app.tap("Scan Channels");
  const read = "/nodes/setup/GetSelectedChannels";
  await app.until(() => app.asked().filter((action) => action === read).length > 2, 200);
  vi.setSystemTime(Date.now() + 10 * 60_000);
  app.world.staging.add(read, { cut: "request", times: 4 });
  await app.until(improved, 100);
});

test("a phone that was locked during a scan shows the result at once", async () => {
  const app = await startApp({ signedIn: "local", screen, scene: "meshOfEight" });
  await app.tap("Scan Channels");
  await app.until("Scanning Channels");
  await app.wait(5);
  vi.setSystemTime(Date.now() + 10 * 60_000);
  app.world.clock.advance(0);
  await app.until(improved, 20);
});

test("a node that is unplugged during the scan does not hide what changed on the others", async () => {
  const app = await startApp({ signedIn: "local", screen });
  await app.tap("Scan Channels");
  await app.until("Scanning Channels");
  orders.scene(app.world, { name: "officeOffline" });
  await app.until(improved, 400);
  await app.sees("Living room");
});

test("a scan runs from away too", async () => {
  const app = await startApp({ signedIn: "cloud", away: true, screen });
  await app.tap("Scan Channels");
  await app.until(improved, 150);
});

test("the automatic channel finder is kept in the cloud", async () => {
  const app = await startApp({ signedIn: "cloud", scene: "meshOfEight" });
  await app.wait(3);
  await app.open(screen);
  await app.toggle("Auto Channel Finder");
  await app.wait(2);
  await app.back();
  await app.open(screen);
  await app.wait(2);
  expect(await app.isOn("Auto Channel Finder")).toBe(true);
});

test("a scan for the slow-internet wizard returns there, also after a look at the details", async () => {
  const app = await startApp({ signedIn: "local", screen: [screen, { troubleshooting: true }] });
  await app.tap("Scan Channels");
  await app.until(improved, 150);
  await app.tap("Technical details");
  await app.back();
  await app.back();
  await app.until(() => app.path === "vantrel_troubleshooting/confirmNotNetwork", 3);
});

test("under the iPhone's host the result is still there after a look at its details", async () => {
  const app = await startApp({ signedIn: "local", platform: "iPhone", screen });
  await app.tap("Scan Channels");
  await app.until(improved, 150);
  await app.tap("Technical details");
  await app.tap("Back");
  await app.sees(improved);
});
