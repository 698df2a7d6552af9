import { describe, expect, it } from "vitest";
import { orders } from "../../../../simulator/orders";
import type { StartOptions } from "../../../../testing/arrange";
import { settingsScreen } from "../../../../testing/settingsScreen";
import { type App, startApp } from "../../../../testing/startApp";

let app: App;
let screen: ReturnType<typeof settingsScreen>;

async function openList(options?: StartOptions) {
  await start(options);
  await app.wait(2);
  await app.open("vantrel_devicelist");
  await app.wait(1);
}

async function start(options?: StartOptions) {
  app = await startApp({ signedIn: "local", ...options });
  screen = settingsScreen(app);
}

const loadDevicelist = async () => (await import("../../../extensions/models/devicelist")).devicelist;
const texts = (selector: string) => app.texts(`.page :is(${selector})`);

async function openDevice(name: string) {
  await openList();
  await screen.tap(".device", name);
}

const input = () => screen.page().querySelector<HTMLInputElement>(".field input");

async function type(text: string) {
  if (!input()) await screen.tap(".field .open");
  const field = input()!;
  field.value = text;
  field.dispatchEvent(new Event("input", { bubbles: true }));
  field.blur();
  await app.wait(0.1);
}

const entry = (name: string) => app.world.router.devices.find(name);
const chosen = (name: string) => entry(name)?.properties.map(({ value }) => value);
const reservations = () => app.world.router.settings.lan.dhcpSettings.reservations;
const icon = () => screen.page().querySelector(".picture path")?.getAttribute("d");
const dialogText = () => app.texts("dialog")[0];

describe("the open list", () => {
  it("has a device that has no address yet, and cannot reserve one", async () => {
    await openList({
      arrange({ router: { devices } }) {
        const printer = devices.find("Printer");
        for (const connection of printer?.connections ?? []) delete connection.ipAddress;
      },
    });
    await app.tap("Printer");
    await app.sees("IP Address");
    await app.seesNo("Reserve DHCP");
  });

  it("follows who comes, goes and changes the name, row by row", async () => {
    await openList();
    const rows = () =>
      new Map(
        texts(".online .title").map((name, at) => [
          name,
          screen.page().querySelectorAll(".online .device")[at],
        ]),
      );
    const before = rows();
    const vacuum = before.get("Vacuum") as HTMLElement;
    vacuum.focus();

    orders.deviceJoins(app.world, { name: "A new watch", kind: "smart-watch" });
    orders.deviceRenames(app.world, { name: "Vacuum", to: "Dusty" });
    orders.deviceLeaves(app.world, { name: "Printer" });
    await app.wait(125);

    const after = rows();
    expect([...after.keys()].slice(0, 3)).toEqual(["A new watch", "Air monitor", "Dusty"]);
    expect(after.has("Printer")).toBe(false);
    expect(after.get("Dusty")).toBe(vacuum);
    expect(after.get("Thermostat")).toBe(before.get("Thermostat"));
    expect(document.activeElement).toBe(vacuum);
    expect(texts("h2, .offline")).toEqual(["Connected Devices (12)", "Offline Devices (4)"]);
  });

  it("has a device that the router has not given an address yet, and no address to reserve", async () => {
    await openList({
      arrange({ router, staging }) {
        const list = router.devices.list();
        const phone = list.devices.find(({ friendlyName }) => friendlyName === "Maya's phone")!;
        phone.connections = phone.knownInterfaces.map(({ macAddress }) => ({ macAddress }));
        staging.add("/devicelist/GetDevices", { result: "OK", output: list, times: "always" });
      },
    });
    await screen.tap(".device", "Maya's phone");
    await app.sees("MAC Address");
    await app.seesNo("Reserve DHCP");
  });

  it("asks while nothing is known, and counts what it then hears", async () => {
    await start();
    await app.wait(5);
    const { deviceCollection } = await loadDevicelist();
    deviceCollection.reset([]);
    deviceCollection.isFirstFetchDone = false;
    app.world.staging.add("/devicelist/GetDevices", { silent: true });
    await app.open("vantrel_devicelist");
    expect(texts(".waiting, h2")).toEqual(["Asking the router…"]);
    await app.wait(40);
    expect(texts(".waiting, h2")).toEqual(["Connected Devices (12)"]);
  });

  it.each<[string, string, StartOptions]>([
    ["Harbour Home (2.4GHz)", "Connected via Ethernet", { scene: ["plainRouter", "listWithoutWifi"] }],
    ["Living room (2.4GHz)", "Living room (Ethernet)", { scene: "listWithoutWifi" }],
  ])("tells Wi-Fi from a cable where only the connections do: %s, %s", async (wifi, cable, options) => {
    await openList(options);
    const line = (name: string) => texts(".device").find((row) => row.startsWith(name));
    expect(line("Game console")).toBe(`Game console ${cable}`);
    expect(line("Vacuum")).toBe(`Vacuum ${wifi}`);
    // Until the list says that it is gone
    orders.deviceLeaves(app.world, { name: "Vacuum" });
    await app.wait(25);
    expect(line("Vacuum")).toBe(`Vacuum ${wifi}`);
    // By cable now, with the address that it had on Wi-Fi
    for (const connection of entry("Thermostat")?.connections ?? []) {
      delete connection.wireless;
      delete connection.interfaceType;
    }
    await app.wait(120);
    expect(line("Thermostat")).toBe(`Thermostat ${cable}`);
  });

  it("has a place for guests while there are any", async () => {
    await openList({
      arrange({ router }) {
        router.settings.guestNetwork.isGuestNetworkEnabled = true;
        router.devices.add({ name: "Visitor", kind: "smartphone", isGuest: true });
      },
    });
    expect(texts("h2")).toEqual(["Connected Devices (12)", "Connected Guest Devices (1)"]);
    await screen.tap(".guest .device");
    expect(texts(".card")[1]).toContain("Harbour Guest (5GHz)");
    expect(texts(".save, .changeIcon, .link, .open")).toEqual([]);
    expect(texts(".card")[0]).toBe("Visitor");
  });

  it("names the guest network also where the first of two 5 GHz radios is numbered", async () => {
    await openList({
      scene: ["plainRouter", "triBand"],
      arrange({ router: { settings, devices } }) {
        for (const { radios } of [settings.radios, settings.guestNetwork])
          radios[1]!.radioID = "RADIO_5GHz_1";
        settings.guestNetwork.isGuestNetworkEnabled = true;
        devices.add({ name: "Visitor", kind: "smartphone", isGuest: true });
      },
    });
    expect(texts(".device").find((row) => row.includes("Visitor"))).toContain("Harbour Guest (5GHz)");
  });

  it("knows a guest that has left, also after a restart", async () => {
    await openList({
      scene: "plainRouter",
      arrange({ router }) {
        router.settings.guestNetwork.isGuestNetworkEnabled = true;
        router.devices.add({ name: "Visitor", kind: "smartphone", isGuest: true });
      },
    });
    orders.deviceLeaves(app.world, { name: "Visitor" });
    for (const isRestarted of [false, true]) {
      await app.open("vantrel_homescreen");
      if (isRestarted) await app.restart();
      await app.wait(130);
      await app.open("vantrel_devicelist/offline");
      await app.wait(1);
      expect(texts("h2")).toEqual(["Offline Devices (4)", "Offline Guest Devices (1)"]);
    }
    await app.open("vantrel_parental_controls/deviceList");
    await app.sees("Vacuum");
    await app.seesNo("Visitor");
  });

  it("polls the nodes' connections only while it is shown", async () => {
    await openList();
    (await loadDevicelist()).holdPolling();
    const question = "/nodes/networkconnections/GetNodesWirelessNetworkConnections";
    const asked = async () => {
      app.world.log.clear();
      await app.wait(61);
      return app.asked().filter((action) => action === question).length;
    };
    expect(await asked()).toBeGreaterThanOrEqual(3);
    await app.open("vantrel_devicelist/helpInfo");
    expect(await asked()).toBe(0);

    // Left before the router has answered
    app.world.staging.add("/devicelist/GetDevices", { delay: 5000 });
    await app.back();
    await app.open("vantrel_devicelist/helpInfo");
    await app.wait(10);
    expect(await asked()).toBe(0);
  });

  it("leads back to where the user came from once, then home", async () => {
    await openList({ signedIn: "cloud", scene: "motionQuiet" });
    await app.open("vantrel_monitoring/manageDevices");
    await app.open("vantrel_devicelist", { isComingFromMotionManageDevices: true });
    await app.back();
    expect(app.path).toBe("vantrel_monitoring/manageDevices");
    await app.open("vantrel_devicelist");
    await app.back();
    expect(app.path).toBe("vantrel_homescreen");
  });

  it("reads anew when asked to, once for two taps", async () => {
    await openList();
    app.world.log.clear();
    screen.page().querySelector<HTMLElement>(".refreshBtn")?.click();
    await app.wait(0.1);
    await screen.tap(".refreshBtn");
    expect(app.asked().filter((action) => action === "/devicelist/GetDevices")).toHaveLength(1);
  });

  it("tells once that a refresh fails, however often it repeats it", async () => {
    await openList();
    orders.answer(app.world, { action: "/devicelist/GetDevices", result: "_ErrorUnexpected", times: 3 });
    const before = app.world.log.count("/devicelist/GetDevices");
    await app.tap("Refresh");
    await app.sees("An unexpected error has occurred");
    await app.back();
    await app.until(() => app.world.log.count("/devicelist/GetDevices") === before + 4);
    expect(app.all("dialog")).toEqual([]);
  });

  it("tells of a failure again when the user asks again", async () => {
    await openList();
    orders.answer(app.world, { action: "/devicelist/GetDevices", result: "_ErrorUnexpected", times: 3 });
    for (let taps = 0; taps < 2; taps++) {
      await app.tap("Refresh");
      await app.sees("An unexpected error has occurred");
      await app.back();
      await app.wait(1);
    }
  });
});

describe("a device", () => {
  it("keeps a new name on the way to the icons, and is saved with both", async () => {
    await openDevice("Leo's tablet");
    const old = icon();
    await type("Zoe's <b>telly</b>");
    await screen.tap(".changeIcon");
    await screen.tap("[data-icon=generic-robot]");
    await screen.tap(".changeIcon");
    await screen.tap("[data-icon=tv-hdtv]");
    expect(texts(".field .value, h1")).toEqual(["Leo's tablet", "Zoe's <b>telly</b>"]);
    expect(icon()).not.toBe(old);

    await screen.tap(".cancel");
    expect(texts(".field .value")).toEqual(["Leo's tablet"]);
    expect(icon()).toBe(old);

    await type("Zoe's <b>telly</b>");
    await screen.tap(".changeIcon");
    await screen.tap("[data-icon=tv-hdtv]");
    app.world.staging.add("/devicelist/GetDevices", { delay: 9000 });
    await screen.tap(".save");
    expect(texts(".herald")).toEqual(["Saved"]);
    expect(chosen("Zoe's <b>telly</b>")).toEqual(["Zoe's <b>telly</b>", "tv-hdtv"]);
    await app.back();
    // In its new place before the router has told its list
    expect(texts(".online .title").at(-1)).toBe("Zoe's <b>telly</b>");
  });

  it("gives nothing unsaved to the next one", async () => {
    await openDevice("Leo's tablet");
    await type("Nobody's tablet");
    await screen.tap(".changeIcon");
    await app.open("vantrel_devicelist");
    await screen.tap(".device", "Printer");
    expect(texts("h1, .save")).toEqual(["Printer", "Save"]);
    expect(screen.page().querySelector<HTMLButtonElement>(".save")?.disabled).toBe(true);
    await app.back();
    expect(texts(".title")).toContain("Leo's tablet");
  });

  it("has nothing to save when its own icon is chosen, or none", async () => {
    await openDevice("Printer");
    await screen.tap(".changeIcon");
    await screen.tap("[data-icon=printer-inkjet]");
    expect(texts(".cancel")).toEqual([]);
    await screen.tap(".changeIcon");
    await app.back();
    expect([app.path, ...texts(".cancel")]).toEqual(["vantrel_devicelist/detail"]);
    // Nor after a change that was taken back
    await type("The printer");
    await screen.tap(".cancel");
    await screen.tap(".changeIcon");
    await app.back();
    expect(texts(".cancel")).toEqual([]);
  });

  it.each(["", " Printer"])("refuses the name %j and keeps it in the form", async (name) => {
    await openDevice("Printer");
    await type(name);
    await screen.tap(".save");
    expect(texts(".field .error")[0]).not.toBe("");
    expect(input()?.value).toBe(name);
    expect(chosen("Printer")).toEqual([]);
  });

  it("shows what suits it", async () => {
    await openList();
    const { deviceCollection } = await loadDevicelist();
    const show = async (name: string) => {
      const model = deviceCollection.find((device) => device.get("deviceName") === name);
      await app.open("vantrel_devicelist");
      await app.open("vantrel_devicelist/detail", { model });
      return texts(".row, h2, .changeIcon");
    };
    expect((await show("Printer")).slice(1, 3)).toEqual(["Harbour Home (2.4GHz)", "Office"]);
    expect(await show("Living room")).toEqual(["Device Details", "Manufacturer Vantrel", "Model QX300"]);
    expect(await show("Old phone")).toEqual([
      "Change Icon",
      "Offline",
      "Priority By Device Off",
      "Parental Controls Off",
      expect.stringContaining("MAC Address 02:"),
      "Device Details",
      "Operating System Android 9",
    ]);
  });

  it("leads to what other screens have set for it", async () => {
    await openDevice("Printer");
    const { qosSettingsModel } = await import("../../../extensions/models/qos");
    const { parentalControlSettings } = await import("../../../extensions/models/parentalControls");
    const model = (await loadDevicelist()).deviceCollection.find(
      (device) => device.get("deviceName") === "Printer",
    )!;
    const settings = async () => {
      model.secondaryInit();
      await app.back();
      await screen.tap(".device", "Printer");
      const isDisabled = screen.page().querySelector<HTMLButtonElement>(".parentalControls")?.disabled;
      return [...texts(".priority, .parentalControls"), isDisabled];
    };
    expect(await settings()).toEqual(["Priority By Device Off", "Parental Controls Off", false]);

    const rule = {
      macAddress: model.get("macAddress"),
      priority: "High",
      trafficType: "Video",
      description: "",
    };
    qosSettingsModel.set({ isQoSEnabled: false, deviceRules: [rule] });
    parentalControlSettings.set("maxRules", 0);
    expect(await settings()).toEqual(["Priority By Device Off", "Parental Controls Off", true]);
    qosSettingsModel.set("isQoSEnabled", true);
    expect(await settings()).toEqual(["Priority By Device On", "Parental Controls Off", true]);

    await type("Unsaved");
    await screen.tap(".priority");
    expect([app.path, model.get("deviceName")]).toEqual(["vantrel_prioritization", "Printer"]);
  });

  it("offers no priority where the router knows none", async () => {
    await openList({ scene: "noOptionalService" });
    await app.tap("Printer");
    await app.sees("Parental Controls");
    await app.seesNo("Priority By Device");
  });

  it("stops the polling of the list while it is shown", async () => {
    await openDevice("Printer");
    await type("The printer");
    await screen.tap(".save");
    app.world.log.clear();
    await app.wait(300);
    expect(app.asked()).not.toContain("/devicelist/GetDevices");
    await app.back();
    app.world.log.clear();
    await app.wait(125);
    expect(app.asked()).toContain("/devicelist/GetDevices");
  });
});

describe("an address", () => {
  /** The router is away for a while, then the spinner says so for five seconds. */
  async function done(title: string) {
    for (let seconds = 0; seconds < 60 && dialogText() !== title; seconds++) await app.wait(1);
    expect(dialogText()).toBe(title);
    await app.wait(6);
    expect(dialogText()).toBeUndefined();
  }

  it("is reserved, changed and released", async () => {
    await openDevice("Printer");
    await screen.tap(".reserve");
    expect(dialogText()).toBe("Reserving This could take up to a minute");
    await done("Reserved");
    expect(reservations()).toMatchObject([{ ipAddress: "192.168.1.18", description: "Printer" }]);
    expect(texts(".link")).toEqual(["Reserved IP"]);

    await screen.tap(".reserved");
    await type("192.168");
    expect(input()?.value).toBe("192.168.");
    await type("192.168.1.300");
    await screen.tap(".save");
    expect(texts(".field .error")[0]).not.toBe("");
    await type("192.168.1.77");
    await screen.tap(".save");
    await done("Reserved");
    expect(reservations()).toMatchObject([{ ipAddress: "192.168.1.77" }]);
    expect(app.path).toBe("vantrel_devicelist/detail");
    expect(texts(".pending, .link")).toEqual([expect.stringContaining("may take some time"), "Undo"]);

    await screen.tap(".undo");
    await done("Removed");
    expect(reservations()).toEqual([]);
    expect(texts(".link")).toEqual(["Reserve DHCP"]);
  });

  it("that was kept for a device is free for its successor once the router lists it no more", async () => {
    await openDevice("Printer");
    const macAddress = entry("Vacuum")?.knownInterfaces[0]?.macAddress ?? "";
    reservations().push({ ipAddress: "192.168.1.77", description: "Vacuum", macAddress });
    await screen.tap(".reserve");
    await done("Reserved");
    await screen.tap(".reserved");
    await type("192.168.1.77");
    await screen.tap(".save");
    await app.until("A reservation already exists for a device with this IP or MAC address.");
    await app.tap("OK");
    expect(reservations()).toHaveLength(2);

    orders.deviceLeaves(app.world, { name: "Vacuum" });
    app.world.router.devices.deleteOffline();
    await screen.tap(".save");
    await done("Reserved");
    expect(reservations()).toMatchObject([{ ipAddress: "192.168.1.77", description: "Printer" }]);
  });

  it("stays reserved when the local network is saved before its read is answered", async () => {
    await openDevice("Printer");
    await screen.tap(".reserve");
    await done("Reserved");
    app.world.staging.add("/router/GetLANSettings", { delay: 9000 });
    await app.open("vantrel_local_network_settings");
    await app.type("Client lease time", "777");
    await app.tap("Save");
    await app.tap("Continue");
    await app.until("Settings successfully saved", 100);
    expect(app.world.router.settings.lan.dhcpSettings.leaseMinutes).toBe(777);
    expect(reservations()).toHaveLength(1);
  });

  it.each([
    ["ErrorReservationsOverlap", "A reservation already exists for a device with this IP or MAC address."],
    ["ErrorReservationDescriptionInvalid", "The reservation did not complete successfully."],
    ["ErrorReservationDescriptionTooLong", "The reservation did not complete successfully."],
  ])("that the router refuses with %s leaves everything as it was", async (result, message) => {
    await openDevice("Printer");
    app.world.staging.add("/router/SetLANSettings", { result });
    await screen.tap(".reserve");
    expect(dialogText()).toContain(message);
    expect(texts(".link")).toEqual(["Reserve DHCP"]);
  });

  it("that was cut off is told of when the router is back", async () => {
    await openDevice("Printer");
    const comeBack = async () => {
      app.sandbox.globalEvent.emit("connectivity:clear");
      await app.wait(0.1);
      return texts(".failMsg");
    };
    expect(await comeBack()).toEqual([]);
    app.world.staging.add("/router/SetLANSettings", { cut: "request", times: "always" });
    await screen.tap(".reserve");
    await app.wait(60);
    expect(texts(".link")).toEqual(["Reserve DHCP"]);
    expect(await comeBack()).toEqual(["Your data has not been saved. Please try again."]);
  });
});

describe("offline devices", () => {
  const clear = "/devicelist/DeleteOfflineDevices";
  const requests = () =>
    app.world.log.entries.filter(({ what }) => what === clear).map(({ detail }) => detail);

  async function openOffline() {
    await openList();
    await screen.tap("[data-view$=offline]");
    await screen.tap(".edit");
  }

  it("go one by one", async () => {
    await openOffline();
    await screen.tap(".device", "Old phone");
    await screen.tap(".device", "Holiday");
    await screen.tap(".device", "Old phone");
    expect(texts(".clear, [aria-checked=true]")).toEqual(["Clear", "Holiday projector"]);
    const deviceIDs = [entry("Holiday projector")?.deviceID];
    await screen.tap(".clear");
    expect(requests()).toEqual([{ deviceIDs }]);
    expect(texts("h2, .title, .edit")).toEqual([
      "Edit",
      "Offline Devices (2)",
      "Grandma's e-reader",
      "Old phone",
    ]);
    await app.back();
    expect(texts(".offline")).toEqual(["Offline Devices (2)"]);
  });

  it("stay unless chosen, also when a chosen one comes back", async () => {
    await openOffline();
    await screen.tap(".device", "Old phone");
    await screen.tap(".device", "Holiday");
    orders.deviceJoins(app.world, { name: "Old phone" });
    await app.finish((await loadDevicelist()).deviceCollection.fetch());
    await app.wait(1);
    await screen.tap(".clear");
    expect(requests()).toEqual([{ deviceIDs: [expect.any(String)] }]);
    expect(texts("h2, .title")).toEqual(["Offline Devices (1)", "Grandma's e-reader"]);
  });

  it("go all at once when the user is sure", async () => {
    await openOffline();
    for (const name of ["Old", "Holiday", "Grandma"]) await screen.tap(".device", name);
    await screen.tap(".clear", "Clear All");
    await screen.tap(".cancel");
    expect([requests(), texts("h2")]).toEqual([[], ["Offline Devices (3)"]]);
    await screen.tap(".clear", "Clear All");
    await screen.tap(".confirm");
    expect(requests()).toEqual([undefined]);
    expect(texts("h2, .title")).toEqual(["Offline Devices (0)"]);
    expect(screen.page().querySelector<HTMLButtonElement>(".edit")?.disabled).toBe(true);
  });

  it("cannot be kept any more once the router was asked to remove them", async () => {
    await openOffline();
    await screen.tap(".device", "Old phone");
    app.world.staging.add(clear, { delay: 5000 });
    await screen.tap(".clear");
    expect(screen.page().querySelector<HTMLButtonElement>(".cancel")?.disabled).toBe(true);
    await app.wait(6);
    expect(texts("h2, .cancel")).toEqual(["Offline Devices (2)"]);
  });

  it("that were removed late leave alone what was chosen on the next visit", async () => {
    await openOffline();
    await screen.tap(".device", "Old phone");
    app.world.staging.add(clear, { delay: 5000 });
    await screen.tap(".clear");
    await app.back();
    await screen.tap("[data-view$=offline]");
    await screen.tap(".edit");
    await screen.tap(".device", "Holiday");
    await app.wait(6);
    expect(texts("h2, [aria-checked=true]")).toEqual(["Offline Devices (2)", "Holiday projector"]);
  });

  it("leave the list also when another phone has removed them before", async () => {
    await openOffline();
    app.world.router.devices.deleteOffline([entry("Old phone")?.deviceID ?? ""]);
    await screen.tap(".device", "Old phone");
    await screen.tap(".clear");
    expect(texts("h2, .title")).toEqual(["Offline Devices (2)", "Grandma's e-reader", "Holiday projector"]);
  });

  it("go also when the router does not say which", async () => {
    await openOffline();
    app.world.staging.add(clear, { result: "OK", output: {} });
    await screen.tap(".clear");
    await screen.tap(".confirm");
    expect(texts("h2, .failMsg")).toEqual(["Offline Devices (0)"]);
  });

  it("stay, and stay chosen, when the router refuses", async () => {
    await openOffline();
    await screen.tap(".device", "Old phone");
    app.world.staging.add(clear, { result: "_ErrorUnexpected" });
    await screen.tap(".clear");
    expect(texts(".failMsg")).toEqual(["Your data has not been saved. Please try again."]);
    expect(texts("[aria-checked=true]")).toEqual(["Old phone"]);
    await app.back();
    await screen.tap("[data-view$=offline]");
    expect(texts("[aria-checked]")).toEqual([]);
  });
});
