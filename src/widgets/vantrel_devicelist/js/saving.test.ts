import { test, vi } from "vitest";
import { startApp } from "../../../../testing/startApp";

vi.setConfig({ testTimeout: 30_000 });

const setLan = "/router/SetLANSettings";

async function openPrinter() {
  const app = await startApp({ signedIn: "local", screen: "vantrel_devicelist" });
  await app.tap("Printer");
  return app;
}

async function reserved() {
  const app = await openPrinter();
  await app.tap("Reserve DHCP");
  await app.until(() => app.all("dialog").length === 0);
  await app.sees("Reserved IP");
  return app;
}

test.each([
  ["name", openPrinter, [], /name/i, "Inkwell"],
  ["address", reserved, ["Reserved IP"], /address/i, "192.168.1.77"],
] as const)("a typed %s outlives an offline screen", async (_, start, taps, field, typed) => {
  const app = await start();
  for (const name of taps) await app.tap(name);
  const { path } = app;
  await app.type(field, typed);
  app.world.phone.leave();
  await app.until(() => app.path !== path);
  app.world.phone.joinAsUser(app.world.router.networkName);
  await app.until(() => app.path === path);
  await app.wait(2);
  await app.tap("Save");
  await app.until(() => JSON.stringify(app.world.log.entries).includes(typed));
});

test("a name whose answer is lost is read back", async () => {
  const app = await openPrinter();
  app.world.staging.add("/devicelist/SetDeviceProperties", { cut: "answer", times: 9 });
  await app.type(/name/i, "Inkwell");
  await app.tap("Save");
  await app.until("Saved");
  await app.tap("Back");
  await app.sees("Inkwell");
});

test("a refused reservation is told also while a name is being edited", async () => {
  const app = await openPrinter();
  app.world.staging.add(setLan, { result: "_ErrorUnexpected" });
  await app.type(/name/i, "Inkwell");
  (document.activeElement as HTMLElement).blur();
  await app.tap("Reserve DHCP");
  await app.until(() => app.all("dialog:not(.waitDialog), .failMsg").length === 1);
});

test.each([
  [{ cut: "answer", times: 9 }, "Reserved IP"],
  [{ silent: true, times: 9 }, "Your data has not been saved"],
] as const)("a reservation with %j ends in what the router holds", async (fault, outcome) => {
  const app = await openPrinter();
  app.world.staging.add(setLan, fault);
  await app.tap("Reserve DHCP");
  await app.until(outcome);
});

test("a reservation that the cache has lost is read again", async () => {
  const app = await reserved();
  await app.tap("Back");
  const { vrex } = await import("../../../corvex-lib/corvex-vrex");
  const { deviceCollection } = await import("../../../extensions/models/devicelist/deviceCollection");
  vrex.cache.clear("/router/GetLANSettings");
  await app.finish(deviceCollection.fetch());
  await app.tap("Printer");
  await app.sees("Reserved IP");
});
