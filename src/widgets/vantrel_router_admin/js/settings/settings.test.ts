/*
 * Drives the router settings screens through a whole app that runs against a simulated router.
 * Each test starts its own app with startApp, taps through it by the texts on screen, and then
 * checks what the simulated router holds, what was put in localStorage, or what the page shows.
 * The starting state of the router is set by an arrange function, which gets the world. Refusals,
 * delays and lost answers are ordered through orders, either there or on app.world shortly before
 * the tap that sends the request.
 */
import { describe, expect, test, vi } from "vitest";
import { orders } from "../../../../../simulator/orders";
import type { World } from "../../../../../simulator/world";
import { startApp } from "../../../../../testing/startApp";

const notSaved = "Your data has not been saved. Please try again.";

describe("time zone", () => {
  const path = "vantrel_router_admin/timeZoneSettings";
  // The cast keeps this a pair with a literal path. Without it the array would widen to a list of
  // strings and objects, and screen[1] could not be spread below with its type known.
  const screen = [path, { backButtonPath: "vantrel_devicelist" }] as [
    typeof path,
    { backButtonPath: "vantrel_devicelist" },
  ];
  const dst = "Adjust for Daylight Saving Time";
  // The stored switch is on although the zone has no daylight saving. The first test expects the
  // page to show it as off all the same.
  const inArizona = ({ router }: World) => {
    router.settings.clock = { timeZoneID: "MST7-NO-DST", autoAdjustForDST: true };
  };

  test("a picked zone decides the switch, reaches the router, and the user is taken back", async () => {
    const app = await startApp({ signedIn: "local", screen, arrange: inArizona });
    await app.until("Arizona");
    expect(await app.isOn(dst)).toBe(false);
    // Picking a zone resets the switch to what that zone does, so England turns it on and Arizona
    // turns it off again.
    await app.tap("England");
    expect(await app.isOn(dst)).toBe(true);
    await app.tap("Arizona");
    // Arizona is the zone the page opened with, so nothing is left to save and Cancel has to
    // disappear.
    await app.seesNo("Cancel");

    await app.tap("England");
    // England has just turned the switch on, so this turns it off. The pair saved below, GMT0 with
    // false, shows that the user's own choice wins over the zone's default.
    await app.toggle(dst);
    await app.tap("Save");
    await app.until(() => app.path === "vantrel_devicelist");
    expect(app.world.router.settings.clock).toEqual({ timeZoneID: "GMT0", autoAdjustForDST: false });
    expect(localStorage.getItem("motionSensingRestartedSource")).toBe("timeZoneSettings");
    // The page was not opened from the conflict popup, so no choice may be remembered for it.
    expect(localStorage.getItem("timeZonePopup")).toBeNull();
  });

  test("a zone without a description does not hide the others", async () => {
    // Both zones share this offset, also the one described as Hawaii. Sorting by offset therefore
    // leaves them in the order of the list below, which the expected text relies on.
    const zone = { utcOffsetMinutes: -420, observesDST: false };
    const supportedTimeZones = [
      { ...zone, timeZoneID: "MST7-NO-DST" },
      { ...zone, timeZoneID: "HST10-NO-DST", description: "(GMT-10:00) Hawaii" },
    ];
    const output = {
      timeZoneID: "MST7-NO-DST",
      autoAdjustForDST: false,
      currentTime: "",
      supportedTimeZones,
    };
    const app = await startApp({
      signedIn: "local",
      screen,
      arrange: (world) =>
        orders.answer(world, { action: "/locale/GetTimeSettings", result: "OK", output, times: "always" }),
    });
    // The s flag lets the dot match line breaks, so the two names may stand in separate rows.
    await app.sees(/Arizona.*Hawaii/s);
  });

  test("a refused zone stays on the screen, and Cancel leaves without it", async () => {
    const app = await startApp({ signedIn: "local", screen, arrange: inArizona });
    orders.answer(app.world, { action: "/locale/SetTimeSettings", result: "ErrorUnsupportedTimeZone" });
    await app.tap("Fiji");
    await app.tap("Save");
    await app.until(notSaved);
    await app.tap("Cancel");
    await app.until(() => app.path === "vantrel_devicelist");
    // Opening the page anew shows what the router still has: the refused pick of Fiji must not
    // survive in the model.
    await app.open(path);
    expect(app.texts('[aria-checked="true"] .title')).toEqual(["Arizona"]);
  });

  test("a save that came from the conflict popup settles the conflict", async () => {
    // previousPage is what makes the page remember the picked zone after saving; the rest of the
    // options stay as in the other tests.
    const app = await startApp({
      signedIn: "local",
      screen: [path, { ...screen[1], previousPage: "timeZonePopup" }],
    });
    await app.tap("Fiji");
    await app.tap("Save");
    await app.until(() => app.path === "vantrel_devicelist");
    expect(JSON.parse(localStorage.getItem("timeZonePopup") ?? "")).toEqual({
      popupHappened: true,
      timeZoneID: "FJT-12-NO-DST",
    });
  });
});

describe("transmit region", () => {
  const screen = "vantrel_router_admin/powerTableSettings";
  // Pins the first radio to a channel with band steering off, which is the state in which the page
  // asks about the channel as well as the restart.
  const onChannel6 = ({ router: { settings } }: World) => {
    settings.radios.isBandSteeringEnabled = false;
    // The slice limits the loop to the first radio and spares a check for an empty list.
    for (const radio of settings.radios.radios.slice(0, 1)) radio.settings.channel = 6;
  };

  test("a chosen channel brings a second question, and either can be declined", async () => {
    const app = await startApp({ signedIn: "local", screen, arrange: onChannel6 });
    await app.tap("Canada");
    await app.tap("Save");
    await app.sees("Channel Update");
    await app.tap("Ok");
    await app.sees("Restart required");
    // Leaving at the second question has to undo the whole choice: the old country is checked
    // again and no request has gone out, although the first question was answered with Ok.
    await app.back();
    expect(app.texts('[aria-checked="true"] .title')).toEqual(["United States"]);
    expect(app.asked()).not.toContain("/powertable/SetPowerTableSettings");
  });

  test.each([false, true])(
    "the Wi-Fi's channel is automatic afterwards (answer lost: %s)",
    async (isLost) => {
      const app = await startApp({ signedIn: "local", screen, arrange: onChannel6 });
      // Only the answer is cut here, and the test expects the same end as without the cut. The
      // page must find out for itself that the region was saved.
      if (isLost) orders.answer(app.world, { action: "/powertable/SetPowerTableSettings", cut: "answer" });
      for (const name of ["Canada", "Save", "Ok", "Continue"]) await app.tap(name);
      await app.until("Saved", 300);
      // Imported after startApp has run, not at the top, so that the models are not loaded before
      // the app is set up.
      const { radioCollection } = await import("../../../../extensions/models/wireless/radioCollection");
      await app.finish(radioCollection.fetch());
      // Channel 6 was set as a number, but the model gives strings, and "0" is the automatic
      // channel. Both radios are expected to have it.
      expect(radioCollection.map((radio) => radio.get("settings.channel"))).toEqual(["0", "0"]);
    },
  );

  test.each([
    { comesBack: true, event: "DONE" },
    { comesBack: false, event: "RECONNECT" },
  ])("in a setup the machine gets $event", async ({ comesBack, event }) => {
    const send = vi.fn();
    const app = await startApp({ signedIn: "local" });
    // So long a restart outlasts the wait of 400 below, so the router is still gone when the page
    // has to decide on its event.
    if (!comesBack) orders.routerTakes(app.world, { restart: 3600 });
    await app.open(screen, { machine: { service: { send } } });
    await app.tap("Canada");
    await app.tap("Save");
    // No Ok comes before this, unlike above: the router was not put on a fixed channel, so only
    // the restart is asked about.
    await app.tap("Continue");
    await app.until(() => send.mock.calls.length > 0, 400);
    // Comparing the whole list of calls also proves that the machine got one event and no second
    // one.
    expect(send.mock.calls).toEqual([[event]]);
    expect(app.world.router.settings.powerTable.country).toBe("CAN");
    await app.seesNo(notSaved);
  });
});

test("a slow save of the scheduled restart is not called failed", async () => {
  const app = await startApp({ signedIn: "local", screen: "vantrel_router_admin/scheduledRestart" });
  await app.seesNo("Monthly");
  await app.toggle("Scheduled Restart");
  await app.tap("Monthly");
  // The answer takes 12 seconds and the check below comes after 11, while the save is still
  // pending. A page that gave up early would show its failure by then.
  orders.answer(app.world, { action: "/diagnostics/SetScheduledRebootSettings", delay: 12_000 });
  await app.tap("Save");
  await app.wait(11);
  expect(app.all(".failMsg")).toHaveLength(0);
  await app.until("Saved.");
  await app.seesNo(notSaved);
  expect(app.world.router.settings.scheduledReboot).toEqual({
    isScheduledRebootEnabled: true,
    rebootInterval: "Monthly",
  });
});

describe("IP details", () => {
  const screen = "vantrel_router_admin/advanced";
  const renew = "Release and renew: IP Address";
  // Gives one flag for each renew link in page order, true where it can be tapped. With an IPv4
  // lease and IPv6 over PPPoE that is [true, false].
  const usable = (app: Awaited<ReturnType<typeof startApp>>) =>
    app.all(".renew").map((link) => !link.matches(":disabled"));

  test("a renewal ends its interruption, and leaves a link without a lease greyed out", async () => {
    const arrange = ({ router }: World) => void Object.assign(router.settings.ipv6, { wanType: "PPPoE" });
    const app = await startApp({ signedIn: "local", screen, arrange });
    await app.until("198.51.100");
    await app.sees("LAN IP Addresses");
    // Listening begins once the page is filled, so interruptions from opening it are not counted
    // as part of the renewal.
    const heard: string[] = [];
    for (const name of ["uiInterruptionStarted", "uiInterruptionFinished"] as const) {
      app.sandbox.globalEvent.on(name, () => void heard.push(name));
    }
    await app.tap(renew);
    await app.sees("Renewing...");
    await app.until("IP address renewed");
    await app.until(() => heard.length === 2);
    expect(usable(app)).toEqual([true, false]);
  });

  test("a line of which the router tells no more than the address is online", async () => {
    // The connection carries just its type and address, with no gateway, mask or DNS servers. The
    // page must cope with their absence.
    const output = {
      ...{ supportedWANTypes: ["PPPoE"], detectedWANType: "PPPoE", wanStatus: "Connected" },
      ...{ macAddress: "02:5E:A1:00:00:01", wanConnection: { wanType: "PPPoE", ipAddress: "203.0.113.7" } },
    };
    const app = await startApp({
      signedIn: "local",
      arrange: (world) =>
        orders.answer(world, { action: "/router/GetWANStatus", result: "OK", output, times: "always" }),
    });
    await app.wait(20);
    await app.sees("Harbour Home is Online");
    await app.open(screen);
    await app.until("203.0.113.7");
  });

  test("a refused renewal says so and can be repeated", async () => {
    const app = await startApp({ signedIn: "local", screen, scene: "plainRouter", platform: "iPhone" });
    await app.sees("Router IP Details");
    // The order is not repeated with times, so the second tap below is expected to succeed.
    orders.answer(app.world, { action: "/router/RenewDHCPWANLease", result: "_ErrorUnexpected" });
    await app.tap(renew);
    await app.until("IP address was not renewed.");
    await app.sees("0.0.0.0");
    await app.tap(renew);
    await app.until("IP address renewed");
    await app.seesNo("0.0.0.0");
  });

  test("a renewal whose answer is lost is not called failed, and the address stays true", async () => {
    const app = await startApp({ signedIn: "local", screen });
    orders.answer(app.world, { action: "/router/RenewDHCPWANLease", cut: "answer" });
    await app.tap(renew);
    // With the answer lost neither success nor failure is known, so the message must claim
    // neither.
    await app.until("We can't tell whether the IP address was renewed.");
    await app.sees("198.51.100");
  });

  test("a line that went down meanwhile shows as disconnected until it is back, and nothing is renewed", async () => {
    const app = await startApp({ signedIn: "local", screen });
    await app.until("198.51.100");
    // The line drops after the page has shown its address. The tap therefore has to notice the new
    // state before it sends anything, which the check on app.asked() confirms.
    orders.internetDown(app.world);
    await app.tap(renew);
    await app.until("Disconnected");
    expect(app.asked()).not.toContain("/router/RenewDHCPWANLease");
    orders.internetUp(app.world);
    await app.until("198.51.100");
  });

  test("a line with IPv6 alone shows its address, which can be renewed", async () => {
    const arrange = (world: World) => orders.lineIs(world, { kind: "IPv6" });
    const app = await startApp({ signedIn: "local", screen, arrange });
    await app.until("2001:db8:51:100::24");
    expect(app.texts(".ipv4 .selectable")).toEqual(["Disconnected"]);
    await app.tap("Release and renew: IPv6 Address");
    await app.until("IP address renewed");
    await app.sees("2001:db8:51:100::24");
  });

  test("from away an iPhone is told how to get there", async () => {
    const app = await startApp({ signedIn: "cloud", away: true, platform: "iPhone", screen });
    await app.until("connect to Harbour Home.");
    await app.sees("turn on local network access");
    expect(usable(app)).toEqual([false, false]);
  });
});

test("the administration page leads to each of these screens, and shows a saved zone", async () => {
  const app = await startApp({ signedIn: "local", screen: "vantrel_router_admin" });
  // Pairs a row with a text that appears on the screen behind it. Going back after each one makes
  // the next row reachable; Time Zone follows separately because it saves and returns by itself.
  for (const [row, shows] of [
    ["Change Router Password", "Router Password Hint"],
    ["IP Details", "Connection Type"],
    ["Diagnostics", "Diagnostic Information"],
    ["Scheduled Restart", "keep things fresh"],
    ["Transmit Region", "Australia"],
  ] as const) {
    await app.tap(row);
    await app.until(shows);
    await app.back();
  }
  await app.tap("Time Zone");
  await app.tap("Fiji");
  await app.tap("Save");
  await app.until(() => app.path === "vantrel_router_admin");
  await app.until("Saved");
  await app.sees("Fiji");
});
