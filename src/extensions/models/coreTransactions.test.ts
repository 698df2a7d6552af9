/*
 * Tests the start-up transaction against a simulated router: what it asks and in which order, how
 * it treats members that fail, and what its answers change in the models. Except for the last
 * test, which starts the whole app, each one first assigns a signed-in `home`, often with a scene
 * that sets the router's behaviour. `run()` then performs one transaction on it and gives the
 * outcome together with the actions asked. Several tests need a first run before they break
 * something, because a repair depends on what was read earlier.
 */
import { describe, expect, it, vi } from "vitest";
import type { SceneName } from "../../../simulator/scenes";
import { ended } from "../../../testing/ended";
import { type SignedInModels, signedInModels } from "../../../testing/signedInModels";
import { startApp } from "../../../testing/startApp";

/**
 * Shared by the tests and by `run()`, so it must be assigned before the first run, and the tests
 * can't run side by side.
 */
let home: SignedInModels;

/** One run of the start-up transaction, and what the router was asked for it. */
async function run() {
  // Without this the counts would include the requests of the sign-in and of earlier runs.
  home.world.log.clear();
  // A failure becomes its `kind`, such as "refused", so that a failed run can be compared like any
  // other and its requests are still returned.
  const outcome = await ended(home.startUp.fetch()).then(
    () => "read",
    ({ kind }) => kind,
  );
  return { outcome, asked: home.asked() };
}

const wanStatus = "/router/GetWANStatus";

describe("the start-up transaction asks", () => {
  it("14 reads of a router without optional services, then the WAN status alone", async () => {
    home = await signedInModels("noOptionalService");
    const { outcome, asked } = await run();
    expect(outcome).toBe("read");
    // The 14 fixed members and the parental controls make 15. One of them, the connection type, is
    // read outside the transaction, which leaves 14 reads and the WAN status.
    expect(asked).toHaveLength(15);
    expect(asked[0]).toBe("/macfilter/GetMACFilterSettings");
    expect(asked.slice(-2)).toEqual(["/parentalcontrol/GetParentalControlSettings", wanStatus]);
  });

  it("28 reads of a router with every service, and hands each answer to its own model", async () => {
    home = await signedInModels("everyService");
    home.settings().leds = { Enable: true, StartingTime: 20, EndingTime: 8 };
    const { outcome, asked } = await run();
    expect(outcome).toBe("read");
    // 14 optional members come on top of the 15.
    expect(asked).toHaveLength(29);
    // The fixed members without the connection type fill the places 0 to 12, so place 13 belongs
    // to the first optional member.
    expect(asked[13]).toBe("/nodes/healthcheck/GetSupportedHealthCheckModules");
    // Two members read with this same action, and each gets a request of its own.
    expect(asked.filter((action) => action === "/routerleds/GetLedNightModeSetting")).toHaveLength(2);
    // The parental controls are still the last member of the transaction, but `chooseActions` has
    // picked another action for this router.
    expect(asked.slice(-2)).toEqual(["/networksecurity/GetNetworkSecuritySettings", wanStatus]);

    const { routerAdmin, core, getLocalTime } = home.sandbox.sharedModels;
    expect(routerAdmin?.nodeLightSettings.get("EndingTime")).toBe(8);
    // Shows that the read outside the transaction reaches its model too.
    expect(routerAdmin?.connectionTypeModel.get("detectedWANType")).toBe("DHCP");
    expect(routerAdmin?.iPv6SettingsModel.listBuilder.wanType.options.src()).toContain("Pass-through");
    expect(core?.adminPasswordModel.get("passwordHint")).toBe("Where the boat lies, and the year");
    // The time must end in an offset from UTC, such as +0200.
    expect(getLocalTime?.getLocalTime.get("currentTime")).toMatch(/[+-]\d{4}$/);
  });

  it("for the health check of an older router too", async () => {
    home = await signedInModels("oldHealthCheck");
    // `optional` lists two service names for the health check, and either one is enough to have it
    // read.
    expect((await run()).asked).toContain("/nodes/healthcheck/GetSupportedHealthCheckModules");
  });
});

/**
 * "/router/GetLANSettings" becomes "/router/SetLANSettings". The slash keeps the replacement to
 * the start of the action's name.
 */
const writeOf = (action: string) => action.replace("/Get", "/Set");

describe("a member that fails", () => {
  // Each scene breaks one of the router's settings until they are written anew.
  const repairable: [SceneName, string][] = [
    ["nilText", "/router/GetLANSettings"],
    ["wrongArguments", "/firewall/GetPortRangeForwardingRules"],
    ["wanSchedule", "/parentalcontrol/GetParentalControlSettings"],
    ["badArgument", "/locale/GetTimeSettings"],
    ["qosFails", "/qos/GetQoSSettings"],
  ];

  it.each(repairable)("once (%s) gets back what was read of it before", async (scene, action) => {
    home = await signedInModels();
    const rule = { isEnabled: true, description: "Games", protocol: "Both" as const };
    // Values of the user's own: a repair that wrote defaults instead of what was read would show
    // in the comparison with `before`.
    home.settings().portRanges.rules = [
      { ...rule, internalServerIPAddress: "192.168.1.20", firstExternalPort: 27000, lastExternalPort: 27050 },
    ];
    home.settings().lan.dhcpSettings.dnsServer1 = "9.9.9.9";
    // The repair writes back what this run has read. Without it the member would only be left out,
    // as in the test of the first start.
    await run();
    // A copy, because `home.settings()` gives the object that the simulator goes on changing;
    // compared with itself it would always be equal.
    const before = structuredClone(home.settings());
    const { scenes } = await import("../../../simulator/scenes");
    scenes[scene](home.world, 1);

    const { outcome, asked } = await run();
    expect(outcome).toBe("read");
    expect(asked.filter((asked) => asked === writeOf(action))).toHaveLength(1);
    expect(home.settings()).toEqual(before);
    expect(home.reactions.openConnectivityPopup).not.toHaveBeenCalled();
  });

  it.each(repairable)("each time (%s) is repaired once, then left out", async (scene, action) => {
    home = await signedInModels();
    await run();
    const { scenes } = await import("../../../simulator/scenes");
    scenes[scene](home.world, "always");

    const { outcome, asked } = await run();
    expect(outcome).toBe("read");
    // The fault outlasts the repair here, yet the write isn't tried a second time.
    expect(asked.filter((asked) => asked === writeOf(action))).toHaveLength(1);
    const later = await run();
    expect(later.outcome).toBe("read");
    expect(later.asked).not.toContain(action);
  });

  it.each(repairable)("at the first start (%s) is left out: defaults are never written", async (scene) => {
    home = await signedInModels(scene);
    const before = structuredClone(home.settings());
    const { outcome, asked } = await run();
    expect(outcome).toBe("read");
    // No answer has been read before, so there is nothing to write back but defaults, and those
    // would overwrite the user's settings.
    expect(asked.filter((action) => action.includes("/Set"))).toEqual([]);
    expect(home.settings()).toEqual(before);
  });

  it("with an unknown action restarts the app once in a session, then is left out", async () => {
    home = await signedInModels();
    const { scenes } = await import("../../../simulator/scenes");
    scenes.unknownAction(home.world, "always");
    expect((await run()).outcome).toBe("refused");
    expect(home.reactions.restartApp).toHaveBeenCalledTimes(1);
    expect(home.reactions.clearCache).toHaveBeenCalledTimes(1);
    expect((await run()).outcome).toBe("read");
    // The count covers both runs: the second one succeeds without another restart.
    expect(home.reactions.restartApp).toHaveBeenCalledTimes(1);
  });

  it("with an unknown action doesn't restart an app that could not remember it", async () => {
    home = await signedInModels("unknownAction");
    // If the restart can't be noted, the next start would know nothing of it and could restart
    // again without end. The run must go on without the member instead.
    vi.spyOn(Storage.prototype, "setItem").mockImplementation(() => {
      throw new Error("no storage");
    });
    expect((await run()).outcome).toBe("read");
    expect(home.reactions.restartApp).not.toHaveBeenCalled();
  });
});

it("a run without its WAN status hands no answer out, and the next run does", async () => {
  home = await signedInModels("wanStatusFails");
  const model = home.sandbox.sharedModels.core?.deviceMode;
  expect((await run()).outcome).toBe("refused");
  // A failed run must not leave the transaction marked as busy.
  expect(home.startUp.fetching).toBe(false);
  // The mode was read in the transaction, before the WAN status failed, but the model still has
  // its default.
  expect(model?.get("mode")).toBe("");
  expect((await run()).outcome).toBe("read");
  expect(model?.get("mode")).toBe("Master");
});

it("a quiet poll changes nothing, and a change is told once", async () => {
  home = await signedInModels("everyService");
  // Fills the models before anyone listens, so that the first answers don't count as changes.
  await run();
  const changes: string[] = [];
  for (const [group, members] of Object.entries(home.sandbox.sharedModels)) {
    for (const [name, member] of Object.entries(members)) {
      // Only objects can have events to listen to; a group may hold other things as well.
      if (typeof member !== "object") continue;
      for (const event of ["change", "reset", "update"] as const) {
        member.on(event, () => changes.push(`${group}.${name} ${event}`));
      }
    }
  }
  await run();
  expect(changes).toEqual([]);

  home.settings().homekit.isEnabled = false;
  // Two minutes move the router's clock on, which is why the local time and the time zone are
  // listed beside the HomeKit change.
  await vi.advanceTimersByTimeAsync(120_000);
  await run();
  // The list keeps duplicates, so a change that was told twice would fail here.
  expect(changes.sort()).toEqual([
    "getLocalTime.getLocalTime change",
    "routerAdmin.homekitServiceModel change",
    "routerAdmin.timeZoneModel change",
  ]);
});

it("secrets enter no report and no log line", async () => {
  home = await signedInModels();
  home.settings().wan = {
    wanType: "PPPoE",
    mtu: 0,
    pppoeSettings: { username: "harbour", password: "line-secret-1", behavior: "KeepAlive" },
  };
  const { scenes } = await import("../../../simulator/scenes");
  scenes.badArgument(home.world, "always");
  await run();
  // Makes the save below fail, so that a request containing a password has a reason to be
  // reported.
  home.world.staging.add("/router/SetWANSettings", { result: "_ErrorUnexpected" });
  const { WanSettings } = await import("./WANSettingsModel");
  await ended(WanSettings.fetch());
  await ended(WanSettings.save("pppoeSettings.password", "line-secret-2").catch(() => {}));
  // Proves that the failure was reported at all; with no reports the next check would pass for
  // nothing.
  expect(home.reports.join()).toContain("/router/SetWANSettings");
  // The common beginning covers both passwords, the stored one and the one being saved.
  expect(home.reports.join()).not.toContain("line-secret");
});

it("a member that two overlapping runs find broken is repaired once, and stays", async () => {
  const lan = "/router/GetLANSettings";
  home = await signedInModels();
  await run();
  const { scenes } = await import("../../../simulator/scenes");
  scenes.nilText(home.world, 1);
  home.world.log.clear();
  // Both runs start before either has ended, so both can meet the fault. The second must not take
  // it for a failed repair and drop the member.
  await ended(Promise.all([home.startUp.fetch(), home.startUp.fetch()]));
  expect(home.asked().filter((action) => action === writeOf(lan))).toHaveLength(1);
  expect((await run()).asked).toContain(lan);
});

it.each(["/router/GetLANSettings", wanStatus])(
  "a malformed answer to %s keeps no other member from its own, and is asked for in the next run",
  async (action) => {
    home = await signedInModels();
    // The result is "OK" but the output lacks every field, so the fault shows only when the answer
    // is used.
    home.world.staging.add(action, { result: "OK", output: {}, times: "always" });
    expect((await run()).outcome).toBe("read");
    expect(home.sandbox.sharedModels.routerAdmin?.timeZoneModel.isRead).toBe(true);
    // The malformed answer isn't kept in the cache, where it would pass for a good one.
    expect(home.vrex.cache.data[action]).toBeUndefined();
    home.world.staging.clear();
    await run();
    expect(home.vrex.cache.data[action]).toBeDefined();
  },
);

it.each(["/locale/GetLocalTime", "/homekit/GetHomeKitSettings"])(
  "%s that is always refused keeps nobody from signing in, and raises no alert at a poll",
  async (action) => {
    const app = await startApp({
      scene: "everyService",
      screen: ["vantrel_login/login2", { loginType: "local" }],
      arrange: ({ staging }) => staging.add(action, { result: "_ErrorUnexpected", times: "always" }),
    });
    await app.type("Router Password", "Harbour-2026!");
    await app.tap(/^Log in$/);
    await app.until("Harbour Home is Online");
    // Just past the 120 seconds between two polls of the device list, so that one poll falls into
    // the wait.
    await app.wait(130);
    await app.seesNo("An unexpected error");
    expect(app.sandbox.sharedModels.routerAdmin?.timeZoneModel.isRead).toBe(true);
  },
);
