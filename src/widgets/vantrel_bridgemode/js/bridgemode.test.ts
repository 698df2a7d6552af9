import { afterEach, expect, test, vi } from "vitest";
import { vrex } from "../../../corvex-lib/corvex-vrex";
import { create } from "../../../runtime/create";
import { device } from "../../../runtime/device";
import { globalEvent } from "../../../runtime/globalEvent";
import { applicationSandbox } from "../../../runtime/sandbox";
import type { ViewEntry } from "../../../runtime/screens";
import BridgeModeTile from "./tile";
import { Unavailable } from "./unavailable";

afterEach(() => {
  vrex.cache.clear();
  globalEvent.off("navigate");
});

const sandbox = (isNodesRouter = false) =>
  Object.assign(applicationSandbox(device), {
    name: "vantrel_bridgemode",
    connectivity: { isNodesRouter },
  }) as never;

const entry = { path: "vantrel_bridgemode/index", viewType: "page" } as ViewEntry;

test.each([
  { detectedWANType: "Bridge", message: "Your router is in bridge mode." },
  { detectedWANType: "WirelessRepeater", message: "Your router is in repeater mode." },
  { detectedWANType: "WirelessRepeater", isMesh: true, message: "Your router is in bridge mode." },
  { modelNumber: "TR410", message: "Your router is in bridge mode.", resting: "Kinwell" },
])("the tile of a $detectedWANType", (home) => {
  const {
    detectedWANType,
    isMesh = false,
    modelNumber = "RK5500",
    message,
    resting = "Parental Controls",
  } = home;
  vrex.cache.keep("/core/GetDeviceInfo", { result: "OK", output: { serialNumber: "1", modelNumber } });
  vrex.cache.keep("/router/GetWANStatus", { result: "OK", output: { detectedWANType } });
  const tile = create(BridgeModeTile, { sandbox: sandbox(isMesh) });
  expect(tile.$$(".title").map((title) => title.textContent)).toEqual([message, resting]);

  const navigate = vi.fn();
  globalEvent.on("navigate", navigate);
  tile.$(".lines .navigate")?.click();
  expect(navigate).toHaveBeenCalledWith("vantrel_bridgemode/index", { title: resting });

  // Only a mesh has a page for its connection type.
  const page = create(Unavailable, { sandbox: sandbox(isMesh), entry });
  expect(page.$(".card")?.textContent?.trim()).toMatch(
    isMesh ? /Advanced Settings > Internet Settings/ : message,
  );
});

test("the tile follows what the router turns out to be", () => {
  vrex.cache.keep("/core/GetDeviceInfo", { result: "OK", output: { serialNumber: "1" } });
  const tile = create(BridgeModeTile, { sandbox: sandbox() });
  tile.open();
  vrex.cache.keep("/router/GetWANStatus", { result: "OK", output: { detectedWANType: "WirelessRepeater" } });
  globalEvent.emit("slaveDevicesFetched");
  tile.updateNow();
  expect(tile.$(".title")?.textContent).toBe("Your router is in repeater mode.");
  tile.close();
});

test("the page bears the name of the feature that was asked for last", () => {
  const page = create(Unavailable, { sandbox: sandbox(), entry });
  const title = () => page.$("h1")?.textContent;
  expect(title()).toBe("Unavailable Feature");
  page.onReload({ title: "Priority" });
  page.updateNow();
  expect(title()).toBe("Priority");
});
