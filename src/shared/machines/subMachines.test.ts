/*
 * Runs the machines of setup against a simulated phone, router and cloud, and checks which screens
 * they show, what they ask for and how they end. Faults are arranged through `orders`, before the
 * start or in the middle of a run. Some tests hand a single machine to `runMachine` and read its
 * result from `run.end()`, others walk through setup with `goTo` and go by what the user sees.
 * Waits and limits are in seconds of the app's clock.
 */
import { describe, expect, test, vi } from "vitest";
import { newVersion } from "../../../simulator/features/firmware";
import { orders } from "../../../simulator/orders";
import { firmwareOf } from "../../../simulator/router/firmware";
import type { World } from "../../../simulator/world";
import { runMachine } from "../../../testing/runMachine";
import { type SetupUser, startSetup, withoutAccount } from "../../../testing/setupUser";
import { newcomer } from "../../../testing/throughSetup";
import type { DeviceEntry } from "../../corvex-lib/corvex-vrex/actions/devicelist";
import type { SetupContext } from "./setup/context";

/**
 * Repeated requests count separately, which makes retries visible.
 */
const count = ({ app }: SetupUser, action: string) => app.asked().filter((asked) => asked === action).length;

describe("permissions", () => {
  const start = async (arrange: (world: World) => void, platform?: "iPhone") => {
    // Without a platform neither option is passed, so the defaults of `startSetup` hold.
    const user = await startSetup({ arrange, ...(platform && { platform, atOnce: true }) });
    return {
      user,
      run: await runMachine(user.app, (await import("./permissionsMachine")).permissionsMachine),
    };
  };

  test.each([
    { forGood: false, screen: "grantPermissions" },
    { forGood: true, screen: "permissionsWaitForUser" },
  ])("a refusal (for good: $forGood) leads to $screen, and the back key out", async ({ forGood, screen }) => {
    // A simple refusal leaves the user at the question, one for good leads to the screen that
    // waits for the user. From either, the back key ends the machine with an error.
    const { user, run } = await start((world) => orders.userRefuses(world, { what: "location", forGood }));
    await run.reaches("requestLocationMessage");
    await user.app.tap("Next");
    await user.app.wait(5);
    expect(user.screen).toBe(screen);
    await user.app.back();
    expect(await run.end()).toBe("ERROR");
  });

  test("the privacy pledge leads back to the question, and after a final refusal to the way out of that", async () => {
    const { user, run } = await start((world) =>
      orders.userRefuses(world, { what: "location", forGood: true }),
    );
    const { app } = user;
    // Used from two places in the machine, to show that the pledge returns to where it was opened
    // and not to a fixed screen.
    const readPledge = async () => {
      await app.tap("Privacy Pledge");
      await app.sees("Our Privacy Pledge");
      await app.tap("Back to setup");
      await app.wait(2);
    };
    await run.reaches("requestLocationMessage");
    await readPledge();
    expect(user.screen).toBe("grantPermissions");
    // Asks for the permission, which is refused for good, so the second visit to the pledge starts
    // from another screen than the first.
    await app.tap("Next");
    await app.sees("Setup cannot be completed without this.");
    await readPledge();
    expect(user.screen).toBe("permissionsWaitForUser");
  });

  test("an iPhone, which has no back key, gets an arrow", async () => {
    const { user, run } = await start(
      (world) => orders.userRefuses(world, { what: "location", forGood: true }),
      "iPhone",
    );
    await run.reaches("requestLocationMessage");
    await user.app.tap("Next");
    await user.app.until("Setup cannot be completed without this.");
    // Taps the arrow on the screen, where the tests above use `app.back()`.
    await user.app.tap("Back");
    expect(await run.end()).toBe("ERROR");
  });

  test.each([{ isOn: false }, { status: "restricted" }] as const)(
    "a location service that is %j is looked at again when the user says so",
    async (setting) => {
      const { user, run } = await start((world) =>
        orders.phoneIsSet(world, { what: "location", ...setting }),
      );
      await user.app.until(() => user.screen === "permissionsWaitForUser", 3);
      // Puts both service and permission right, so the same step serves either case. The machine
      // does not move on by itself here: the tap makes it look again.
      orders.phoneIsSet(user.world, { what: "location", isOn: true, status: "authorized_when_in_use" });
      await user.app.tap("Location is enabled");
      expect(await run.end()).toBe("FINISHED");
    },
  );

  test.each([{ version: "14" }, { version: "7.1" }, { platform: "iPhone", version: "17.5" }] as const)(
    "on %j, whichever of service and permission is missing is named, and a tap leads there",
    async ({ platform, version }) => {
      const { user, run } = await start((world) => {
        world.phone.device = { ...world.phone.device, version };
        // Both are missing at first, so the two links must come up one after the other.
        orders.phoneIsSet(world, { what: "location", isOn: false, status: "restricted" });
      }, platform);
      const { app, world } = user;
      // The phone's settings are expected first, the app's second. After each visit the browser is
      // closed and the user confirms, which must lead to the next link or, after the second, to
      // the end.
      for (const link of ["Go to Phone Settings", "Go to App Settings"]) {
        await app.until(link, 5);
        await app.tap(link);
        world.phone.closeBrowser();
        await app.tap("Location is enabled");
      }
      expect(await run.end()).toBe("FINISHED");
    },
  );

  test("a shell that never answers does not hold setup", async () => {
    const { user } = await start((world) =>
      orders.plugin(world, { service: "PermissionDiagnosticsPlugin", fault: "silent" }),
    );
    // The plugin gives no answer at all, so the screen can come up only if the machine stops
    // waiting for it, here within 13 seconds.
    await user.app.until(() => user.screen === "permissionsWaitForUser", 13);
  });
});

describe("provisioning", () => {
  // Counts the cloud requests that look up a provision. Other methods on the same address are left
  // out.
  const polls = ({ app }: SetupUser) =>
    app.sent.filter(({ method, url }) => method === "GET" && url.includes("deviceprovisions")).length;
  const start = async (arrange: (world: World) => void) => {
    const user = await startSetup({ arrange });
    await user.goTo("cloudProvisioning");
    // Waits for either outcome, so a run that fails is caught by the test's own expectation and
    // does not use up the 300 seconds.
    await user.app.until(
      () => user.hasEntered("setupMachine:linked") || user.hasEntered("setupMachine:provisionError"),
      300,
    );
    return user;
  };

  // Four disturbances that setup must get over without the user: each case has to end linked, with
  // a single provision left in the cloud.
  test.each([
    {
      name: "an expired id is handed over again",
      arrange: (world: World) => orders.provisionGoes(world, { status: "expired", asNumber: true }),
    },
    {
      name: "a lost answer of the node counts as accepted",
      arrange: (world: World) =>
        orders.answer(world, { action: "/nodes/setup/StartCloudProvisioning", cut: "answer" }),
    },
    {
      name: "a relay that is late is waited for",
      arrange: (world: World) => orders.provisionGoes(world, { reachedAfter: 30 }),
    },
    {
      name: "an account that lists the network late is asked again",
      arrange: (world: World) => orders.provisionGoes(world, { listedAfter: 12 }),
    },
  ])("$name", async ({ arrange }) => {
    const user = await start(arrange);
    await user.app.sees("Your account is linked");
    expect(user.world.cloud.provisions.size).toBe(1);
  });

  test("a provision that stays pending is given up after a minute", async () => {
    const user = await start((world) => orders.provisionGoes(world, { status: "pending" }));
    await user.app.sees("We couldn't link your router");
    // One poll at the start and one every two seconds after it make 31 in a minute.
    expect(polls(user)).toBe(31);
  });

  // 50 seconds fit into the minute that a pending provision is given, so no tap is allowed. 90 do
  // not, and up to five more tries are.
  test.each([
    { provision: 50, mostTries: 0 },
    { provision: 90, mostTries: 5 },
  ])(
    "a node that needs $provision s is linked, however soon one tries again: $mostTries times",
    async ({ provision, mostTries }) => {
      const user = await start((world) => orders.nodeTakes(world, { provision }));
      const isLinked = () => user.hasEntered("setupMachine:linked");
      // Stops as soon as the node is linked, since "Try Again" is then no longer there to tap.
      for (let tries = 0; tries < mostTries && !isLinked(); tries++) {
        await user.app.tap("Try Again");
        // A try is over when the node is linked or a dialog reports the failure, whichever comes
        // first.
        await user.app.until(() => isLinked() || user.app.all("[role=alertdialog]").length > 0, 60);
      }
      // The single network shows that trying again did not create a second one in the cloud.
      expect([isLinked(), user.world.cloud.networks.length]).toEqual([true, 1]);
    },
  );

  test("a node that is linked while the user reads that it isn't goes on at the next try", async () => {
    // 70 seconds are more than the minute that is waited, so the failure is shown first. The 20
    // seconds of reading then take the node past the 70, and the next try finds it linked.
    const user = await start((world) => orders.nodeTakes(world, { provision: 70 }));
    await user.app.sees("We couldn't link your router");
    await user.app.wait(20);
    await user.app.tap("Try Again");
    await user.app.until("Your account is linked");
  });

  test("a node that is linked while the phone is locked is not given up", async () => {
    const user = await startSetup({ arrange: (world) => orders.nodeTakes(world, { provision: 50 }) });
    await user.goTo("cloudProvisioning");
    // More than ten polls have been made by then, so the clock jumps in the middle of the polling
    // and not before it.
    await user.app.until(() => polls(user) > 10, 60);
    // Five minutes pass at once, as on a phone whose timers stood still. A limit that went by the
    // time of day alone would be long over, although the node had no chance to be asked.
    vi.setSystemTime(Date.now() + 300_000);
    user.world.clock.reschedule();
    await user.app.until("Your account is linked");
  });

  test("a cloud that falls silent meanwhile does not hold setup", async () => {
    const user = await startSetup({ arrange: (world) => orders.provisionGoes(world, { status: "pending" }) });
    await user.goTo("cloudProvisioning");
    // Lets the provision get under way, so that the connection is lost during the polling.
    await user.app.wait(6);
    // An hour is far longer than the 150 seconds allowed below, so the cloud cannot come back in
    // time to help.
    orders.connectionIs(user.world, { to: "cloud", goneFor: 3600 });
    await user.app.until("We couldn't link your router", 150);
  });

  test("a router that never tells its device information is given up too", async () => {
    // The fault holds for every request, so asking again cannot get past it and setup has to give
    // up.
    const user = await start((world) =>
      orders.answer(world, { action: "/core/GetDeviceInfo", result: "_ErrorUnexpected", times: "always" }),
    );
    await user.app.sees("We can't reach your router");
  });
});

describe("the Wi-Fi", () => {
  const save = "/nodes/setup/SetSimpleWiFiSettings";
  /** Harbour Home stands in for a node that is the parent already. */
  const start = async (fields: Partial<SetupContext>, arrange: (world: World) => void) => {
    const user = await startSetup({ scene: [], signedIn: "local" });
    // The world is changed after the app has started and before the machine runs, so the faults
    // meet the machine and not the start.
    arrange(user.world);
    const { setupWifiMachine } = await import("./setupWifiMachine");
    (await import("../../extensions/models/wireless/nodeSettings")).nodeSettings.set({ ssid: "" });
    const device = { ssid: newcomer.ssid, passphrase: newcomer.passphrase };
    // `fields` comes last and can replace the device.
    return { user, run: await runMachine(user.app, setupWifiMachine, { device, ...fields }) };
  };

  test("a node that is not ready is asked four times", async () => {
    const { user, run } = await start({}, (world) => {
      // Makes the node one that is not set up yet, unlike in the next test, which leaves the mode
      // as it is.
      world.router.settings.deviceMode = "Unconfigured";
      orders.answer(world, { action: save, result: "_ErrorNotReady", times: "always" });
    });
    // The node refuses each time, so the count is the number of attempts before the machine gives
    // up.
    expect([await run.end(), count(user, save)]).toEqual(["ERROR", 4]);
  });

  test("a node that is the parent already gets the Wi-Fi alone, and the user may try that twice more", async () => {
    const { user, run } = await start({}, (world) =>
      orders.answer(world, { action: save, result: "_ErrorUnexpected", times: "always" }),
    );
    // Two taps follow the first failure. The third failure must end the machine and not offer
    // another try.
    for (const _ of [1, 2]) {
      await user.app.until("Try Again");
      await user.app.wait(1);
      await user.app.tap("Try Again");
    }
    expect(await run.end()).toBe("ERROR");
  });

  // Copies the router's own radios and changes the name alone. The ids therefore match, and a
  // transfer can be told by the network's name becoming "Old Home".
  const storedWifi = (world: World) => ({
    serialNumber: world.router.node.serialNumber,
    radios: world.router.settings.radios.radios.map(({ radioID, settings }) => ({
      radioID,
      settings: { ...settings, ssid: "Old Home" },
    })),
  });
  const transfer = async (action: string) => {
    const user = await startSetup({ scene: [], signedIn: "local" });
    // The transfer needs what the phone keeps under `gn`, so the machine may not start before that
    // is there.
    await user.app.until(() => user.world.phone.secrets.has("gn"));
    orders.answer(user.world, { action, result: "_ErrorUnexpected", times: "always" });
    const { setupWifiMachine } = await import("./setupWifiMachine");
    return {
      user,
      run: await runMachine(user.app, setupWifiMachine, {
        confirmUpgrade: true,
        storedWifi: storedWifi(user.world),
      }),
    };
  };

  test("a transfer whose guest network is refused goes through without it", async () => {
    const { user, run } = await transfer("/guestnetwork/SetGuestNetworkSettings");
    // The refusal is permanent, so finishing means that the machine went on without the guest
    // network, while the radios were still transferred.
    expect(await run.end()).toBe("FINISHED");
    expect(user.world.router.networkName).toBe("Old Home");
  });

  test("the guest network that was kept of another router is not transferred", async () => {
    const user = await startSetup({ scene: [], signedIn: "local" });
    await user.app.until(() => user.world.phone.secrets.has("gn"));
    const { setupWifiMachine } = await import("./setupWifiMachine");
    // The serial number is the one difference from the stored Wi-Fi of the other transfers, so it
    // alone must keep the guest network from being sent.
    const other = { ...storedWifi(user.world), serialNumber: "another" };
    const run = await runMachine(user.app, setupWifiMachine, { confirmUpgrade: true, storedWifi: other });
    expect(await run.end()).toBe("FINISHED");
    expect(user.world.router.networkName).toBe("Old Home");
    expect(user.app.asked()).not.toContain("/guestnetwork/SetGuestNetworkSettings");
  });

  test("a transfer whose radios are refused asks the user, and the stored Wi-Fi stays", async () => {
    // The run's end is not awaited, because the machine stops at the question to the user.
    const { user } = await transfer("/wirelessap/SetRadioSettings");
    await user.app.until("we couldn't transfer your Wi-Fi settings");
    // The stored settings may not be deleted before they have been transferred, or a further try
    // would have nothing to work with.
    expect(user.world.phone.secrets.has("wifi")).toBe(true);
  });
});

describe("naming", () => {
  // Takes a function because the child's id is known only once the world exists.
  const start = async (fields: (childID: string) => Partial<SetupContext>) => {
    const user = await startSetup({ scene: [], signedIn: "local" });
    const { nodes } = user.world.router.devices;
    const { setupLocationMachine } = await import("./setupLocationMachine");
    // Reads the names anew at each call, so that calling it after the run shows what the machine
    // has written. A node without the property gives undefined.
    const names = () =>
      nodes.map(({ properties }) => properties.find(({ name }) => name === "userDeviceLocation")?.value);
    return {
      user,
      nodes,
      names,
      run: await runMachine(user.app, setupLocationMachine, fields(nodes[1]?.deviceID ?? "")),
    };
  };

  // The nodes start as "Living room" and "Office". Only the one being set up may change: the first
  // for the parent, the second for a child.
  test.each([
    { who: "the parent", isChild: false, names: ["Router", "Office"] },
    { who: "a child", isChild: true, names: ["Living room", "Child node 1"] },
  ])("a simple setup names $who by itself", async ({ isChild, names: expected }) => {
    const { names, run } = await start((deviceID) => ({
      simpleSetup: true,
      isChild,
      device: isChild ? { deviceID } : {},
    }));
    expect(await run.end()).toBe("FINISHED");
    expect(names()).toEqual(expected);
  });

  // The id matches no node. A child gets 30 seconds to appear, a parent none, and neither makes
  // the run fail: it finishes with `didFailToReconnect` set in the context.
  test.each([
    { who: "a child", isChild: true, seconds: 30 },
    { who: "a parent", isChild: false, seconds: 0 },
  ])("$who that is not listed in $seconds s ends the run with its mark", async ({ isChild, seconds }) => {
    const { run } = await start(() => ({ isChild, device: { deviceID: "unknown" } }));
    expect([await run.end(), run.seconds()]).toEqual(["FINISHED", seconds]);
    expect(run.context.device.didFailToReconnect).toBe(true);
  });

  test("children that the parent onboards are waited for four minutes, then those that are there are named", async () => {
    const { nodes, names, run } = await start(() => ({
      supportsAutoOnboard: true,
      isChild: true,
      children: [{}, {}],
    }));
    // Takes away the child's name, so that the one found at the end must come from the machine.
    Object.assign(nodes[1] ?? {}, { properties: [] });
    // Two children are expected but the router lists one, so the wait runs to its full 240
    // seconds. The child that is there is named all the same.
    expect([await run.end(), run.seconds()]).toEqual(["FINISHED", 240]);
    expect(names()).toEqual(["Living room", "Child node 1"]);
  });
});

describe("the firmware", () => {
  const check = "/firmwareupdate/GetAvailableUpdate";

  test.each([
    { name: "nodes that are alike are not checked", scene: "updateAvailable", checks: 0 },
    { name: "a check that fails is made twice", scene: "twoUpdates", checks: 2 },
  ] as const)("$name", async ({ scene, checks }) => {
    const user = await startSetup({ scene, signedIn: "local" });
    await user.app.wait(20);
    // The app may have checked before, so only the requests made after this point are compared
    // with `checks`.
    const before = count(user, check);
    // Set for both scenes, though the first must not ask at all. In the second, the failing check
    // is repeated once, and the machine still finishes.
    orders.answer(user.world, { action: check, result: "_ErrorUnexpected", times: "always" });
    const { firmwareUpdateMachine } = await import("./firmwareUpdateMachine");
    const run = await runMachine(user.app, firmwareUpdateMachine, { isChild: true });
    expect([await run.end(), count(user, check) - before]).toEqual(["FINISHED", checks]);
  });

  test.each([
    { answer: "Update now", version: "2.4.12.211050" },
    { answer: "Skip for now", version: "2.2.8.190114" },
  ])("the offer at the end of a setup is answered with $answer", async ({ answer, version }) => {
    const user = await startSetup({
      scene: ["newNodePluggedIn", "twoUpdates"],
      signedIn: "local",
    });
    await user.startFromMenu(/^Add a node to/);
    await user.goTo("firmwareUpdateAvailable");
    // The offer can be answered only after the check is over.
    await user.app.seesNo("Checking for updated firmware...");
    // `finish` walks through the remaining screens with these answers, so the choice has to be
    // stored before it is called.
    user.answers["firmwareUpdateAvailable"] = answer;
    await user.finish();
    // Read from the child's own record in the world: after an update it carries the new version,
    // after skipping the one it came with.
    expect(user.world.router.devices.nodes[1]?.unit.firmwareVersion).toBe(version);
  });

  test.each([30, 110])(
    "an Android phone that falls to the old Wi-Fi during a restart of %i s is taken back",
    async (restart) => {
      const user = await startSetup({
        scene: ["newHomePluggedIn", "oldRouterRunsOn"],
        answers: withoutAccount,
      });
      const { app, world, parent } = user;
      await user.goTo("moveNodesBack");
      const child = parent.devices.nodes[1] as DeviceEntry;
      // Gives the child an old version and, with the next line, an offer for it. Otherwise there
      // would be nothing to update and the screen would not come up.
      child.unit = { ...child.unit, firmwareVersion: "2.2.8.190114" };
      firmwareOf(parent).offers[child.deviceID] = newVersion;
      // The cases are in seconds, the router's timing in milliseconds: 30 becomes 30,000.
      parent.timing.restart = restart * 1000;
      await user.goTo("firmwareUpdateAvailable");
      await app.tap("Update now");
      // First the phone must really fall to the old network, or the return would prove nothing. It
      // then has 140 seconds to be back on the parent's, also when the restart takes 110.
      await app.until(() => world.phone.wifi === "Old Harbour", 900);
      await app.until(() => world.phone.wifi === parent.networkName, 140);
      await user.goTo("personalize");
      expect(child.unit.firmwareVersion).toBe(newVersion);
      // The lost connection may not be taken for a failed update, even for a moment, so the whole
      // log is searched and not just the last screen.
      expect(app.log.join()).not.toContain("updateFailed");
    },
  );

  test("an update that fails is told before setup goes on", async () => {
    const user = await startSetup({ scene: ["newNodePluggedIn", "twoUpdates"], signedIn: "local" });
    await user.startFromMenu(/^Add a node to/);
    await user.goTo("firmwareUpdateAvailable");
    // Set after the offer has come up, so that the check succeeds and just the start of the update
    // is refused.
    for (const action of ["/firmwareupdate/StartUpdate"]) {
      orders.answer(user.world, { action, result: "_ErrorUnexpected", times: "always" });
    }
    await user.app.wait(2);
    await user.app.tap("Update now");
    await user.app.until("The firmware update did not finish", 900);
    await user.app.tap("OK");
    // Dismissing the message must lead on with setup, since the node works without the update.
    await user.app.until("Harbour Home is Online");
  });
});

// Covers the ways out of three small machines. A result depends on the path: blue and solid ends
// the light machine well, purple and blinking does not, and after red and solid it takes three
// steps back to leave it.
test.each([
  { machine: "light", events: ["BLUE", "SOLID", "DONE"], result: "FINISHED" },
  { machine: "light", events: ["PURPLE", "BLINKING", "DONE"], result: "ERROR" },
  { machine: "light", events: ["RED", "SOLID", "BACK", "BACK", "BACK"], result: "BACK" },
  {
    machine: "wiring",
    events: ["MESH", "SEPARATE", "NEXT", "NEXT", "NEXT", "NEXT", "NEXT"],
    result: "FINISHED",
  },
  { machine: "wiring", events: ["ROUTER"], result: "ERROR" },
  { machine: "support", events: ["BACK"], result: "FINISHED" },
] as const)(
  "the $machine machine ends with $result after $events, ready for another run",
  async ({ machine, events, result }) => {
    const user = await startSetup();
    // The cases are declared `as const`, so their machine names are literal types that can index
    // this record.
    const machines = {
      light: (await import("./lightMachine")).lightMachine,
      wiring: (await import("./wiringMachine")).wiringMachine,
      support: (await import("./contactSupportMachine")).contactSupportMachine,
    };
    const run = await runMachine(user.app, machines[machine]);
    await user.app.wait(1);
    // Going back is done with the phone's key, the other events by pressing what is on the screen.
    // They run one after the other, as each is meant for the state the previous one led to.
    for (const event of events) await (event === "BACK" ? user.app.back() : user.press(event));
    // Back in `idle`, the same machine can be started again without being created anew.
    expect([await run.end(), machines[machine].currentState]).toEqual([result, "idle"]);
  },
);
