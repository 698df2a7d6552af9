import { afterEach, expect, it, vi } from "vitest";
import { ended } from "../../../../simulator/signedIn";
import { type AppOptions, signedInApp, tap } from "../../../../simulator/signedInApp";
import type { StartedApp } from "../../../../simulator/startedApp";

vi.setConfig({ testTimeout: 30_000 });

let app: StartedApp;
afterEach(() => app.end());

async function openTile(options?: AppOptions) {
  app = await signedInApp(options);
  const { create } = await import("../../../runtime/create");
  const { default: Tile } = await import("./tile");
  const tile = create(Tile, { sandbox: app.sandbox, parentElement: document.body });
  tile.open();
  await ended(tile.fetch());
  await app.rest(0.5);
  const textOf = (element: Element) => element.textContent?.replace(/\s+/g, " ").trim();
  return {
    tile,
    texts: (selector: string) => [...tile.el.querySelectorAll(selector)].map(textOf),
  };
}

const shared = () => [...document.querySelectorAll(".infoToShare dd")].map(({ textContent }) => textContent);

it("a mesh has one network, shared with its password", async () => {
  const { tile, texts } = await openTile();
  expect([texts(".head .title"), texts("li .lead")]).toEqual([["Wi-Fi"], ["Harbour Home"]]);
  await tap(app, tile.el, ".share");
  expect(shared()).toEqual(["Harbour Home", "sail-away-2026"]);
});

it("another router has one for each radio that is on, and the one that was tapped is shared", async () => {
  const { tile, texts } = await openTile({
    scene: "plainRouter",
    arrange({ router: { settings } }) {
      settings.radios.radios[1]!.settings.ssid = "<b>5G</b>";
    },
  });
  expect(texts("li .lead")).toEqual(["Harbour Home 2.4 GHz band", "<b>5G</b> 5 GHz band"]);
  await tap(app, tile.el, "li:last-child .share");
  expect(shared()[0]).toBe("<b>5G</b>");
});

it("tells until when the schedule keeps the Wi-Fi off", async () => {
  const { texts } = await openTile({
    arrange({ router }) {
      router.services.switch("/wirelessscheduler/WirelessScheduler", true);
      const { scheduler } = router.settings;
      scheduler.isWirelessSchedulerEnabled = true;
      for (const day of Object.keys(scheduler.wirelessSchedule)) {
        scheduler.wirelessSchedule[day as "monday"] = `${"0".repeat(47)}1`;
      }
    },
  });
  expect(texts(".status")).toEqual(["Off by schedule until 11:30 pm"]);
});

it("answers the share button of the iPhone's own dashboard", async () => {
  await openTile();
  const { create } = await import("../../../runtime/create");
  const { device } = await import("../../../runtime/device");
  const { default: Tile } = await import("./tile");
  const manageWebview = vi.fn();
  vi.stubGlobal("Bridge", { manageWebview });
  device.os = "ios";
  create(Tile, { sandbox: app.sandbox });
  expect(manageWebview).toHaveBeenCalledWith("enableShareNetworkButton");
  document.dispatchEvent(new Event("ShareWifi"));
  await app.rest(0.5);
  expect(shared()).toEqual(["Harbour Home", "sail-away-2026"]);
  vi.unstubAllGlobals();
});
