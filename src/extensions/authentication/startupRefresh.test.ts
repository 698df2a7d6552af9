/*
 * Runs the refresh that follows a sign-in against a simulated router, and records the order in
 * which it calls the dashboard and the mesh repair. `refreshed` starts the app, lets its cached
 * answers grow old, replaces the repair and the renewal with spies, and only then arranges faults
 * and refreshes. The tests compare the recorded events and the flags that the refresh leaves on
 * the dashboard object.
 */
import { expect, test, vi } from "vitest";
import type { World } from "../../../simulator/world";
import { type App, startApp } from "../../../testing/startApp";
import type { RefreshedDashboard } from "./startupRefresh";

let app: App;

/**
 * Gives back an arrangement instead of acting at once: the sign-in needs good answers, so the
 * fault may begin only after the start.
 */
const fails = (action: string) => (world: World) => world.staging.add(action, { result: "_ErrorUnexpected" });

/** A signed-in user whose dashboard is refreshed now. */
async function refreshed(
  settings: Partial<RefreshedDashboard> = {},
  arrange: (world: World) => void = () => {},
) {
  app = await startApp({ signedIn: "local", screen: "vantrel_help" });
  // What was read a minute ago is not fresh any more.
  await app.wait(61);
  const { updateStartupData } = await import("./startupRefresh");
  const events: string[] = [];
  const dashboard: RefreshedDashboard = {
    hasNativeDashboard: false,
    notCached: false,
    updatedFromRouter: false,
    afterSync: () => events.push("afterSync"),
    startFWUpdate: () => events.push("startFWUpdate"),
    ...settings,
  };
  vi.spyOn(app.sandbox.connectivity, "fixMasterMode").mockImplementation(
    async () => void events.push("fixMasterMode"),
  );
  const renew = vi.spyOn(app.sandbox.discoveredRouters, "updateCachedDevice").mockResolvedValue();
  // Drops the requests of the start, so that `app.asked()` tells only what the refresh itself has
  // read.
  app.world.log.clear();
  arrange(app.world);
  await app.finish(updateStartupData(app.sandbox, dashboard));
  // The renewal is set for 5000 ms after the read and is not awaited by the refresh. After 6
  // seconds it has run, if it was set at all.
  await app.wait(6);
  return { dashboard, events, isRenewed: renew.mock.calls.length === 1 };
}

const all = ["afterSync", "fixMasterMode", "startFWUpdate"];
const withoutRepair = ["afterSync", "startFWUpdate"];

// The device information is awaited but does not decide whether the read succeeded, so the repair
// still runs without it. A failed guest network or device list skips the repair, but neither the
// firmware check nor the renewal.
test.each<[string, (world: World) => void, string[]]>([
  ["everything is read", () => {}, all],
  ["the router does not tell what it is", fails("/core/GetDeviceInfo"), all],
  ["the guest network is not read", fails("/guestnetwork/GetGuestNetworkSettings"), withoutRepair],
  ["the devices are not read", fails("/devicelist/GetDevices"), withoutRepair],
])("the dashboard goes live when %s", async (_, arrange, expected) => {
  const { events, dashboard, isRenewed } = await refreshed({}, arrange);
  expect(events).toEqual(expected);
  expect(dashboard.updatedFromRouter).toBe(true);
  expect(isRenewed).toBe(true);
  expect(app.asked()).toContain("/wirelessap/GetRadioInfo");
});

test("what the sign-in has just read is not read again", async () => {
  // The flag is used up by the refresh: it comes back false, so a second refresh of the same
  // dashboard would read the router.
  const { events, dashboard, isRenewed } = await refreshed({ notCached: true });
  expect(events).toEqual(all);
  expect(dashboard).toMatchObject({ updatedFromRouter: true, notCached: false });
  expect(isRenewed).toBe(false);
  expect(app.asked()).toEqual([]);
});

test("an iPhone's native host keeps the answers current itself", async () => {
  const { events, dashboard } = await refreshed({ notCached: true, hasNativeDashboard: true });
  expect(events).toEqual(withoutRepair);
  expect(dashboard.updatedFromRouter).toBe(false);
  const { vrex } = await import("../../corvex-lib/corvex-vrex");
  expect(vrex.getOptions().appCaching).toBe("forceCache");
});

test("a router that replaces this one can have the same Wi-Fi; no log and no plain storage knows it", async () => {
  await refreshed();
  const { keepRadioSettings } = await import("./startupRefresh");
  keepRadioSettings(app.sandbox);
  await app.wait(1);
  const { radios } = JSON.parse(app.world.phone.secrets.get("wifi") ?? "{}");
  expect(radios).toEqual(
    app.world.router.settings.radios.radios.map(({ radioID, settings }) =>
      expect.objectContaining({ radioID, settings: expect.objectContaining({ ssid: settings.ssid }) }),
    ),
  );
  // The password must be in the kept record; otherwise the search below would find nothing for the
  // wrong reason.
  expect(JSON.stringify(radios)).toContain("sail-away-2026");
  expect(app.log.join("\n") + JSON.stringify([{ ...localStorage }, { ...sessionStorage }])).not.toContain(
    "sail-away-2026",
  );
});
