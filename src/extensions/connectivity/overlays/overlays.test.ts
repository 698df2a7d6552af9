import { expect, test, vi } from "vitest";
import type { StartOptions } from "../../../../testing/arrange";
import { type App, startApp } from "../../../../testing/startApp";
import { Emitter } from "../../../runtime/emitter";

let app: App;

const start = async (options?: StartOptions) => {
  app = await startApp({ signedIn: "local", ...options });
  await app.wait(5);
  return app.sandbox.connectivity;
};
const overlays = () =>
  [...document.querySelectorAll(".connectivity.overlay:not(.leaving)")].map(({ classList }) => classList[2]);
const text = (selector = "body") => document.querySelector(selector)?.textContent?.replace(/\s+/g, " ") ?? "";
const tap = async (selector: string) => {
  document.querySelector<HTMLElement>(selector)?.click();
  await app.wait(1);
};
const isCovered = () => document.getElementById("startWidget")?.hasAttribute("inert");
const radio = (ssid: string) => ({ model: { get: () => ssid, getPassword: () => "sail-away-2026" } });

test("one overlay takes another's place, unless the phone first needs the new Wi-Fi", async () => {
  const connectivity = await start();
  connectivity.manageAlertView("noWanConnection");
  await app.wait(1);
  connectivity.manageAlertView("cloudUnavailable");
  expect([overlays(), isCovered(), connectivity.inErrorState]).toEqual([["cloudUnavailable"], true, true]);

  connectivity.openConnectToSsid({ ...radio("<img src=x>"), passwordChanged: true });
  connectivity.manageAlertView("noWanConnection");
  expect(overlays()).toEqual(["connectToSsid"]);
  expect(text(".overlay")).toContain("disconnected from <img src=x>. Reconnect to <img src=x>");

  connectivity.clearAlerts();
  expect([overlays(), isCovered(), connectivity.inErrorState]).toEqual([[], false, false]);
  connectivity.manageAlertView("noWanConnection");
  expect(overlays()).toEqual(["noWanConnection"]);
});

test("an overlay that is not shown leaves no mark: during an interruption, or where a setup forbids it", async () => {
  const connectivity = await start();
  app.sandbox.globalEvent.emit("uiInterruptionStarted");
  connectivity.manageAlertView("noWanConnection");
  await app.wait(1);
  expect([overlays(), connectivity.inErrorState]).toEqual([[], false]);
  // The phone did not come back from the app's own change: that must be said.
  connectivity.openConnectToSsid(radio("New name"));
  expect([overlays(), connectivity.inErrorState]).toEqual([["connectToSsid"], true]);
  connectivity.clearAlerts();

  app.sandbox.globalEvent.emit("uiInterruptionFinished");
  app.sandbox.globalEvent.emit("setupHideErrorMessages");
  connectivity.manageAlertView("noWanConnection");
  expect([overlays(), connectivity.inErrorState]).toEqual([[], false]);
});

test("the way to the router's password leads through a log-out, once the user agrees to it", async () => {
  const connectivity = await start({ signedIn: "cloud" });
  connectivity.failWanConnection();
  await app.wait(1);
  expect(text(".overlay h1")).toBe("Harbour Home is not connected to the internet.");
  await tap('[data-action="logIn"]');
  await app.tap("Cancel");
  await app.wait(5);
  expect([overlays(), app.restarts]).toEqual([["noWanConnection"], 0]);
  await tap('[data-action="logIn"]');
  await app.tap("Log out");
  await app.wait(5);
  expect(app.texts("[role=tab][aria-selected=true]")).toEqual(["Router Password"]);
  expect(overlays()).toEqual([]);
  expect(app.restarts).toBe(1);
});

test("the help for a changed Wi-Fi ends the overlay once the phone is back on it", async () => {
  const connectivity = await start();
  for (const [name, left] of [
    ["Elsewhere", ["connectToSsid"]],
    ["Harbour Home", []],
  ] as const) {
    connectivity.openConnectToSsid(radio(name));
    await app.wait(1);
    await tap('[data-action="showMeHow"]');
    expect(text(".helpPanel")).toContain(`select ${name} and enter your Wi-Fi password: sail-away-2026`);
    await tap(".helpPanel .close");
    expect(document.querySelector(".helpPanel:not(.leaving)")).toBeNull();
    expect(overlays()).toEqual(left);
    connectivity.clearAlerts();
  }
  expect(connectivity.inErrorState).toBe(false);
});

test("the tips offer a restart only where the app can do it, and stay beneath its question", async () => {
  const connectivity = await start();
  connectivity.openTroubleshooting();
  await app.wait(1);
  await tap(".restartRouter");
  expect(text(".popup:last-child")).toContain("Devices will disconnect");
  await tap(".popup:last-child .cancel");
  expect(text(".helpPanel")).toContain("Troubleshooting Tips");

  connectivity.getCredentials().loginType = "cloud";
  connectivity.openTroubleshooting();
  expect(document.querySelectorAll(".helpPanel:not(.leaving)")).toHaveLength(1);
  expect(document.querySelector(".helpPanel:not(.leaving) .restartRouter")).toBeNull();
  connectivity.closeTroubleshooting();
  await app.wait(1);
  expect(document.querySelector(".helpPanel")).toBeNull();
});

test("a popup replaces the one before it, whose question is not answered", async () => {
  const connectivity = await start();
  const [first, second] = [vi.fn(), vi.fn()];
  connectivity.openConnectivityPopup("requestLocationPermissionsPopup", first);
  await app.wait(1);
  connectivity.openConnectivityPopup("requestLocationPermissionsPopup", second);
  await app.wait(1);
  await tap(".popup:not(.leaving) .confirm");
  expect(first).not.toHaveBeenCalled();
  expect(second).toHaveBeenCalledTimes(1);
});

test("what could not be read is told as long as its screen is shown, a failed save until it is answered", async () => {
  const connectivity = await start();
  for (const [popup, isLeft] of [
    ["failedReadPopup", false],
    ["unexpectedErrorPopup", true],
  ] as const) {
    await app.open("vantrel_devicelist");
    connectivity.openConnectivityPopup(popup);
    await app.until("An unexpected error has occurred");
    await app.open("vantrel_help");
    expect(app.texts("dialog").length > 0).toBe(isLeft);
  }
});

test("a fatal error is answered after the restart, and not when the user declines it", async () => {
  const connectivity = await start();
  const openPage = vi.spyOn(app.sandbox.util.inAppBrowser, "open");
  const event = new Emitter();
  const answered = vi.fn();
  event.on("FATALERRORRESPONSE", answered);
  const show = async (hasShownFatalErrorCount: number) => {
    connectivity.sandbox.globalEvent.emit("FATALERROR", { event, hasShownFatalErrorCount });
    await app.wait(1);
  };
  await show(1);
  expect(text(".fatalError .go")).toContain("Restart Network");
  await tap(".fatalError .go");
  await tap(".popup:not(.leaving) .cancel");
  expect(answered).not.toHaveBeenCalled();

  await show(1);
  await tap(".fatalError:not(.leaving) .go");
  await tap(".popup:not(.leaving) .confirm");
  await app.wait(120);
  expect(app.world.log.count("/core/Reboot")).toBe(1);
  expect(answered).toHaveBeenCalledTimes(1);

  await show(2);
  expect(text(".fatalError:not(.leaving) .go")).toContain("Factory reset instructions");
  await tap(".fatalError:not(.leaving) .go");
  expect(openPage).toHaveBeenCalledWith(expect.stringContaining("support-article"));
});

test("a restart that the router refuses does not count as one that cut the phone off", async () => {
  const connectivity = await start();
  app.world.staging.add("/core/Reboot", { result: "_ErrorUnexpected" });
  connectivity.openTroubleshooting();
  await app.wait(1);
  await tap(".restartRouter");
  await tap(".popup:last-child .confirm");
  await app.wait(5);
  expect(app.world.log.count("/core/Reboot")).toBe(1);

  app.sandbox.globalEvent.emit("uiInterruptionStarted");
  connectivity.manageAlertView("noWanConnection");
  expect(overlays()).toEqual([]);
});
