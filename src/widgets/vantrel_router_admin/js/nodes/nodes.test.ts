/*
 * Runs the app against a simulated router and checks the node screens: tree, details, names,
 * lights and arrangement. Each test starts its own app in a chosen scene, acts through the screen,
 * and compares what is shown with what the simulated router holds. Orders given to the simulator
 * make it refuse, delay or lose answers, and they must be in place before the tap that sends the
 * request. Where the outcome leaves no mark on the screen, a test waits a fixed time instead of
 * for a text.
 */
import { describe, expect, test } from "vitest";
import { orders } from "../../../../../simulator/orders";
import { blinkingOf } from "../../../../../simulator/router/actions/nodes/blinking";
import type { World } from "../../../../../simulator/world";
import type { StartOptions } from "../../../../../testing/arrange";
import { startApp } from "../../../../../testing/startApp";

type App = Awaited<ReturnType<typeof startApp>>;

/**
 * The options are spread last, so a test can replace any default, as `scene: []` does with the
 * mesh of eight.
 */
const start = (view: string, options: StartOptions = {}) =>
  startApp({ signedIn: "local", scene: "meshOfEight", screen: `vantrel_router_admin/${view}`, ...options });

const idOf = ({ world }: App, name: string) => world.router.devices.find(name)?.deviceID;

/** "Parent(Child Child)" */
function drawn(list: Element | null | undefined): string {
  const branches = [...(list?.children ?? [])].map((item) => {
    // In document order the first inner list is the item's own child list, since deeper lists lie
    // inside it. A leaf has none and gives an empty string, which leaves out the brackets.
    const children = drawn(item.querySelector("ul"));
    return item.querySelector(".title")?.textContent + (children && `(${children})`);
  });
  return branches.join(" ");
}
const tree = (app: App) => drawn(app.all(".tree > ul")[0]);

describe("the tree", () => {
  // The same picture is expected with the default options, on an iPhone, and when signed in
  // through the cloud away from home.
  test.each<StartOptions>([{}, { platform: "iPhone" }, { signedIn: "cloud", away: true }])(
    "shows each node under its parent, and marks weak and lost links: %j",
    async (options) => {
      const app = await start("nodes", options);
      // A link turns weak only when a signal index of 0 has been read. Waiting for it keeps the
      // comparison from running on a page that is still loading.
      await app.until(() => app.all(".tree .weak").length > 0);
      expect(tree(app)).toBe("Living room(Garage Kitchen(Boathouse) Office(Attic Bedroom))");
      expect(app.texts(".tree .weak .title")).toEqual(["Boathouse"]);
      expect(app.texts(".offlineTree .title")).toEqual(["Cellar"]);
      expect(app.errors).toEqual([]);
    },
  );

  // Both cases leave the nodes without a parent address, one because the service is not supported
  // and the other because each request for the links is refused.
  test.each<[string, (world: World) => unknown]>([
    ["cannot tell", ({ router }) => router.services.delete("/nodes/diagnostics/Diagnostics2")],
    [
      "fails to tell",
      (world) =>
        orders.answer(world, {
          action: "/nodes/diagnostics/GetBackhaulInfo",
          result: "ErrorBusy",
          times: "always",
        }),
    ],
  ])("of a router that %s the parents has all children under the parent node", async (_, arrange) => {
    const app = await start("nodes", { arrange });
    // A fixed wait, as nothing on the screen marks a read that brought no parents.
    await app.wait(2);
    expect(tree(app)).toBe("Living room(Attic Bedroom Boathouse Garage Kitchen Office)");
  });

  test("opens from the tile, and both follow the home", async () => {
    const app = await startApp({ signedIn: "local", scene: "officeOffline" });
    await app.sees("2 · 1 offline");
    await app.tap("Nodes");
    await app.until(() => app.all(".offlineTree").length === 1);
    orders.deviceJoins(app.world, { name: "Office" });
    // The test taps nothing here, so the limit has to leave room for the app to notice the joined
    // node by itself.
    await app.until(() => tree(app) === "Living room(Office)", 150);
    await app.seesNo("Offline");
    await app.back();
    await app.sees("Harbour Home is Online");
    await app.seesNo("1 offline");
  });

  test("shows the nodes that a setup has added until they are listed, or given up", async () => {
    const app = await start("nodes", { scene: [] });
    const { context } = (await import("../../../../shared/machines/postSetupMachine")).postSetupMachine;
    const waiting = { isWaiting: true, onboardingStatus: "Onboarded" } as const;
    // Study gets the address of Office, which the router already lists. It must therefore not
    // appear as a second node.
    const listed = app.world.router.devices.find("Office")?.knownInterfaces[0]?.macAddress;
    context.expectedRouterCount = 3;
    context.waitingChildren = [
      { ...waiting, deviceName: "Study", macAddress: listed },
      { ...waiting, deviceName: "Porch", macAddress: "02:00:00:00:00:99" },
    ];
    // Changing the context redraws nothing by itself. The tree reads it again when this event
    // arrives.
    const announce = () => app.sandbox.globalEvent.emit("postSetupWaitingForChildren");
    announce();
    await app.sees("Connecting...");
    // Porch has no known parent and is expected directly under the parent node.
    expect(tree(app)).toBe("Living room(Office Porch)");
    await app.sees("Congrats on the new nodes!");
    await app.tap("Close");
    // The context still says that children are awaited, so only the view's memory of the tap keeps
    // the welcome from returning with this redraw.
    announce();
    await app.seesNo("Congrats");

    // The end of the grace period has to move Porch out of the tree and into the offline card.
    context.hasGracePeriodExpired = true;
    announce();
    await app.sees("Not connected");
    expect(app.texts(".offlineTree .title")).toEqual(["Porch"]);
    await app.open("vantrel_router_admin");
    await app.sees(/Nodes\s+3/);
  });

  test("leads to each node's own details", async () => {
    const app = await start("nodes");
    await app.tap("Boathouse");
    for (const text of ["-79 dBm", /Connected to\s+Kitchen/, "47A1C0003007", "TR410 Series", "192.168.1.7"])
      await app.sees(text);
    // Only the parent node has a WAN section, as the visit to Living room confirms further down.
    await app.seesNo("WAN");
    await app.tap("Details");
    // The explanation opens on top of the details, so the first step back returns to Boathouse and
    // the second to the tree.
    await app.sees(/Poor.*Move it closer to another node/s);
    await app.back();
    await app.sees("-79 dBm");
    await app.back();
    await app.tap("Living room");
    for (const text of ["Internet source", "WAN", "47A1C0003001"]) await app.sees(text);
    await app.seesNo("Signal Strength");
    await app.back();
    await app.tap("Garage");
    await app.sees("Signal Strength");
    // Garage shows the signal row without a figure, as no decibels are known for it.
    await app.seesNo("dBm");
  });

  test("leads on to the explanation of a multi-link connection, and back", async () => {
    const arrange = (world: World) => {
      // A signal of 0 is a value and not a gap, and must be shown as "0 dBm".
      const wirelessConnectionInfo = { stationRSSI: 0, isMultiLinkOperation: true };
      const deviceUUID = world.router.devices.find("Office")?.deviceID;
      const link = {
        deviceUUID,
        ipAddress: "192.168.1.2",
        parentIPAddress: "10.0.0.1",
        connectionType: "Wireless",
        speedMbps: 5760,
      };
      const output = { backhaulDevices: [{ ...link, wirelessConnectionInfo }] };
      orders.answer(world, {
        action: "/nodes/diagnostics/GetBackhaulInfo",
        result: "OK",
        output,
        times: "always",
      });
    };
    const app = await start("nodes", { arrange });
    await app.wait(1);
    await app.tap("Office");
    await app.sees("0 dBm");
    await app.sees(/Connected to\s+--/);
    await app.tap("Connected with MLO");
    await app.sees("This increases speed");
    await app.back();
    await app.sees("47A1C0003002");
  });
});

describe("a node's name", () => {
  async function edit(name: string, options?: StartOptions) {
    const app = await start("nodeNames", options);
    await app.tap(name);
    // The Cancel button shows that the form has opened, so a caller can type at once.
    await app.sees("Cancel");
    return app;
  }
  const blinking = (app: App) => blinkingOf(app.world.router).deviceID;

  test("is checked, stays after a refusal, and is saved as its location too", async () => {
    const app = await edit("Attic");
    await app.type("Name", "Kitchen");
    await app.tap("Save");
    await app.sees("The name has already been used, try another one!");

    // Ordered only after the duplicate name was turned down, so that it meets the first attempt to
    // save Loft.
    orders.answer(app.world, { action: "/devicelist/SetDeviceProperties", result: "ErrorBusy" });
    await app.type("Name", "Loft");
    await app.tap("Save");
    await app.until("Your data has not been saved.");
    // Nothing is typed again before this second tap. Saving Loft now proves that the refused name
    // stayed in the field.
    await app.tap("Save");
    await app.until("Saved");
    expect(app.world.router.devices.find("Loft")?.properties).toContainEqual({
      name: "userDeviceLocation",
      value: "Loft",
    });
    await app.back();
    await app.sees("Garage");
    await app.sees("Loft");
  });

  test("may change in its capitals alone", async () => {
    const app = await edit("Attic");
    // The name differs from the old one in case only, so a check for duplicates that ignores case
    // must not count the node itself.
    await app.type("Name", "ATTIC");
    await app.tap("Save");
    await app.until("Saved");
    expect(app.world.router.devices.find("ATTIC")).toBeDefined();
  });

  test("is saved as its location too when the answers to the name are lost", async () => {
    const app = await edit("Attic");
    // Only the answers are cut here, not the requests. The location must still be written although
    // the app has not heard that the name was taken.
    orders.answer(app.world, { action: "/devicelist/SetDeviceProperties", cut: "answer", times: 4 });
    await app.type("Name", "Loft");
    await app.tap("Save");
    await app.until("Saved");
    await app.wait(1);
    expect(app.world.router.devices.find("Loft")?.properties).toContainEqual({
      name: "userDeviceLocation",
      value: "Loft",
    });
  });

  test.each(["Cancel", "the back key"])("is discarded by %s, which leads to the list", async (way) => {
    const app = await edit("Attic");
    await app.type("Name", "Loft");
    await app.wait(0.1);
    await (way === "Cancel" ? app.tap("Cancel") : app.back());
    await app.sees("Garage");
    // The node is opened again under its old name, to show that the draft is gone from the form as
    // well as from the list.
    await app.tap("Attic");
    await app.sees("Blink node light");
    await app.seesNo("Loft");
  });

  test("does not go to the parent node when another phone has removed the node meanwhile", async () => {
    const app = await edit("Cellar");
    // The node is deleted while the form is open, and the phone then sleeps for a while, so the
    // form's node no longer exists when the name is saved.
    app.world.router.devices.deleteOffline([idOf(app, "Cellar") ?? ""]);
    orders.phonePauses(app.world);
    await app.wait(180);
    orders.phoneResumes(app.world);
    await app.wait(30);
    await app.type("Name", "Wine cellar");
    await app.tap("Save");
    await app.until("Your data has not been saved.");
    // The lookup goes by name, so finding Living room proves that the new name did not land on the
    // parent node.
    expect(idOf(app, "Living room")).toBeDefined();
  });

  test("comes with a light that blinks until it is stopped, or for 24 seconds", async () => {
    const app = await edit("Attic");
    await app.tap("Blink node light");
    await app.sees("Stop blinking");
    expect(blinking(app)).toBe(idOf(app, "Attic"));
    await app.tap("Stop blinking");
    // The short limit separates a stop caused by the tap from one caused by the timer.
    await app.until(() => blinking(app) === null, 1);
    await app.tap("Blink node light");
    // At 23 seconds the light must still blink. The 3 seconds allowed next reach past the 24 at
    // which it should end.
    await app.wait(23);
    expect(blinking(app)).not.toBeNull();
    await app.until("Blink node light", 3);
    expect(blinking(app)).toBeNull();
  });

  test("leaves no light blinking when the screen is left before the router's answer", async () => {
    const app = await edit("Attic");
    orders.answer(app.world, { action: "/nodes/setup/StartBlinkingNodeLed", delay: 3000 });
    await app.tap("Blink node light");
    await app.back();
    // The router has started blinking although its answer is still under way. Leaving the screen
    // must therefore lead to a stop even when the answer comes later.
    expect(blinking(app)).not.toBeNull();
    await app.until(() => blinking(app) === null, 5);
  });

  test("leaves no light blinking when the router's answer is lost", async () => {
    const app = await edit("Attic");
    // With each answer lost the app never learns that the light started, yet the light has to be
    // off in the end.
    orders.answer(app.world, { action: "/nodes/setup/StartBlinkingNodeLed", cut: "answer", times: "always" });
    await app.tap("Blink node light");
    await app.wait(60);
    await app.sees("Blink node light");
    expect(blinking(app)).toBeNull();
  });

  test("has no light to blink while the node is offline", async () => {
    const app = await edit("Cellar");
    await app.seesNo("Blink node light");
  });
});

describe("the nodes' lights", () => {
  test("have three modes, and one that was not saved is forgotten", async () => {
    const app = await start("nodeSettings");
    // Takes the newest LED request in the log, so each round of the loop below compares its own
    // write and not an earlier one.
    const lastWrite = () => app.world.log.entries.findLast(({ what }) => what.includes("SetLed"))?.detail;
    await app.tap("Node Light");
    // Always off is sent as a night mode that lasts from 0 to 24, and always on as no night mode
    // at all. Night mode comes last because the steps after the loop expect it to be the stored
    // one.
    for (const [mode, request] of [
      ["Always off", { Enable: true, StartingTime: 0, EndingTime: 24 }],
      ["Always on", { Enable: false }],
      ["Night mode", { Enable: true, StartingTime: 20, EndingTime: 8 }],
    ] as const) {
      await app.tap(mode);
      await app.tap("Save");
      await app.wait(1);
      await app.sees("Node light setting changed");
      expect(lastWrite()).toEqual(request);
    }
    // Chosen but not saved. The row must go back to the stored mode, where dark from 20 to 8 reads
    // as on from 8AM to 8PM.
    await app.tap("Always off");
    await app.back();
    await app.sees(/Node Light\s+On 8AM - 8PM/);
    await app.tap("Node Light");
    await app.sees("Always on");
    expect(app.texts('[aria-checked="true"]')).toEqual(["On 8AM - 8PM (Night mode)"]);
  });

  test("have a night switch on older routers, which goes back after a refusal", async () => {
    const app = await start("nodeSettings", { scene: [] });
    await app.tap("Node Light");
    await app.toggle("Night mode");
    await app.until(() => app.world.router.settings.leds.Enable, 2);
    await app.wait(1);
    // Given only after the first switch has reached the router, so that the refusal meets the
    // second one.
    orders.answer(app.world, { action: "/routerleds/SetLedNightModeSetting", result: "ErrorBusy" });
    await app.toggle("Night mode");
    await app.until("Your data has not been saved.");
    // The refused change was to switch off, so the switch has to return to on, in line with the
    // router.
    expect(await app.isOn("Night mode")).toBe(true);
  });

  test("without a setting have only the guide, for both product lines in a mixed home", async () => {
    // The added node has another model number than the rest of the home, so that the guide has to
    // cover both lines.
    const arrange = ({ router }: World) =>
      router.devices.addNode({ name: "Shed", modelNumber: "TR410", serialNumber: "47A1C0003003" });
    const app = await start("nodeSettings", { scene: "noOptionalService", arrange });
    await app.tap("Node Light");
    await app.sees("Ardent Mesh");
    await app.sees("Lumora Mesh");
  });
});

describe("the arrangement", () => {
  const write = "/nodes/ardentmesh/SetNetworkTopologyConfiguration";

  async function move(child: string, parent: string) {
    const app = await start("nodeArrangement");
    await app.wait(2);
    await app.tap("Custom");
    // The pattern is tied to the start because a row reads "child ⟶ parent". Without that, Kitchen
    // would also match the row of Boathouse.
    await app.tap(new RegExp(`^${child}`));
    await app.until(() => app.all(".sheet .action").length > 0);
    const offered = app.texts(".sheet .action");
    expect(offered).toHaveLength(7);
    // A node cannot be its own parent, and the offline Cellar cannot take on children.
    expect(offered).not.toContain(child);
    expect(offered).not.toContain("Cellar");
    await app.tap(parent);
    return app;
  }
  // Reads the link from the simulated router and not from the screen, so it shows what the mesh
  // really took over.
  const parentOf = (app: App, name: string) =>
    app.world.router.devices.find(name)?.connections[0]?.parentDeviceID;

  test("is saved once the mesh has taken it, also through lost polls", async () => {
    const app = await move("Boathouse", "Garage");
    // Two lost answers to the status poll must not count as a failed arrangement.
    orders.answer(app.world, {
      action: "/nodes/ardentmesh/GetTopologyConfigurationStatus",
      cut: "answer",
      times: 2,
    });
    await app.tap("Save");
    await app.tap("Continue");
    await app.until("Node settings saved");
    expect(parentOf(app, "Boathouse")).toBe(idOf(app, "Garage"));
    // Attic was not moved and has to keep its parent, so saving one move must not disturb the
    // others.
    expect(parentOf(app, "Attic")).toBe(idOf(app, "Office"));
  });

  test("stays as it is after a tap beside the list of parents", async () => {
    const app = await move("Boathouse", "Garage");
    await app.tap("Attic");
    await app.sees("Cancel");
    // The click goes to the sheet element itself and not to one of its actions, which stands for a
    // tap beside the list.
    app.all(".sheet")[0]?.click();
    await app.seesNo("Cancel");
    await app.sees(/Attic\s+⟶\s+Office/);
  });

  test("with a loop is not sent", async () => {
    // Boathouse already connects through Kitchen, so putting Kitchen under Boathouse closes a
    // circle that no longer reaches the parent node.
    const app = await move("Kitchen", "Boathouse");
    await app.tap("Save");
    await app.sees("The custom topology has a loop, please check again");
    expect(app.world.log.count(write)).toBe(0);
  });

  test.each<[string, (world: World) => void]>([
    ["is refused", (world) => orders.answer(world, { action: write, result: "ErrorBusy" })],
    ["fails", (world) => orders.arrangementGoes(world, { ending: "fails" })],
    ["runs out of time", (world) => orders.arrangementGoes(world, { ending: "timesOut" })],
    [
      "is never confirmed",
      (world) =>
        orders.answer(world, {
          action: "/nodes/ardentmesh/GetTopologyConfigurationStatus",
          silent: true,
          times: "always",
        }),
    ],
  ])("that %s says so, and keeps the choice", async (_, arrange) => {
    const app = await move("Boathouse", "Garage");
    // The ending is arranged after the choice and before saving, so it affects this attempt alone.
    arrange(app.world);
    await app.tap("Save");
    await app.tap("Continue");
    // The long limit is for the endings in which no refusal comes and the app has to run out of
    // patience by itself.
    await app.until("Error - Node settings not saved", 220);
    await app.sees(/Boathouse\s+⟶\s+Garage/);
  });
});
