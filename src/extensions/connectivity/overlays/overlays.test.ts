import { afterEach, expect, test, vi } from "vitest";
import { startWatch, type Watch } from "../../../../simulator/watched";
import { Emitter } from "../../../runtime/emitter";

let app: Watch;
afterEach(() => app.end());

const start = async (options?: Parameters<typeof startWatch>[0]) => {
  app = await startWatch(options);
  return app.connectivity;
};
const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000);
const overlays = () =>
  [...document.querySelectorAll(".connectivity.overlay:not(.leaving)")].map(({ classList }) => classList[2]);
const text = (selector = "body") => document.querySelector(selector)?.textContent?.replace(/\s+/g, " ") ?? "";
const tap = async (selector: string) => {
  document.querySelector<HTMLElement>(selector)?.click();
  await pass(1);
};
const isCovered = () => document.getElementById("startWidget")?.hasAttribute("inert");
const radio = (ssid: string) => ({ model: { get: () => ssid, getPassword: () => "sail-away-2026" } });

test("one overlay takes another's place, unless the phone first needs the new Wi-Fi", async () => {
  const connectivity = await start();
  connectivity.manageAlertView("noWanConnection");
  await pass(1);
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
  app.globalEvent.emit("uiInterruptionStarted");
  connectivity.manageAlertView("noWanConnection");
  await pass(1);
  expect([overlays(), connectivity.inErrorState]).toEqual([[], false]);
  // The phone did not come back from the app's own change: that must be said.
  connectivity.openConnectToSsid(radio("New name"));
  expect([overlays(), connectivity.inErrorState]).toEqual([["connectToSsid"], true]);
  connectivity.clearAlerts();

  app.globalEvent.emit("uiInterruptionFinished");
  app.globalEvent.emit("setupHideErrorMessages");
  connectivity.manageAlertView("noWanConnection");
  expect([overlays(), connectivity.inErrorState]).toEqual([[], false]);
});

test("the way to the router's password leads through a log-out", async () => {
  const connectivity = await start({ login: "cloud" });
  connectivity.failWanConnection();
  await pass(1);
  expect(text(".overlay h1")).toBe("Harbour Home is not connected to the internet.");
  await tap('[data-action="logIn"]');
  await pass(5);
  expect(sessionStorage.getItem("restartPath")).toBe("vantrel_login/adminLogin");
  expect(overlays()).toEqual([]);
  expect(app.reload).toHaveBeenCalledTimes(1);
});

test("the help for a changed Wi-Fi ends the overlay once the phone is back on it", async () => {
  const connectivity = await start();
  for (const [name, left] of [
    ["Elsewhere", ["connectToSsid"]],
    ["Harbour Home", []],
  ] as const) {
    connectivity.openConnectToSsid(radio(name));
    await pass(1);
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
  await pass(1);
  await tap(".restartRouter");
  expect(text(".popup:last-child")).toContain("Devices will disconnect");
  await tap(".popup:last-child .cancel");
  expect(text(".helpPanel")).toContain("Troubleshooting Tips");

  connectivity.getCredentials().loginType = "cloud";
  connectivity.openTroubleshooting();
  expect(document.querySelectorAll(".helpPanel:not(.leaving)")).toHaveLength(1);
  expect(document.querySelector(".helpPanel:not(.leaving) .restartRouter")).toBeNull();
  connectivity.closeTroubleshooting();
  await pass(1);
  expect(document.querySelector(".helpPanel")).toBeNull();
});

test("a popup replaces the one before it, whose question is not answered", async () => {
  const connectivity = await start();
  const [first, second] = [vi.fn(), vi.fn()];
  connectivity.openConnectivityPopup("requestLocationPermissionsPopup", first);
  await pass(1);
  connectivity.openConnectivityPopup("requestLocationPermissionsPopup", second);
  await pass(1);
  await tap(".popup:not(.leaving) .confirm");
  expect(first).not.toHaveBeenCalled();
  expect(second).toHaveBeenCalledTimes(1);
});

test("a fatal error is answered after the restart, and not when the user declines it", async () => {
  const connectivity = await start();
  const event = new Emitter();
  const answered = vi.fn();
  event.on("FATALERRORRESPONSE", answered);
  const show = async (hasShownFatalErrorCount: number) => {
    connectivity.sandbox.globalEvent.emit("FATALERROR", { event, hasShownFatalErrorCount });
    await pass(1);
  };
  await show(1);
  expect(text(".fatalError .go")).toContain("Restart Network");
  await tap(".fatalError .go");
  await tap(".popup:not(.leaving) .cancel");
  expect(answered).not.toHaveBeenCalled();

  await show(1);
  await tap(".fatalError:not(.leaving) .go");
  await tap(".popup:not(.leaving) .confirm");
  await pass(120);
  expect(app.world.log.count("/core/Reboot")).toBe(1);
  expect(answered).toHaveBeenCalledTimes(1);

  await show(2);
  expect(text(".fatalError:not(.leaving) .go")).toContain("Factory reset instructions");
  await tap(".fatalError:not(.leaving) .go");
  expect(app.sandbox.util.inAppBrowser.open).toHaveBeenCalledWith(expect.stringContaining("support-article"));
});

test("a restart that the router refuses does not count as one that cut the phone off", async () => {
  const connectivity = await start();
  app.world.staging.add("/core/Reboot", { result: "_ErrorUnexpected" });
  connectivity.openTroubleshooting();
  await pass(1);
  await tap(".restartRouter");
  await tap(".popup:last-child .confirm");
  await pass(5);
  expect(app.world.log.count("/core/Reboot")).toBe(1);

  app.globalEvent.emit("uiInterruptionStarted");
  connectivity.manageAlertView("noWanConnection");
  expect(overlays()).toEqual([]);
});
