/*
 * Plays the line part of setup from the user's side, against a simulated world of node, modem,
 * phone and cloud. A helper answers the screens before the internet check by itself; from there
 * each test taps and types, changes the world through orders, and waits for a text or a state of
 * the machine. Results are also read from the requests sent, the node's stored settings and the
 * funnel. Order matters throughout: a cable or modem has to be changed before the tap that starts
 * the next check, or that check sees the old world.
 */
import { describe, expect, test } from "vitest";
import { orders } from "../../../../../simulator/orders";
import { provider } from "../../../../../simulator/router/modem";
import type { World } from "../../../../../simulator/world";
import type { StartOptions } from "../../../../../testing/arrange";
import { funnelOf, requestsOf, runMachine } from "../../../../../testing/runMachine";
import { startSetup } from "../../../../../testing/setupUser";
import { type App, startApp } from "../../../../../testing/startApp";
import type { MachineTransition } from "../../../../runtime/machine";

/** The answers on the way to the internet check, by state */
const wayThere: Record<string, string> = {
  startSetup: "START",
  requestLocationMessage: "NEXT",
  setEula: "ACCEPT",
  plugIn: "NEXT",
  connectToModem: "NEXT",
  moreNodes: "NEXT",
  doneBooting: "NEXT",
  wifiSetup: "NEXT",
};

/** Starts a setup over Bluetooth that stops only at the screens of the line. */
async function setUp(arrange: (world: World) => unknown, options: StartOptions = {}) {
  // The options are spread last, so a test can replace the scene given here. The test with the
  // unavailable cloud does so to start in a home that already has Wi-Fi.
  const app = await startApp({
    scene: "newHomePluggedIn",
    // The result of the arrangement is dropped, so a one-line arrow may return whatever its order
    // gives back. A promise would be dropped too, and nobody would wait for it.
    arrange: (world) => void arrange(world),
    ...options,
  });
  // Loaded only now, because a static import would run the machine's module before startApp has
  // done its work.
  const { setupMachine } = await import("../../../../shared/machines/setupMachine");
  // Gives the fixed answer for a state as it is entered. The states of the line are not in the
  // table, so the walk stops there and the test takes over. The answer goes out 3 s later and only
  // if the machine is still in that state; otherwise it could hit a later screen. On the Wi-Fi
  // step the phone has to join first, since NEXT claims that it has.
  const answer = ({ currentState, isEntered, service }: MachineTransition) => {
    const event = wayThere[currentState];
    if (!event || !isEntered) return;
    if (currentState === "wifiSetup") orders.phoneJoinsSetupWifi(app.world);
    setTimeout(() => service.currentState === currentState && service.send(event), 3000);
  };
  // One handler serves both events, because each transition brings along the service that made it.
  // Both have to be in place before START, or the first state could be entered unheard.
  app.sandbox.globalEvent.on("setupTransition", answer);
  app.sandbox.globalEvent.on("permissionTransition", answer);
  setupMachine.send("START");
  const node = app.world.newNodes[0]!.router;
  // Asks for the state of the setup machine, not that of the machine for the internet check. The
  // long limit is needed because setUp returns right after START, while the walk to the line is
  // still going on.
  return { app, node, reaches: (state: string) => app.until(() => setupMachine.currentState === state, 300) };
}

/**
 * Looks at the page as it is now and does not wait, so call it only after something on the new
 * screen has been seen.
 */
const hasBackArrow = (app: App) => app.all(".backButton").length > 0;

/**
 * The default is the password that the simulated provider accepts. Tests of a refused login pass
 * another one.
 */
async function typeAccount(app: App, password: string = provider.pppoe.password) {
  await app.type("Username", provider.pppoe.username);
  await app.type("Password", password);
}

/** Up to the step that has it plugged in again */
async function unplugModem(app: App) {
  // The three taps follow the order of the screens, and the last one starts a countdown from 2:00.
  // The screen stays a little longer than that: another test still finds it after 140 s and allows
  // 12 more, so 160 covers the 152.
  for (const button of ["Next", "It's Unplugged", "Lights Are Off"]) await app.tap(button);
  await app.until("Plug your modem back in", 160);
}

/**
 * Leaves out the second DNS server, whose field is not there until "Add DNS" is tapped.
 */
async function typeAddresses(app: App) {
  await app.type("IP Address", provider.static.ipAddress);
  await app.type("Subnet mask", provider.static.subnetMask);
  await app.type("Default gateway", provider.static.gateway);
  await app.type("DNS 1", "198.51.100.53");
}

/**
 * A static line is not recognised by itself, so the way to the form leads through the modem's
 * restart and the list of line types. The arrangement runs only once the form is open. A fault
 * ordered there therefore hits the save and what follows, not the first check.
 */
async function openStaticForm(arrange: (world: World) => unknown = () => {}) {
  const setup = await setUp((world) => orders.lineIs(world, { kind: "Static" }));
  const { app } = setup;
  await app.until("Let's give your modem a quick restart", 300);
  await app.tap("Do you have ISP settings to enter?");
  await app.tap(/^Static IP/);
  await app.until("These settings are specifically for users");
  arrange(app.world);
  await typeAddresses(app);
  return setup;
}

describe("the check", () => {
  // The funnel is compared as a whole list, so a missing, repeated or reordered step fails as
  // well. Other names are filtered out first, because the walk to the line may report its own.
  test("a good line is reported as connected, and setup goes on to the account", async () => {
    const { app, reaches } = await setUp(() => {});
    await app.until("Connected!");
    await reaches("createAccount");
    expect(funnelOf(app).filter((name) => name.startsWith("InternetConnection"))).toEqual(
      ["START", "CLOUD: PNG AVAILABLE", "CLOUD: CLOUD API AVAILABLE", "DONE", "FINISHED"].map(
        (result) => `InternetConnection: ${result}`,
      ),
    );
    // A finished check must leave nothing behind under this key.
    expect(localStorage.getItem("iceMachineConnectivity")).toBeNull();
    expect(app.errors).toEqual([]);
  });

  // The limit has to cover the walk as well as the slow answer. Eight screens answered after 3 s
  // each take 24 s, and one answer of 25 s brings that to 49, which leaves some room below 60.
  test("a node that tests its good line for 25 s is waited for", async () => {
    const { app } = await setUp((world) => {
      const action = "/nodes/setup/GetInternetConnectionStatus";
      orders.answer(world, { action, delay: 25_000, times: "always" });
    });
    await app.until("Connected!", 60);
  });

  test("the wrong port is pointed out once; after that come the common fixes", async () => {
    // The cable is in place but in the second port, so the node finds a cable and still gets no
    // line.
    const { app, reaches } = await setUp((world) => orders.cablesAre(world, { node: 1, count: 1, port: 2 }));
    await app.until("It looks like you're not using the internet port", 300);
    await app.tap("My ports aren't labeled");
    await app.tap("Try again");
    await app.until("We weren't able to connect with your modem");
    await app.back();
    await app.tap("Give us a call");
    await app.sees("you're a call away from expert help");
    await app.back();
    await app.tap("Checking your wiring");
    expect(hasBackArrow(app)).toBe(false);
    for (const question of ["internet cord", "ethernet cable", "snapped into place"]) {
      // Checked before each switch, so Next is still disabled after none, one and two of them.
      // Only the third one frees it.
      expect(app.all("button[data-event=NEXT]:disabled")).toHaveLength(1);
      await app.toggle(question);
    }
    // Without a port the order puts the cable where it belongs. It has to come before Next, which
    // starts the new check.
    orders.cablesAre(app.world, { node: 1, count: 1 });
    await app.tap("Next");
    await reaches("createAccount");
  });

  test("a phone without internet is led onto the node's Wi-Fi, and still gets its account", async () => {
    // Only the phone's own way to the internet is cut; the node's line stays good. The message
    // must therefore speak of the device and not of the modem.
    const { app, reaches } = await setUp((world) => orders.phoneHas(world, { mobileData: false }));
    await app.until("Your device has no internet access.", 300);
    await app.tap("Show me how");
    await reaches("createAccount");
  });

  test("on a Wi-Fi with internet, a cloud that is down is no phone without internet, and Back asks it again", async () => {
    const { app } = await setUp((world) => orders.cablesAre(world, { node: 1, count: 1 }), {
      scene: "newNodePluggedIn",
      signedIn: "local",
    });
    // The cloud fails only after the app has started, so the start itself still finds it. It has
    // to be back before the back key is pressed, because that key starts the new attempt.
    orders.cloudGoesDown(app.world);
    await app.until("The Vantrel cloud is temporarily unavailable.", 300);
    await app.seesNo("Your device has no internet access.");
    orders.cloudComesBack(app.world);
    await app.back();
    await app.until("Connected!");
  });

  test("a node that stops answering ends the check", async () => {
    // The error is given every time, so asking again cannot rescue the check. It has to end in an
    // error state instead of waiting on.
    const { reaches } = await setUp(({ staging }) =>
      staging.add("/nodes/setup/GetWANDetectionStatus", { result: "_ErrorUnexpected", times: "always" }),
    );
    await reaches("scanError");
  });
});

describe("the modem's restart", () => {
  // Leaves the countdown once and then goes through it in full, so both the cancelled and the
  // completed wait are covered in one walk.
  test("revives a dead modem; leaving the wait ends it", async () => {
    const { app, reaches } = await setUp(orders.modemHangs);
    await app.until("Let's give your modem a quick restart", 300);
    expect(hasBackArrow(app)).toBe(false);
    await app.tap("Next");
    await app.tap("It's Unplugged");
    await app.tap("Lights Are Off");
    await app.until("2:00");
    await app.back();
    // Longer than the whole countdown. Had it gone on in the background, the step to plug the
    // modem back in would have replaced this screen, and the next tap would find no button.
    await app.wait(200);
    await app.tap("It's Unplugged");

    // One help page opens the other, so it takes two steps back to return to the question about
    // the lights.
    await app.tap("Are the lights still on?");
    await app.tap("Not sure which device is the modem?");
    await app.back();
    await app.sees("battery-powered modem");
    await app.back();

    await app.tap("Lights Are Off");
    // The countdown has begun again from 2:00. After 140 s it has run out, and the closing message
    // fills the short rest.
    await app.wait(140);
    await app.sees("We're just about there...");
    await app.until("Plug your modem back in", 12);
    // The modem needs 100 s, which fits into the 150 allowed below. The first legend stands for
    // only 30 s, so it has to be looked for right after the tap.
    orders.modemRestarts(app.world, { seconds: 100 });
    await app.tap("It's plugged in");
    await app.sees("Waiting for your modem to completely start up");
    await app.until("Connected!", 150);
    await reaches("createAccount");
  });

  // The modem stays away for 600 s, longer than both checks together, so each of them fails. The
  // first may take up to 200 s because it follows the restart. The second has to give up within
  // 40, which shows that the longer patience was used up.
  test("lengthens only the check that follows it", async () => {
    const { app } = await setUp(orders.modemHangs);
    await app.until("Let's give your modem a quick restart", 300);
    await unplugModem(app);
    orders.modemRestarts(app.world, { seconds: 600 });
    await app.tap("It's plugged in");
    await app.until("It looks like you're not using the internet port", 200);
    await app.tap("Try again");
    await app.sees("Checking for internet...");
    await app.until("We weren't able to connect with your modem", 40);
  });

  test("is not waited for long by who has unplugged the node, too", async () => {
    const { app, node } = await setUp(orders.modemHangs);
    await app.until("Let's give your modem a quick restart", 300);
    await unplugModem(app);
    // The node falls silent before the tap, so the check after the restart gets no answer from the
    // beginning. The limit of 360 s is also the time for which that screen's bar runs.
    node.state = "silent";
    await app.tap("It's plugged in");
    await app.until("Restart your router", 360);
  });

  // Skipping leads to the router's password and not to the account, which is where a connected
  // setup goes on.
  test("without a line, setup goes on with the router's password", async () => {
    const { app, reaches } = await setUp((world) => orders.lineIs(world, { kind: "dead" }));
    await app.until("Let's give your modem a quick restart", 300);
    await app.tap("Do you have ISP settings to enter?");
    await app.tap("Skip, and continue without internet");
    await reaches("setRouterPassword");
  });

  // Starts the app without setUp, so no screen is answered by itself. The same screens are used
  // here by a home that is already set up, and they have to leave out what belongs to setup: the
  // link to the provider's settings and the reports to the funnel.
  test("outside setup it leads from the list of things to try back to the dashboard", async () => {
    const app = await startApp({ signedIn: "local" });
    orders.modemHangs(app.world);
    await app.until("has no internet connection");
    await app.tap("Troubleshoot");
    await app.tap("Check your wiring");
    for (const question of ["internet cord", "ethernet cable", "snapped into place"])
      await app.toggle(question);
    await app.tap("Next");
    await app.sees("Checking for internet...");
    await app.until("No internet connection detected.");

    await app.tap("Restart your modem");
    await app.seesNo("Do you have ISP settings to enter?");
    await app.back();
    await app.tap("Restart your modem");
    await unplugModem(app);
    orders.modemRestarts(app.world);
    await app.tap("It's plugged in");
    await app.until(() => app.path === "vantrel_homescreen");
    expect(funnelOf(app)).toEqual([]);
    expect(app.errors).toEqual([]);
  });
});

describe("PPPoE", () => {
  // Takes no taps: on either kind of PPPoE line the check itself leads to the form. A static line
  // has to be chosen by hand.
  async function openForm(kind: "PPPoE" | "PPPoEWithVLAN", options?: StartOptions) {
    const setup = await setUp((world) => orders.lineIs(world, { kind }), options);
    await setup.app.until("Enter ISP Settings", 300);
    return setup;
  }

  test("a wrong password comes back with a message and the typed values; the right one connects", async () => {
    const { app, node, reaches } = await openForm("PPPoEWithVLAN");
    // The message belongs to settings that have been tried, so a form opened for the first time
    // must not show it.
    await app.seesNo("We couldn't connect");
    await typeAccount(app, "wrong");
    await app.tap("Add VLAN ID");
    // The highest id allowed is 4094, so 5000 is refused in the form, and the list of requests has
    // to stay empty.
    await app.type("VLAN ID", "5000");
    await app.tap("Next");
    await app.sees("4094");
    expect(requestsOf(app, "/router/SetWANSettings")).toEqual([]);

    await app.type("VLAN ID", "35");
    await app.tap("Virtual LAN (VLAN)");
    await app.tap("Close");
    await app.tap("Next");
    await app.until("We couldn't connect to the internet.", 400);
    expect(await app.valueIn("VLAN ID")).toBe("35");

    // Only the password is typed again. The user name and VLAN ID come from the values that the
    // form has kept, and the node's settings below prove that they were sent.
    await app.type("Password", provider.pppoe.password);
    await app.wait(1);
    // The Enter key in a field has to do the same as a tap on Next.
    const enter = new KeyboardEvent("keydown", { key: "Enter", bubbles: true });
    app.all("input")[0]?.dispatchEvent(enter);
    await reaches("createAccount");
    expect(node.settings.wan).toMatchObject({
      pppoeSettings: provider.pppoe,
      wanTaggingSettings: { isEnabled: true, vlanTaggingSettings: { vlanID: 35 } },
    });
    // Log and stored data are joined into one text, so a single search covers both places where
    // the password must not turn up.
    expect(app.log.join() + JSON.stringify(app.stored())).not.toContain(provider.pppoe.password);
    expect(app.errors).toEqual([]);
  });

  test.each([
    { cable: "stays", says: "We couldn't connect to the internet." },
    { cable: "is moved", cables: { count: 1, port: 2 }, says: "you're not using the internet port" },
    { cable: "is pulled", cables: { count: 0 }, says: "you're not using the internet port" },
  ] as const)("a node that calls a refused login no connection, whose cable $cable: $says", async (one) => {
    const { app } = await openForm("PPPoE");
    const action = "/nodes/setup/GetInternetConnectionStatus";
    const output = { connectionStatus: "NoWANConnection" };
    orders.answer(app.world, { action, result: "OK", output, times: "always" });
    await typeAccount(app, "wrong");
    await app.tap("Next");
    // The cable is left alone until at least six status requests have gone out, so that it changes
    // while the node is being asked and not before.
    await app.until(() => requestsOf(app, action).length > 5, 120);
    // The case whose cable stays has no entry here and is passed over. A count of 0 sits inside an
    // object, so the pulled cable is still ordered.
    if (one.cables) orders.cablesAre(app.world, { node: 1, ...one.cables });
    await app.until(one.says, 400);
  });

  test.each(["Android", "iPhone"] as const)("a closed VLAN field sends no id (%s)", async (platform) => {
    const { app, node, reaches } = await openForm("PPPoE", { platform });
    await typeAccount(app);
    await app.tap("Add VLAN ID");
    await app.type("VLAN ID", "35");
    // The field is closed with 35 still typed in it. What counts is whether it is open, so the
    // node must end up with tagging switched off.
    await app.tap("Close VLAN ID");
    await app.tap("Next");
    await reaches("createAccount");
    expect(node.settings.wan.wanTaggingSettings?.isEnabled).toBe(false);
  });

  // Two cables leave it open which port leads to the modem, so the attempt ends before the save.
  // After the extra one is gone, the form comes back, because the line still lacks its account.
  test("with a VLAN and two cables nothing is sent", async () => {
    const { app } = await openForm("PPPoEWithVLAN");
    orders.cablesAre(app.world, { node: 1, count: 2 });
    await typeAccount(app);
    await app.tap("Add VLAN ID");
    await app.type("VLAN ID", "35");
    await app.tap("Next");
    await app.until("Looks like you plugged in something extra.");
    expect(requestsOf(app, "/router/SetWANSettings")).toEqual([]);
    orders.cablesAre(app.world, { node: 1, count: 1 });
    await app.tap("Try again");
    await app.until("Enter ISP Settings", 300);
  });

  test("an account whose answer is lost is read back, and connects", async () => {
    const { app, reaches } = await openForm("PPPoE");
    // The node receives the settings, but its answer is lost every time, so repeating the save
    // would not help. Only reading the settings back can show that they have arrived.
    orders.answer(app.world, { action: "/router/SetWANSettings", cut: "answer", times: "always" });
    await typeAccount(app);
    await app.tap("Next");
    await reaches("createAccount");
  });

  test("the back key closes the VLAN help first, and then leaves the form", async () => {
    const { app } = await openForm("PPPoE");
    await app.tap("Add VLAN ID");
    await app.tap("Virtual LAN (VLAN)");
    await app.back();
    await app.sees("Enter ISP Settings");
    await app.back();
    await app.sees("What type of ISP settings do you have?");
  });

  test("without VLAN tagging the form has no such field, and blames only the account", async () => {
    const { app } = await setUp((world) => {
      orders.lineIs(world, { kind: "PPPoE" });
      // Switched off while the world is arranged, so the app finds the node without this service
      // from the start. The message can then name the account alone, as there is no VLAN field
      // that could be wrong.
      world.newNodes[0]?.router.services.switch("/router/Router8", false);
    });
    await app.until("Enter ISP Settings", 300);
    await app.seesNo("Add VLAN ID");
    await typeAccount(app, "wrong");
    await app.tap("Next");
    await app.until("Username and/or password is incorrect.", 400);
  });

  test("back from the list of line types does not lead to the form again", async () => {
    const { app } = await openForm("PPPoE");
    await app.tap("I don't have PPPoE credentials");
    await app.back();
    await app.sees("What type of ISP settings do you have?");
    expect(hasBackArrow(app)).toBe(false);
    // Picking this row opens the form with the VLAN field already showing, which is why the button
    // offers to close it.
    await app.tap("PPPoE over VLAN");
    await app.sees("Close VLAN ID");
  });
});

describe("a static address", () => {
  test("is saved once, however often Next is tapped, and connects", async () => {
    const { app, node, reaches } = await openStaticForm();
    await app.tap("Add DNS");
    await app.type("DNS 2", "198.51.100.54");
    await app.tap("What is a static IP address?");
    await app.tap("Close");
    await app.tap("Next");
    // The second tap comes while the first attempt is still running. It has to be ignored, so
    // exactly one save is counted at the end.
    await app.wait(30);
    await app.tap("Next");
    await reaches("createAccount");
    expect(requestsOf(app, "/router/SetWANSettings")).toHaveLength(1);
    expect(node.settings.wan).toMatchObject({ staticSettings: { dnsServer2: "198.51.100.54" } });
    expect(app.errors).toEqual([]);
  });

  test("that brings no internet can be kept", async () => {
    const { app, reaches } = await openStaticForm();
    // Replaces the provider's address with another one. The node accepts it, so the save succeeds
    // and only the internet check fails.
    await app.type("IP Address", "198.51.100.25");
    await app.tap("Next");
    await app.until("We were unable to connect to the internet.", 300);
    await app.tap("You can also keep these settings");
    await reaches("setRouterPassword");
  });

  // With no cable or two, the machine names the problem and sets no port. With one cable it sets
  // the port once and returns to the form.
  test.each([
    { cables: 0, state: "unplugged", portsSet: 0 },
    { cables: 2, state: "extraCable", portsSet: 0 },
    { cables: 1, state: "ispSettingsStatic", portsSet: 1 },
  ] as const)(
    "whose line cannot be read has the ports checked: $cables cables",
    async ({ cables, state, portsSet }) => {
      const { app, node } = await openStaticForm();
      await app.tap("Next");
      // The line may break only after the settings have reached the node; before that, the save
      // itself would be disturbed.
      await app.until(() => node.settings.wan.wanType === "Static");
      const setPorts = () => requestsOf(app, "/nodes/setup/SetWANPort");
      // Both marks are taken after the save, so that only later events count. The form's own state
      // was already logged when it first opened, and without the second mark the case with one
      // cable would pass at once.
      const before = setPorts().length;
      const seen = app.log.length;
      orders.cablesAre(app.world, { node: 1, count: cables });
      const action = "/nodes/setup/GetWANDetectionStatus";
      orders.answer(app.world, { action, result: "_ErrorUnexpected", times: "always" });
      await app.until(
        () => app.log.slice(seen).includes(`loading view:internetConnectionMachine:${state}`),
        400,
      );
      // This state shows no screen, so the log entry about its missing view is the only trace that
      // the ports were checked.
      expect(app.log).toContain("no view for internetConnectionMachine:checkEthernetPorts");
      expect(setPorts().slice(before)).toEqual(Array(portsSet).fill({ portId: expect.any(Number) }));
      expect(funnelOf(app)).toContain("InternetConnection: STATIC");
    },
  );

  test("with a gateway that the node refuses says so", async () => {
    const { app } = await openStaticForm(({ staging }) =>
      staging.add("/router/SetWANSettings", { result: "ErrorInvalidGateway" }),
    );
    await app.tap("Next");
    await app.until("Invalid Gateway");
  });

  // A lost answer means the node has the settings, so the check goes on and connects. A lost
  // request means it never got them, and the user has to be told so.
  test.each([
    ["answer", "Connected!"],
    ["request", "Your data has not been saved."],
  ] as const)("whose %s is lost ends with what is true: %s", async (cut, outcome) => {
    const { app } = await openStaticForm((world) =>
      orders.answer(world, { action: "/router/SetWANSettings", cut, times: "always" }),
    );
    await app.tap("Next");
    await app.until(outcome, 300);
  });

  test("the wait after a save ends with the screen", async () => {
    const { app } = await openStaticForm();
    await app.tap("Next");
    await app.wait(30);
    await app.back();
    // A row's text is its title followed by its description, so "Point" tells plain PPPoE from the
    // row for PPPoE over VLAN. The wait after it gives the abandoned attempt time to report, which
    // must not reach this form.
    await app.tap(/^PPPoE Point/);
    await app.wait(120);
    await app.sees("Enter ISP Settings");
    await app.seesNo("We couldn't connect");
  });
});

test.each([
  ["PPPoE", /^PPPoE Point/, "We couldn't connect to the internet.", "I don't have PPPoE credentials"],
  ["static", /^Static IP/, "We were unable to connect", "I don't have a static IP address"],
] as const)(
  "%s settings, tried while the modem hung, are taken back from a line that needs none",
  async (_kind, row, failed, giveUp) => {
    const { app, node, reaches } = await setUp(orders.modemHangs);
    await app.until("Let's give your modem a quick restart", 300);
    await app.tap("Do you have ISP settings to enter?");
    await app.tap(row);
    await app.until(giveUp, 120);
    if (giveUp.includes("PPPoE")) await typeAccount(app);
    else await typeAddresses(app);
    await app.tap("Next");
    await app.until(failed, 400);
    await app.tap(giveUp);
    await app.until("What type of ISP settings do you have?");
    // Can be read at once, because leaving the form waits for the change to DHCP before the list
    // appears. If the old settings stayed, the restarted modem would bring no connection below.
    expect(node.settings.wan.wanType).toBe("DHCP");
    // Here the list was opened from the restart screen, so Back returns there, and the restart can
    // be walked through from its first button.
    await app.back();
    await unplugModem(app);
    orders.modemRestarts(app.world);
    await app.tap("It's plugged in");
    await reaches("createAccount");
  },
);

test.each([
  { line: "PPPoE", form: "pppoeDetected", restartsWifi: false, typeSettings: typeAccount },
  { line: "PPPoE", form: "pppoeDetected", restartsWifi: true, typeSettings: typeAccount },
  { line: "Static", form: "staticIP", restartsWifi: true, typeSettings: typeAddresses },
] as const)(
  "a router that replaces another on a $line line is linked, although that drops after the save (the Wi-Fi too: $restartsWifi)",
  async ({ line, form, restartsWifi, typeSettings }) => {
    // The answer for the restart screen matters only on the static line, where the form has to be
    // chosen. A PPPoE line leads to its form by itself.
    const user = await startSetup({
      scene: "newNodePluggedIn",
      signedIn: "cloud",
      answers: { restartModem: ["Do you have ISP settings to enter?", /^Static IP/] },
    });
    const { app, parent, world } = user;
    orders.cablesAre(world, { node: 1, count: 1 });
    // The line and the Wi-Fi restart are set on the old router before the replacement starts, so
    // they hold from the first check on.
    parent.modem.line = line;
    parent.restartsWifiWithLine = restartsWifi;
    await user.startFromMenu(/^Replace Vantrel router/);
    await user.goTo(form);
    await typeSettings(app);
    await app.tap("Next");
    await app.until("Your account is linked", 300);
  },
);

// Runs this machine on its own, without the setup around it. Some answers are sent as events and
// others tapped; the explanation has to return to the question it was opened from, and the walk
// has to end as finished.
test("the wiring machine's walk can be tapped through", async () => {
  const app = await startApp({ scene: "newHomePluggedIn" });
  const { wiringMachine } = await import("../../../../shared/machines/wiringMachine");
  const run = await runMachine(app, wiringMachine);
  await app.tap("Nimbra Nodes");
  await run.reaches("previousInternet");
  wiringMachine.send("EXPLAINDIFFERENCE");
  await app.tap("Close");
  await run.reaches("previousInternet");
  wiringMachine.send("SINGLE");
  for (const title of ["Plug in", "Place it out in the open", "Don't hide it away"]) {
    await app.sees(title);
    await app.tap("Next");
  }
  await app.tap("It's connected");
  expect(await run.end()).toBe("FINISHED");
});
