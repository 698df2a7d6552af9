import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { startHome, type TestHome } from "../../simulator/testing";
import { vrex } from "../corvex-lib/corvex-vrex";
import type { RadioInfo } from "../corvex-lib/corvex-vrex/actions/wirelessap";
import type { Application } from "../runtime/application";
import { readActionsOf, type SharedModels, shareModels } from "./models/registry";
import { vrexOverrides } from "./vrexOverrides";

vrexOverrides.initialize({} as Application);

/** Model modules of the app register like this. */
const share = (name: string, group: object) => shareModels(name as keyof SharedModels, group as never);
share("diagnosticsModel", {
  getScheduledRebootSettings: {
    getCommand: "/diagnostics/GetScheduledRebootSettings",
    setCommand: "/diagnostics/SetScheduledRebootSettings",
  },
  aClass: class {},
});
share("core", {
  adminPasswordModel: { getCommand: "/core/GetAdminPasswordHint", setCommand: "/core/SetAdminPassword" },
});
share("wanSettings", {
  WanSettings: { getUrl: "/router/GetWANSettings", setUrl: "/router/SetWANSettings" },
});
const refreshDevicelist = vi.fn();
share("devicelist", { refreshDevicelist });

let home: TestHome;

beforeEach(async () => {
  vi.useFakeTimers();
  home = startHome();
  vrex.setOptions({ route: { address: "192.168.1.1" }, timeoutDelayWirelessCheck: 1000 });
  vrex.setAuth("Harbour-2026!", home.world.router.node.serialNumber);
  for (const action of ["GetLANSettings", "GetIPv6Settings"]) keepAll(`/router/${action}`);
});
afterEach(() => {
  vrex.cache.clear();
  home.end();
  vi.useRealTimers();
});

const keepAll = (action: string) => vrex.setOptions({ supportedForCaching: { [action]: true } });
const kept = (action: string) => vrex.cache.data[action]?.output;

/** What a request resolved or failed with, after all the time that it may have needed. */
// biome-ignore lint/suspicious/noExplicitAny: an answer or a failure
async function ended(request: Promise<unknown>): Promise<any> {
  const outcome = request.catch((error) => error);
  await vi.advanceTimersByTimeAsync(120_000);
  return outcome;
}

it.each([
  {
    name: "a setting",
    read: "/core/GetDataUploadUserConsent",
    write: "/core/SetDataUploadUserConsent",
    fields: { userConsent: false },
    shows: { userConsent: false },
  },
  {
    name: "a model that the registry knows",
    read: "/diagnostics/GetScheduledRebootSettings",
    write: "/diagnostics/SetScheduledRebootSettings",
    fields: { isScheduledRebootEnabled: true, rebootInterval: "Monthly" },
    shows: { isScheduledRebootEnabled: true, rebootInterval: "Monthly" },
  },
  {
    name: "a password's hint, but not the password",
    read: "/core/GetAdminPasswordHint",
    write: "/core/SetAdminPassword",
    fields: { adminPassword: "Fresh-2027!", passwordHint: "next year" },
    shows: { passwordHint: "next year" },
  },
] as const)(
  "a read after a write shows $name without asking again",
  async ({ read, write, fields, shows }) => {
    keepAll(read);
    await ended(vrex.send(read));
    await ended(vrex.transaction().add("/router/GetLANSettings").add(write, fields).send());
    expect(kept(read)).toEqual(shows);
  },
);

it("settings that no model reads are asked for anew, and so are those whose write was cut off", async () => {
  keepAll("/wirelessap/GetRadioInfo");
  const { output } = await ended(vrex.send("/wirelessap/GetRadioInfo"));
  const radios = (output as RadioInfo).radios.map(({ radioID, settings }) => ({ radioID, settings }));
  await ended(vrex.send("/wirelessap/SetRadioSettings", { radios }));
  expect(kept("/wirelessap/GetRadioInfo")).toBeUndefined();

  await ended(vrex.send("/router/GetIPv6Settings"));
  home.world.staging.add("/router/SetIPv6Settings", { cut: "answer", times: "always" });
  await ended(vrex.send("/router/SetIPv6Settings", { isIPv6AutomaticEnabled: false }));
  expect(kept("/router/GetIPv6Settings")).toBeUndefined();
});

it("another type of connection leaves nothing of the last one behind", async () => {
  const staticSettings = {
    ...{ ipAddress: "198.51.100.9", subnetMask: "255.255.255.0" },
    ...{ gateway: "198.51.100.1", dnsServer1: "198.51.100.1" },
  };
  home.world.router.settings.wan = { wanType: "Static", mtu: 0, staticSettings };
  await ended(vrex.send("/router/GetWANSettings"));
  await ended(vrex.send("/router/SetWANSettings", { wanType: "DHCP", mtu: 0 }));
  expect(kept("/router/GetWANSettings")).toBeUndefined();
});

it("a refused write leaves everything as it was", async () => {
  await ended(vrex.send("/router/GetLANSettings"));
  const before = kept("/router/GetLANSettings");
  home.world.staging.add("/router/SetLANSettings", { result: "ErrorInvalidIPAddress" });
  expect(await ended(vrex.send("/router/SetLANSettings", {} as never))).toMatchObject({ kind: "refused" });
  expect(kept("/router/GetLANSettings")).toBe(before);
});

it("another router's settings stay out of what is kept of this one", async () => {
  await ended(vrex.send("/router/GetLANSettings"));
  const before = kept("/router/GetLANSettings");
  home.world.routers[0]!.address = "192.168.7.1";
  const auth = () => ({ url: "https://192.168.7.1/VREX/" });
  await ended(vrex.send("/router/SetLANSettings", { hostName: "elsewhere" } as never, { auth }));
  expect(kept("/router/GetLANSettings")).toBe(before);
});

it("the device list is read again when a device was renamed", async () => {
  const { output } = await ended(vrex.send("/devicelist/GetDevices"));
  const rename = [{ name: "userDeviceName", value: "Bo" }];
  const deviceID = output.devices[0].deviceID;
  await ended(vrex.send("/devicelist/SetDeviceProperties", { deviceID, propertiesToModify: rename }));
  expect(refreshDevicelist).toHaveBeenCalledOnce();
});

it("the registry finds no read action for what only a class or nobody writes", () => {
  expect(readActionsOf("/core/Reboot")).toEqual([]);
});
