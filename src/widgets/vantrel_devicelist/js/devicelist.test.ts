import { afterEach, describe, expect, it, vi } from "vitest";
import { orders } from "../../../../simulator/orders";
import type { SceneName } from "../../../../simulator/scenes";
import { type ShownWidgets, shownWidgets } from "../../../../simulator/shownWidgets";
import { PageBaseView } from "../../../extensions/views/pageBaseView";

// The first test also loads the app.
vi.setConfig({ testTimeout: 30_000 });

let app: ShownWidgets;
afterEach(() => {
  app.end();
});

const elsewhere = (view: string) => async () => ({
  default: {
    viewList: { defaultView: "", views: { [view]: { View: PageBaseView, viewType: "page" as const } } },
  },
});

async function openList(scene?: SceneName, arrange = () => {}) {
  await start(scene);
  arrange();
  void app.devicelist.init();
  await app.rest(2);
  await app.open("vantrel_devicelist");
}

async function start(scene?: SceneName) {
  app = await shownWidgets(
    {
      "vantrel_devicelist/main.ts": () => import("../main"),
      "vantrel_homescreen/main.ts": elsewhere(""),
      "vantrel_monitoring/main.ts": elsewhere("manageDevices"),
      "vantrel_prioritization/main.ts": elsewhere(""),
    },
    scene,
  );
}

async function openDevice(name: string) {
  await openList();
  await app.tap(".device", name);
}

const input = () => app.page().querySelector<HTMLInputElement>(".field input");

async function type(text: string) {
  if (!input()) await app.tap(".field .open");
  const field = input()!;
  field.value = text;
  field.dispatchEvent(new Event("input", { bubbles: true }));
  field.blur();
  await app.rest(0);
}

const entry = (name: string) => app.world.router.devices.find(name);
const chosen = (name: string) => entry(name)?.properties.map(({ value }) => value);
const reservations = () => app.settings().lan.dhcpSettings.reservations;
const icon = () => app.page().querySelector(".picture path")?.getAttribute("d");
const dialogText = () => document.querySelector("dialog")?.textContent?.replace(/\s+/g, " ").trim();

describe("the open list", () => {
  it("follows who comes, goes and changes the name, row by row", async () => {
    await openList();
    const rows = () =>
      new Map(
        app
          .texts(".online .title")
          .map((name, at) => [name, app.page().querySelectorAll(".online .device")[at]]),
      );
    const before = rows();
    const vacuum = before.get("Vacuum") as HTMLElement;
    vacuum.focus();

    orders.deviceJoins(app.world, { name: "A new watch", kind: "smart-watch" });
    orders.deviceRenames(app.world, { name: "Vacuum", to: "Dusty" });
    orders.deviceLeaves(app.world, { name: "Printer" });
    await app.rest(125);

    const after = rows();
    expect([...after.keys()].slice(0, 3)).toEqual(["<img src=x onerror=alert(1)>", "A new watch", "Dusty"]);
    expect(after.has("Printer")).toBe(false);
    expect(after.get("Dusty")).toBe(vacuum);
    expect(after.get("Thermostat")).toBe(before.get("Thermostat"));
    expect(document.activeElement).toBe(vacuum);
    expect(app.texts("h2, .offline")).toEqual(["Connected Devices (12)", "Offline Devices (4)"]);
  });

  it("asks while nothing is known, and counts what it then hears", async () => {
    await start("devicesNeverAnswer");
    await app.open("vantrel_devicelist");
    expect(app.texts(".waiting, h2")).toEqual(["Asking the router…"]);
    await app.rest(40);
    expect(app.texts(".waiting, h2")).toEqual(["Connected Devices (12)"]);
  });

  it("has a place for guests while there are any", async () => {
    await openList(undefined, () => {
      app.settings().guestNetwork.isGuestNetworkEnabled = true;
      app.world.router.devices.add({ name: "Visitor", kind: "smartphone", isGuest: true });
    });
    expect(app.texts("h2")).toEqual(["Connected Devices (12)", "Connected Guest Devices (1)"]);
    const { guestNetworksCollection } = await import("../../../extensions/models/guestNetwork");
    void guestNetworksCollection.init();
    await app.rest();
    await app.tap(".guest .device");
    expect(app.texts(".card")[1]).toContain("Harbour Guest (5GHz)");
    expect(app.texts(".save, .changeIcon, .link, .open")).toEqual([]);
    expect(app.texts(".card")[0]).toBe("Visitor");
  });

  it("asks who hangs on which node only while it is shown", async () => {
    await openList();
    app.devicelist.holdPolling();
    const question = "/nodes/networkconnections/GetNodesWirelessNetworkConnections";
    const asked = async () => {
      app.world.log.clear();
      await app.rest(61);
      return app.asked().filter((action) => action === question).length;
    };
    expect(await asked()).toBeGreaterThanOrEqual(3);
    await app.open("vantrel_devicelist/helpInfo");
    expect(await asked()).toBe(0);

    // Left before the router has answered
    app.world.staging.add("/devicelist/GetDevices", { delay: 5000 });
    await app.pressBack();
    await app.open("vantrel_devicelist/helpInfo");
    await app.rest(10);
    expect(await asked()).toBe(0);
  });

  it("leads back to where the user came from once, then home", async () => {
    await openList();
    await app.open("vantrel_monitoring/manageDevices");
    await app.open("vantrel_devicelist", { isComingFromMotionManageDevices: true });
    await app.pressBack();
    expect(app.shown.path).toBe("vantrel_monitoring/manageDevices");
    await app.open("vantrel_devicelist");
    await app.pressBack();
    expect(app.shown.path).toBe("vantrel_homescreen");
  });

  it("reads anew when asked to, once for two taps", async () => {
    await openList();
    app.world.log.clear();
    app.page().querySelector<HTMLElement>(".refreshBtn")?.click();
    await app.rest(0);
    await app.tap(".refreshBtn");
    expect(app.asked().filter((action) => action === "/devicelist/GetDevices")).toHaveLength(1);
  });
});

describe("a device", () => {
  it("keeps a new name on the way to the icons, and is saved with both", async () => {
    await openDevice("Leo's tablet");
    const old = icon();
    await type("Zoe's <b>telly</b>");
    await app.tap(".changeIcon");
    await app.tap("[data-icon=generic-robot]");
    await app.tap(".changeIcon");
    await app.tap("[data-icon=tv-hdtv]");
    expect(app.texts(".field .value, h1")).toEqual(["Zoe's <b>telly</b>", "Zoe's <b>telly</b>"]);
    expect(icon()).not.toBe(old);

    await app.tap(".cancel");
    expect(app.texts(".field .value")).toEqual(["Leo's tablet"]);
    expect(icon()).toBe(old);

    await type("Zoe's <b>telly</b>");
    await app.tap(".changeIcon");
    await app.tap("[data-icon=tv-hdtv]");
    app.world.staging.add("/devicelist/GetDevices", { delay: 9000 });
    await app.tap(".save");
    expect(app.texts(".herald")).toEqual(["Saved"]);
    expect(chosen("Zoe's <b>telly</b>")).toEqual(["Zoe's <b>telly</b>", "tv-hdtv"]);
    await app.pressBack();
    // In its new place before the router has told its list
    expect(app.texts(".online .title").at(-1)).toBe("Zoe's <b>telly</b>");
  });

  it("gives nothing unsaved to the next one", async () => {
    await openDevice("Leo's tablet");
    await type("Nobody's tablet");
    await app.tap(".changeIcon");
    await app.open("vantrel_devicelist");
    await app.tap(".device", "Printer");
    expect(app.texts("h1, .save")).toEqual(["Printer", "Save"]);
    expect(app.page().querySelector<HTMLButtonElement>(".save")?.disabled).toBe(true);
    await app.pressBack();
    expect(app.texts(".title")).toContain("Leo's tablet");
  });

  it("has nothing to save when its own icon is chosen, or none", async () => {
    await openDevice("Printer");
    await app.tap(".changeIcon");
    await app.tap("[data-icon=printer-inkjet]");
    expect(app.texts(".cancel")).toEqual([]);
    await app.tap(".changeIcon");
    await app.pressBack();
    expect([app.shown.path, ...app.texts(".cancel")]).toEqual(["vantrel_devicelist/detail"]);
    // Nor after a change that was taken back
    await type("The printer");
    await app.tap(".cancel");
    await app.tap(".changeIcon");
    await app.pressBack();
    expect(app.texts(".cancel")).toEqual([]);
  });

  it.each(["", " Printer"])("refuses the name %j and keeps it in the form", async (name) => {
    await openDevice("Printer");
    await type(name);
    await app.tap(".save");
    expect(app.texts(".field .error")[0]).not.toBe("");
    expect(input()?.value).toBe(name);
    expect(chosen("Printer")).toEqual([]);
  });

  it("shows what suits it", async () => {
    await openList();
    const { deviceCollection } = app.devicelist;
    const show = async (name: string) => {
      const model = deviceCollection.find((device) => device.get("deviceName") === name);
      await app.open("vantrel_devicelist");
      await app.open("vantrel_devicelist/detail", { model });
      return app.texts(".row, h2, .changeIcon");
    };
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
    const model = app.devicelist.deviceCollection.find((device) => device.get("deviceName") === "Printer")!;
    const settings = async () => {
      model.secondaryInit();
      await app.pressBack();
      await app.tap(".device", "Printer");
      const isDisabled = app.page().querySelector<HTMLButtonElement>(".parentalControls")?.disabled;
      return [...app.texts(".priority, .parentalControls"), isDisabled];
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
    await app.tap(".priority");
    expect([app.shown.path, model.get("deviceName")]).toEqual(["vantrel_prioritization", "Printer"]);
  });

  it("is not looked after by anybody else meanwhile", async () => {
    await openDevice("Printer");
    await type("The printer");
    await app.tap(".save");
    app.world.log.clear();
    await app.rest(300);
    expect(app.asked()).not.toContain("/devicelist/GetDevices");
    await app.pressBack();
    app.world.log.clear();
    await app.rest(125);
    expect(app.asked()).toContain("/devicelist/GetDevices");
  });
});

describe("an address", () => {
  /** The router is away for a while, then the spinner says so for five seconds. */
  async function done(title: string) {
    for (let seconds = 0; seconds < 60 && dialogText() !== title; seconds++) await app.rest();
    expect(dialogText()).toBe(title);
    await app.rest(6);
    expect(dialogText()).toBeUndefined();
  }

  it("is reserved, changed and released", async () => {
    await openDevice("Printer");
    await app.tap(".reserve");
    expect(dialogText()).toBe("ReservingThis could take up to a minute");
    await done("Reserved");
    expect(reservations()).toMatchObject([{ ipAddress: "192.168.1.18", description: "Printer" }]);
    expect(app.texts(".link")).toEqual(["Reserved IP"]);

    await app.tap(".reserved");
    await type("192.168");
    expect(input()?.value).toBe("192.168.");
    await type("192.168.1.300");
    await app.tap(".save");
    expect(app.texts(".field .error")[0]).not.toBe("");
    await type("192.168.1.77");
    await app.tap(".save");
    await done("Reserved");
    expect(reservations()).toMatchObject([{ ipAddress: "192.168.1.77" }]);
    expect(app.shown.path).toBe("vantrel_devicelist/detail");
    expect(app.texts(".pending, .link")).toEqual([expect.stringContaining("may take some time"), "Undo"]);

    await app.tap(".undo");
    await done("Removed");
    expect(reservations()).toEqual([]);
    expect(app.texts(".link")).toEqual(["Reserve DHCP"]);
  });

  it.each([
    ["ErrorReservationsOverlap", "A reservation already exists for a device with this IP or MAC address."],
    ["ErrorReservationDescriptionInvalid", "The reservation did not complete successfully."],
    ["ErrorReservationDescriptionTooLong", "The reservation did not complete successfully."],
  ])("that the router refuses with %s leaves everything as it was", async (result, message) => {
    await openDevice("Printer");
    app.world.staging.add("/router/SetLANSettings", { result });
    await app.tap(".reserve");
    expect(dialogText()).toContain(message);
    expect(app.texts(".link")).toEqual(["Reserve DHCP"]);
  });

  it("that was cut off is told of when the router is back", async () => {
    await openDevice("Printer");
    const comeBack = async () => {
      app.sandbox.globalEvent.emit("connectivity:clear");
      await app.rest(0);
      return app.texts(".failMsg");
    };
    expect(await comeBack()).toEqual([]);
    app.world.staging.add("/router/SetLANSettings", { cut: "request", times: "always" });
    await app.tap(".reserve");
    await app.rest(60);
    expect(app.texts(".link")).toEqual(["Reserve DHCP"]);
    expect(await comeBack()).toEqual(["Your data has not been saved. Please try again."]);
  });
});

describe("offline devices", () => {
  const clear = "/devicelist/DeleteOfflineDevices";
  const requests = () =>
    app.world.log.entries.filter(({ what }) => what === clear).map(({ detail }) => detail);

  async function openOffline() {
    await openList();
    await app.tap("[data-view$=offline]");
    await app.tap(".edit");
  }

  it("go one by one", async () => {
    await openOffline();
    await app.tap(".device", "Old phone");
    await app.tap(".device", "Holiday");
    await app.tap(".device", "Old phone");
    expect(app.texts(".clear, [aria-checked=true]")).toEqual(["Clear", "Holiday projector"]);
    const deviceIDs = [entry("Holiday projector")?.deviceID];
    await app.tap(".clear");
    expect(requests()).toEqual([{ deviceIDs }]);
    expect(app.texts("h2, .title, .edit")).toEqual([
      "Edit",
      "Offline Devices (2)",
      "Grandma's e-reader",
      "Old phone",
    ]);
    await app.pressBack();
    expect(app.texts(".offline")).toEqual(["Offline Devices (2)"]);
  });

  it("go all at once when the user is sure", async () => {
    await openOffline();
    for (const name of ["Old", "Holiday", "Grandma"]) await app.tap(".device", name);
    await app.tap(".clear", "Clear All");
    await app.tap(".cancel");
    expect([requests(), app.texts("h2")]).toEqual([[], ["Offline Devices (3)"]]);
    await app.tap(".clear", "Clear All");
    await app.tap(".confirm");
    expect(requests()).toEqual([undefined]);
    expect(app.texts("h2, .title")).toEqual(["Offline Devices (0)"]);
    expect(app.page().querySelector<HTMLButtonElement>(".edit")?.disabled).toBe(true);
  });

  it("go also when the router does not say which", async () => {
    await openOffline();
    app.world.staging.add(clear, { result: "OK", output: {} });
    await app.tap(".clear");
    await app.tap(".confirm");
    expect(app.texts("h2, .failMsg")).toEqual(["Offline Devices (0)"]);
  });

  it("stay, and stay chosen, when the router refuses", async () => {
    await openOffline();
    await app.tap(".device", "Old phone");
    app.world.staging.add(clear, { result: "_ErrorUnexpected" });
    await app.tap(".clear");
    expect(app.texts(".failMsg")).toEqual(["Your data has not been saved. Please try again."]);
    expect(app.texts("[aria-checked=true]")).toEqual(["Old phone"]);
    await app.pressBack();
    await app.tap("[data-view$=offline]");
    expect(app.texts("[aria-checked]")).toEqual([]);
  });
});
