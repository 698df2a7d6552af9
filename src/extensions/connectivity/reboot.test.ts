/*
 * Runs `reboot` against a simulated router under fake timers, from the question to the user to the
 * last event. `screenAtHome` builds the signed-in home, replaces the reconnecting calls with mocks
 * and records the relevant global events in `heard`. Each test starts `reboot` without awaiting
 * it, answers the dialog with `tap`, and then moves the clock so that the restart can go on.
 */
import { afterEach, expect, test, vi } from "vitest";
import { ended } from "../../../testing/ended";
import { type SignedInModels, signedInModels } from "../../../testing/signedInModels";

let home: SignedInModels | undefined;

// The failure tests leave their alert open, and `dialog()` takes the first popup in the document,
// so a leftover would be mistaken for the next test's.
afterEach(() => {
  document.body.replaceChildren();
});

/** A screen with a restart button, in a simulated home. */
async function screenAtHome({ os = "android", isBehindRouter = true } = {}) {
  home = await signedInModels();
  const { dialogs } = await import("../ui/dialogs/dialogs");
  const { productConfig } = await import("../productConfig/productConfig");
  const { reboot } = await import("./reboot");
  const { sandbox, world } = home;
  dialogs.initialize({ sandbox });
  productConfig.init("QX300");
  Object.assign(sandbox, { device: { os } });

  const heard: string[] = [];
  const { globalEvent } = sandbox;
  const names = [
    "stopListenToWiFiChanges",
    "uiInterruptionStarted",
    "uiInterruptionFinished",
    "listenToWiFiChanges",
  ];
  // Only the names are kept, in the order of emission, so the tests can compare whole sequences.
  // The cast lets one handler serve all four names.
  for (const name of names as ["listenToWiFiChanges"]) globalEvent.on(name, () => heard.push(name));
  // It must return a promise, since `restart` calls `catch` on the result.
  const reconnectToWiFi = vi.fn(async () => {});
  // After a successful restart `restart` does not emit this event itself but leaves it to
  // `endReconnect`, so the mock has to emit it.
  const endReconnect = vi.fn(() => globalEvent.emit("uiInterruptionFinished"));
  Object.assign(sandbox.connectivity, { isBehindRouter, reconnectToWiFi, endReconnect });

  const host = { sandbox, showConfirmationMsg: vi.fn() };
  const dialog = () => document.querySelector<HTMLElement>(".smartPopup");
  return {
    ...{ world, heard, host, reconnectToWiFi, endReconnect, dialog },
    reboot: () => reboot(host),
    tap: (button: string) => dialog()?.querySelector<HTMLElement>(`.${button}`)?.click(),
    bar: () => dialog()?.querySelector<HTMLElement>(".progressBar")?.style.getPropertyValue("--progress"),
  };
}

test("the router restarts, comes back, and everyone is told so once", async () => {
  const { world, heard, host, reboot, tap, bar, dialog, reconnectToWiFi, endReconnect } =
    await screenAtHome();
  const restarted = reboot();
  expect(dialog()?.textContent).toMatch(/Devices will disconnect\s+Your nodes will restart/);
  expect(world.log.count("/core/Reboot")).toBe(0);

  tap("confirm");
  // No time passes, but pending promises settle, which takes `reboot` from the answer to the open
  // progress bar.
  await vi.advanceTimersByTimeAsync(0);
  expect(dialog()?.textContent).toContain("Restarting...");
  expect(bar()).toBe("0%");

  await vi.advanceTimersByTimeAsync(15_000);
  expect(world.router.state).toBe("off");
  // Two decimals come from `showProgress`, which stops at 99: a reported 99.7 would show as
  // 99.00%.
  expect(bar()).toMatch(/^\d{1,2}\.\d\d%$/);
  expect(heard).toEqual(["stopListenToWiFiChanges", "uiInterruptionStarted"]);

  // Steps of 100 ms are far shorter than the 3000 ms for which the full bar stays, so the loop
  // cannot jump over it.
  while (bar() !== "100%") await vi.advanceTimersByTimeAsync(100);
  expect(world.router.state).toBe("on");
  expect(host.showConfirmationMsg).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(3000);
  expect(await restarted).toBe(true);
  expect(dialog()).toBeNull();
  expect(host.showConfirmationMsg).toHaveBeenCalledWith("Restarted.");
  // The first two events were checked above. `finally` emits the third, and only then does
  // `endReconnect` bring the fourth.
  expect(heard.slice(2)).toEqual(["listenToWiFiChanges", "uiInterruptionFinished"]);
  expect(endReconnect).toHaveBeenCalledOnce();
  // Progress is reported repeatedly, but the first report clears `needsReconnect`, so there is a
  // single call.
  expect(reconnectToWiFi.mock.calls).toEqual([[{ delay: 60_000 }]]);
});

test("a line with IPv6 alone is back as soon as any other", async () => {
  const { world, host, reboot, tap } = await screenAtHome();
  world.router.modem.line = "IPv6";
  const restarted = reboot();
  tap("confirm");
  // The minute has to cover the restart, the wait for the line and the 3 seconds of the full bar.
  await vi.advanceTimersByTimeAsync(60_000);
  expect(host.showConfirmationMsg).toHaveBeenCalledWith("Restarted.");
  await restarted;
});

test.each([
  [true, "check that your phone is on its Wi-Fi"],
  [false, "Check router power"],
])("a router that does not come back is a failure (phone at home: %s)", async (isBehindRouter, advice) => {
  const { world, heard, reboot, tap, dialog, host } = await screenAtHome({ isBehindRouter });
  world.router.timing.restart = Number.POSITIVE_INFINITY;
  const restarted = reboot();
  tap("confirm");
  await expect(ended(restarted)).rejects.toMatchObject({ result: "failed_to_reconnect_to_router" });
  expect(dialog()?.textContent).toContain("We can't find your router");
  expect(dialog()?.textContent).toContain(advice);
  expect(host.showConfirmationMsg).not.toHaveBeenCalled();
  // On failure the finish is emitted in `catch`, before `finally` emits the other, the reverse of
  // the order after a success. Sorting keeps this test independent of that order.
  expect(heard.slice(2).sort()).toEqual(["listenToWiFiChanges", "uiInterruptionFinished"]);
});

test("a refused restart ends at once, and nobody is asked to reconnect", async () => {
  const { world, heard, reboot, tap, reconnectToWiFi } = await screenAtHome();
  world.staging.add("/core/Reboot", { times: 1, result: "_ErrorUnexpected" });
  const restarted = reboot();
  tap("confirm");
  await expect(ended(restarted)).rejects.toMatchObject({ result: "_ErrorUnexpected" });
  expect(world.router.state).toBe("on");
  expect(document.querySelector(".progressBar")).toBeNull();
  // The phone is an Android at home, but the reconnect hangs on the first progress report, which a
  // refused restart never gives.
  expect(reconnectToWiFi).not.toHaveBeenCalled();
  expect(heard).toContain("listenToWiFiChanges");
  expect(heard).not.toContain("uiInterruptionStarted");
});

// Each case breaks one half of the condition for reconnecting: the first is at home but no
// Android, the second an Android but not at home.
test.each([
  ["an iPhone", { os: "ios" }],
  ["a phone elsewhere", { isBehindRouter: false }],
])("%s is not taken back to the Wi-Fi", async (_, options) => {
  const { reboot, tap, reconnectToWiFi } = await screenAtHome(options);
  const restarted = reboot();
  tap("confirm");
  expect(await ended(restarted)).toBe(true);
  expect(reconnectToWiFi).not.toHaveBeenCalled();
});

test("whoever declines keeps the network", async () => {
  const { world, heard, reboot, tap } = await screenAtHome();
  const restarted = reboot();
  tap("cancel");
  expect(await restarted).toBe(false);
  expect(world.log.count("/core/Reboot")).toBe(0);
  // Even the first event belongs to `restart`, which is not entered without consent.
  expect(heard).toEqual([]);
});
