import { describe, expect, it, vi } from "vitest";
import type { SceneName } from "../../../../simulator/scenes";
import { ended } from "../../../../testing/ended";
import { type SignedInModels, signedInModels } from "../../../../testing/signedInModels";

let home: SignedInModels;

const getDevices = "/devicelist/GetDevices";

async function signedIn(scene?: SceneName) {
  home = await signedInModels(scene);
  const { devicelist } = await import(".");
  const { vrexOverrides } = await import("../../vrexOverrides");
  const { deviceManager } = await import("../../../corvex-lib/device-manager");
  vrexOverrides.initialize({ sandbox: home.sandbox });
  const { devices } = home.world.router;
  const list = devicelist.deviceCollection;
  const record = (name: string) => {
    const found = list.find((device) => device.get("deviceName") === name);
    if (!found) throw new Error(`no device "${name}" in the list`);
    return found;
  };
  return { devicelist, deviceManager, devices, list, record };
}

/** Signed in, with the list as the app shows it after its first read. */
async function listed(scene?: SceneName) {
  const app = await signedIn(scene);
  await ended(app.devicelist.init());
  return app;
}

const names = (devices: Iterable<{ get(path: "deviceName"): string }>) =>
  Array.from(devices, (device) => device.get("deviceName"));

const reads = () => home.asked().filter((action) => action === getDevices).length;

const failureOf = (request: Promise<unknown>) =>
  ended(request).then(
    () => "none",
    (failure) => failure,
  );

describe("a poll", () => {
  it("adds, updates in place and removes, and tells it once", async () => {
    const { devicelist, devices, list, record } = await listed();
    const laptop = record("Maya's laptop");
    const synced = vi.fn();
    list.on("collectionSync", synced);

    devices.add({ name: "New camera", kind: "net-camera", band: "2.4GHz" });
    devices.setPresent("Maya's laptop", false);
    devices.deleteOffline([devices.find("Old phone")?.deviceID ?? ""]);
    await vi.advanceTimersByTimeAsync(125_000);

    expect(synced).toHaveBeenCalledTimes(1);
    expect(record("New camera").get("preferredConnection")?.wireless?.radioSSID).toBe("Harbour Home");
    expect(record("Maya's laptop")).toBe(laptop);
    expect(names(devicelist.sortedDevices.allOffline)).toEqual([
      "Grandma's e-reader",
      "Holiday projector",
      "Maya's laptop",
    ]);
  });

  it("that finds nothing new changes and stores nothing", async () => {
    const { list } = await listed();
    await vi.advanceTimersByTimeAsync(125_000);
    const stored = home.vrex.cache.data["/devicelist/allDevices"];
    const changed = vi.fn();
    for (const event of ["change", "reset", "sort", "update"]) list.on(event, changed);
    await vi.advanceTimersByTimeAsync(240_000);
    expect(changed).not.toHaveBeenCalled();
    expect(home.vrex.cache.data["/devicelist/allDevices"]).toBe(stored);
  });

  it("with an empty list leaves the devices, and those who follow them, alone", async () => {
    const { list } = await listed();
    const { length } = list;
    const synced = vi.fn();
    list.on("collectionSync", synced);
    home.world.staging.add(getDevices, { result: "OK", output: { revision: 0, devices: [] } });
    await vi.advanceTimersByTimeAsync(125_000);
    expect(reads()).toBe(2);
    expect(list).toHaveLength(length);
    expect(synced).not.toHaveBeenCalled();
  });

  it("waits while a form is edited, and comes two minutes after", async () => {
    await listed();
    const { globalEvent } = home.sandbox;
    globalEvent.emit("editing");
    await vi.advanceTimersByTimeAsync(300_000);
    expect(reads()).toBe(1);
    globalEvent.emit("editing:stop");
    await vi.advanceTimersByTimeAsync(119_000);
    expect(reads()).toBe(1);
    await vi.advanceTimersByTimeAsync(2000);
    expect(reads()).toBe(2);
  });
});

it("a name that is being typed stays while there is news of its device", async () => {
  const { devices, list, record } = await listed();
  const laptop = record("Maya's laptop").draft();
  const shown = () => [laptop.get("deviceName"), laptop.get("isOnline")];
  laptop.set("deviceName", "Maya's lap");
  devices.setPresent("Maya's laptop", false);
  await ended(list.fetch());
  laptop.rebase();
  expect(shown()).toEqual(["Maya's lap", false]);
  laptop.undo();
  expect(shown()).toEqual(["Maya's laptop", false]);
});

describe("a start with a kept list", () => {
  it("shows it at once, and a rename and a reservation made on it reach the router", async () => {
    await listed();
    const kept = home.vrex.cache.data["/devicelist/allDevices"]!;

    const { devicelist, devices, list, record } = await signedIn();
    home.vrex.cache.keep("/devicelist/allDevices", kept);
    home.world.staging.add(getDevices, { delay: 5000 });
    void devicelist.init();
    expect(names(devicelist.sortedDevices.online)).toContain("Leo's tablet");

    const tablet = record("Leo's tablet");
    tablet.set("deviceName", "Leo's drawing tablet");
    await ended(tablet.save());
    const { macAddress, ipAddress } = devices.find("Leo's drawing tablet")?.connections[0] ?? {};
    expect(macAddress).toBeDefined();

    const reservation = await ended(tablet.reserve(0));
    expect(home.settings().lan.dhcpSettings.reservations).toEqual([reservation]);
    expect(reservation).toEqual({ macAddress, ipAddress, description: "Leo's drawing tablet" });
    const shown = () => tablet.getDevice()?.connections[0]?.dhcpReservation;
    expect(shown()).toEqual(reservation);
    // A lost write drops the router's answer from the cache, but not the address from the router.
    home.vrex.cache.clear("/router/GetLANSettings");
    expect(shown()).toEqual(reservation);
    expect(list.get(tablet.id)).toBe(tablet);
    await ended(tablet.removeReservation(0));
    expect(home.settings().lan.dhcpSettings.reservations).toEqual([]);
  });

  it("of another router shows nothing of it", async () => {
    const { devicelist, list } = await listed();
    home.vrex.cache.keep("/core/GetDeviceInfo", { result: "OK", output: { serialNumber: "47A1C0009001" } });
    home.world.staging.add(getDevices, { silent: true, times: "always" });
    devicelist.init().catch(() => {});
    expect(list).toHaveLength(0);
  });
});

describe("a forced read", () => {
  it("that is never answered ends after 20 seconds, and keeps no other from being made", async () => {
    const { list, devices } = await listed();
    home.world.staging.add(getDevices, { silent: true, times: "always" });
    const start = Date.now();
    expect(await failureOf(list.fetch())).toMatchObject({ kind: "lost", error: "timeout" });
    expect(Date.now() - start).toBeLessThan(20_200);
    expect(list.isFirstFetchDone).toBe(false);

    home.world.staging.clear();
    devices.add({ name: "New camera", kind: "net-camera" });
    await ended(list.fetch());
    expect(names(list)).toContain("New camera");
  });

  it("that is answered after that is still taken in", async () => {
    const { list, devices } = await listed();
    home.world.staging.add(getDevices, { silent: true });
    home.world.staging.add(getDevices, { delay: 9800 });
    devices.add({ name: "New camera", kind: "net-camera" });
    expect(await failureOf(list.fetch())).toMatchObject({ kind: "lost" });
    expect(names(list)).not.toContain("New camera");
    await vi.advanceTimersByTimeAsync(1000);
    expect(names(list)).toContain("New camera");
  });

  it("is shared by those who ask while another is under way, and sees what they did before", async () => {
    const { list, devices } = await listed();
    home.world.log.clear();
    const first = list.fetch();
    devices.add({ name: "New camera", kind: "net-camera" });
    const later = [list.fetch(), list.fetch()];
    await ended(Promise.all([first, ...later]));
    expect(reads()).toBe(2);
    expect(names(list)).toContain("New camera");
  });
});

it("a saved name stays although an answer from before has the old one", async () => {
  const { list, record } = await listed();
  const output = structuredClone(home.vrex.cache.data[getDevices]?.output);
  home.world.staging.add(getDevices, { delay: 3000, result: "OK", output });
  home.world.staging.add(getDevices, { delay: 3000 });
  const late = list.fetch();
  const phone = record("Old phone");
  phone.set("deviceName", "Spare phone");
  await ended(phone.save());
  await ended(late);
  expect(phone.get("deviceName")).toBe("Spare phone");
});

describe("removing", () => {
  it("takes offline devices from the router's list, and no others", async () => {
    const { list, record, devices } = await listed();
    const ids = ["Old phone", "Printer"].map((name) => record(name).id!);
    expect(await ended(list.clear(ids))).toEqual([ids[0]]);
    await ended(list.fetch());
    expect(devices.find("Printer")).toBeDefined();
    expect(names(list)).not.toContain("Old phone");
    expect(names(list)).toContain("Printer");
    expect(await ended(list.clear())).toHaveLength(2);
  });

  it("devices stay away although an answer from before still lists them", async () => {
    const { list, record } = await listed();
    home.world.staging.add(getDevices, { delay: 3000 });
    const late = list.fetch();
    await vi.advanceTimersByTimeAsync(100);
    const cleared = list.clear([record("Old phone").id!]);
    await vi.advanceTimersByTimeAsync(100);
    await cleared;
    await ended(late);
    expect(names(list)).not.toContain("Old phone");
    expect(names(list)).toContain("Holiday projector");
  });

  it("a child node waits until the node is offline", async () => {
    const { list, record, devices } = await listed("officeFades");
    const office = record("Office").id!;
    const start = Date.now();
    await ended(list.removeChildNode(office));
    expect(devices.find(office)).toBeUndefined();
    expect(Date.now() - start).toBeLessThan(45_000);
  });

  it("a child node that stays gives up after four looks, a minute later", async () => {
    const { list, record, devices } = await listed();
    const office = record("Office").id!;
    home.world.log.clear();
    expect(await failureOf(list.removeChildNode(office))).toMatchObject({ error: "child node status::true" });
    expect(devices.find(office)).toBeDefined();
    expect(reads()).toBe(4);
  });
});

describe("a device shows", () => {
  it("its node, its network and its signal, and a name where it has none", async () => {
    const { list, record, devices } = await listed();
    devices.add({ kind: "generic-device-set" });
    await ended(list.forceNodesUpdate());
    expect(record("Network Device").get("deviceIcon")).toBe("generic-device-set");
    expect(record("Maya's laptop").attributes).toMatchObject({
      parentName: "Office",
      isNodesRouter: true,
      preferredConnection: {
        wireless: { radioSSID: "Harbour Home", signalStrengthIndex: expect.any(Number) },
      },
    });
    const nameless = record("Network Device");
    nameless.set("deviceIcon", "smart-lock");
    await ended(nameless.save());
    const { properties = [] } = devices.find(nameless.id!) ?? {};
    expect(properties).toEqual([{ name: "userDeviceIcon", value: "smart-lock" }]);
  });

  it("its own name, or that it has none, in place of a blank one", async () => {
    const { list, record, devices } = await listed();
    const lock = devices.add({ name: " ", kind: "smart-lock" });
    devices.find("Printer")?.properties.push({ name: "userDeviceName", value: " " });
    await ended(list.forceNodesUpdate());
    expect(record("Network Device").id).toBe(lock.deviceID);
    expect(record("Printer").get("friendlyName")).toBe("Printer");
  });

  it("the other entries of the list that are the same device", async () => {
    const { list } = await listed("manyInterfaces");
    const laptops = list.filter((device) => device.get("friendlyName") === "Maya's laptop");
    expect(laptops.map((device) => device.get("matchedDeviceIDs"))).toEqual([
      [laptops[1]?.id],
      [laptops[0]?.id],
    ]);
    expect(list.filter((device) => device.get("multipleInterfaces"))).toHaveLength(2);
  });

  const free = "1".repeat(48);
  const week = (day = free) => ({
    ...{ sunday: day, monday: free, tuesday: free, wednesday: free },
    ...{ thursday: free, friday: free, saturday: free },
  });
  it.each([
    ["blocks some time", { wanSchedule: week("0".repeat(48)) }, true],
    ["blocks a site", { blockedURLs: ["example.com"] }, true],
    ["filters content", { description: "Teen" }, true],
    ["filters nothing", { description: "Off" }, false],
    ["lists its addresses in another order", { blockedURLs: ["example.com"], reversed: true }, false],
  ])(
    "whether a rule is on it: one that %s",
    async (_what, { reversed, ...rule }: Record<string, unknown>, is) => {
      const { list, record, devices } = await listed("manyInterfaces");
      const { parentalControlSettings } = await import("../parentalControls");
      const addresses = devices.find("Old phone")!.knownInterfaces.map(({ macAddress }) => macAddress);
      expect(addresses).toHaveLength(5);
      const first = addresses.slice(0, 3);
      const usual = {
        isEnabled: true,
        description: "default description",
        wanSchedule: week(),
        blockedURLs: [],
      };
      parentalControlSettings.set({
        maxRuleMACAddresses: 3,
        rules: [{ ...usual, macAddresses: reversed ? first.reverse() : first, ...rule }],
      });
      for (const device of list) device.setControlled();
      expect(record("Old phone").get("isParentalControlled")).toBe(is);
    },
  );

  it("its priority by any of its addresses", async () => {
    const { record, devices, list } = await listed("manyInterfaces");
    const addresses = devices.find("Old phone")!.knownInterfaces.map(({ macAddress }) => macAddress);
    for (const macAddress of [addresses[0]!, "another", addresses[4]!]) {
      home.settings().qos.deviceRules = [
        { priority: "High", trafficType: "Video", description: "", macAddress },
      ];
      await vi.advanceTimersByTimeAsync(125_000);
      expect(record("Old phone").get("isPrioritized")).toBe(macAddress !== "another");
    }
    expect(list.filter((device) => device.get("isPrioritized"))).toHaveLength(1);
  });
});

it("a single router's own rename renames its network in the account too", async () => {
  const { record } = await listed("plainRouter");
  const credentials = { networkId: "harbour-home-1" };
  Object.assign(home.sandbox, { authentication: { loggedIn: "cloud" } });
  Object.assign(home.sandbox.connectivity!, { getCredentials: () => credentials });
  const router = record("Living room");
  router.set("deviceName", "Lighthouse");
  await ended(router.save());
  await vi.advanceTimersByTimeAsync(1000);
  const path = "PUT /device-service/rest/networks/harbour-home-1";
  expect(home.world.log.entries.find(({ what }) => what === path)?.detail).toEqual({
    network: { friendlyName: "Lighthouse" },
  });
});

describe("the phone's own device", () => {
  it("gets the phone's data once", async () => {
    home = await signedInModels();
    Object.assign(home.sandbox.connectivity!, { isBehindRouter: true });
    window.device = { platform: "iOS", version: "16.1", model: "iPhone14,5", manufacturer: "apple" };
    const { refreshDevice } = await import("../../../runtime/device");
    refreshDevice();
    await import("./phone");
    const { devicelist } = await import(".");
    await ended(devicelist.init());
    await vi.advanceTimersByTimeAsync(5000);
    const noted = () => home.world.router.devices.find("Maya's phone")?.properties;
    expect(noted()).toEqual([
      { name: "userDeviceModelNumber", value: "iPhone 13" },
      { name: "userDeviceManufacturer", value: "Apple" },
      { name: "userDeviceOS", value: "iOS 16.1" },
    ]);
    home.world.log.clear();
    await ended(devicelist.deviceCollection.fetch());
    await vi.advanceTimersByTimeAsync(5000);
    expect(home.asked()).not.toContain("/devicelist/SetDeviceProperties");
  });
});

describe("a full refresh", () => {
  it("asks the router for everything, and ends well even when a read fails", async () => {
    const { devicelist, devices, list } = await listed();
    devices.add({ name: "New camera", kind: "net-camera" });
    home.world.staging.add("/router/GetWANSettings", { result: "_ErrorUnexpected", times: 1 });
    home.world.log.clear();
    const refresh = devicelist.refreshCache()!;
    expect(home.vrex.getOptions().appCaching).toBe("refreshCache");
    await failureOf(refresh);
    expect(home.vrex.getOptions().appCaching).toBe(false);
    expect(names(list)).toContain("New camera");
    expect(home.asked()).toContain("/guestnetwork/GetGuestNetworkSettings");
    home.world.log.clear();
    await vi.advanceTimersByTimeAsync(121_000);
    expect(reads()).toBe(1);
  });

  it("from the iPhone's host waits for the sign-in, and takes only this router's answers", async () => {
    const { devicelist, list } = await listed();
    const { device } = await import("../../../runtime/device");
    device.os = "ios";
    const answer = structuredClone(home.vrex.cache.data[getDevices]!) as {
      output: { devices: { friendlyName: string }[] };
    };
    const named = (friendlyName: string) => {
      const copy = structuredClone(answer);
      copy.output.devices.at(-1)!.friendlyName = friendlyName;
      return { [getDevices]: copy };
    };
    const push = (value: object) =>
      document.dispatchEvent(
        Object.assign(new Event("storageChange"), { key: "dataCache", value: JSON.stringify(value) }),
      );
    push({ "47A1C0003001": named("From an old push") });
    push({ "47A1C0003001": named("From the host"), "47A1C0009001": named("From the neighbour") });
    await vi.advanceTimersByTimeAsync(1000);
    expect(names(list)).not.toContain("From the host");

    Object.assign(home.sandbox.connectivity!, { loggedIn: "cloud" });
    home.sandbox.globalEvent.emit("login");
    await vi.advanceTimersByTimeAsync(5000);
    expect(names(list)).toContain("From the host");
    expect(names(list).join()).not.toMatch(/neighbour|old push/);
    device.os = "android";
    void devicelist;
  });
});

describe("the nodes", () => {
  it("come parent first, then by name, with the updates that wait for them", async () => {
    const { devicelist, devices } = await listed();
    const { firmwareUpdateCheck } = await import("../firmwareUpdateModel");
    const { nodesCollection } = devicelist;
    expect(names(nodesCollection)).toEqual(["Living room", "Office"]);
    const office = nodesCollection.getSlaveBySerialNumber("47A1C0003002")!;
    nodesCollection.listenToFirmwareUpdateCheck();
    const entry = { deviceUUID: office.id!, availableUpdate: { firmwareVersion: "2.5" } };
    firmwareUpdateCheck.set("firmwareUpdateStatus", [entry, { deviceUUID: "another" }]);
    expect(office.get("availableUpdate")).toEqual(entry);
    expect(nodesCollection.at(0)?.get("availableUpdate")).toBe("");

    const taken = { deviceName: "The name has already been used, try another one!" };
    expect(office.validate({ deviceName: "living room" })).toEqual(taken);
    expect(office.validate({ deviceName: "Office" })).toBeUndefined();
    office.set("deviceName", "Attic");
    await ended(office.save());
    const values = devices.find(office.id!)?.properties.map(({ value }) => value);
    expect(values).toEqual(["Attic", "Attic"]);
  });

  it("of a router that is not known yet cannot be read", async () => {
    const { devicelist } = await signedIn();
    expect(await failureOf(devicelist.masterNode.fetch())).toMatchObject({ kind: "refused" });
    expect(await failureOf(devicelist.nodesCollection.fetch())).toMatchObject({ kind: "refused" });
  });
});

it("a forced read reaches the router also while the iPhone's host keeps the cache", async () => {
  const { devices, list } = await listed();
  home.vrex.setOptions({ appCaching: "forceCache" });
  devices.add({ name: "New camera", kind: "net-camera", band: "2.4GHz" });
  await ended(list.forceUpdate());
  expect(names(list)).toContain("New camera");
});

it("the devices stay after a full refresh that fails", async () => {
  const { devicelist, deviceManager, list } = await listed();
  const before = names(list);
  home.world.staging.add(getDevices, { result: "_ErrorUnexpected" });
  expect(await failureOf(devicelist.refreshCache()!)).toMatchObject({ kind: "refused" });
  list.startNodesConnectionPolling();
  await vi.advanceTimersByTimeAsync(25_000);
  expect(names(list)).toEqual(before);
  expect(deviceManager.devices).toHaveLength(before.length);
  expect(home.vrex.cache.data["/devicelist/allDevices"]?.output).toHaveLength(before.length);
});
