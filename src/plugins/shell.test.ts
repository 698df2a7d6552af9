/*
 * Runs several plugins against a simulated phone, first in order and then with faults, to show
 * that a call ends with an answer or a fallback. Each test gets a fresh `world`; its faults are
 * set before the shell is installed, and fake timers stand in for real waiting.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { installShell } from "../../simulator/phone/inProcess";
import type { PluginFault } from "../../simulator/phone/plugin";
import { World } from "../../simulator/world";
import { appVersion } from "./app-version";
import { appGitCommitInfo } from "./custom-configuration";
import { displayCutout } from "./display-cutout";
import { secureStore } from "./secure-store";
import { splashScreen } from "./splash-screen";
import { twentyFourHour } from "./twenty-four-hour";

let world: World;
let uninstall: (() => void) | undefined;

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, "warn").mockReturnValue();
  vi.spyOn(console, "log").mockReturnValue();
  world = new World();
  world.phone.cutout = 44;
  world.phone.uses24Hour = true;
});
afterEach(() => {
  uninstall?.();
  world.end();
  vi.useRealTimers();
});

const start = (service?: string, fault?: PluginFault) => {
  if (service && fault) world.phone.faults.set(service, fault);
  uninstall = installShell(world.phone);
};

/**
 * The call has already begun when it is passed in, so its time limit is running as the clock
 * moves. The 8000 ms are as long as the key store's read limit, the longest that these tests meet.
 */
const settled = async <Answer>(answer: Promise<Answer>) => {
  await vi.advanceTimersByTimeAsync(8000);
  return answer;
};

test("the phone's plugins answer", async () => {
  start();
  expect(appVersion.text()).toBe("1.0.0.1");
  expect(await settled(appGitCommitInfo())).toBe("simulated");
  expect(await settled(displayCutout.getCutoutInfo())).toEqual({ top: 44 });
  expect(await settled(twentyFourHour.is24Hour())).toBe(true);
});

test.each(["missing", "failing", "silent"] as const)(
  "a %s plugin gives way to its stand-in",
  async (fault) => {
    for (const service of world.phone.services) world.phone.faults.set(service, fault);
    start();
    if (fault === "missing") expect(appVersion.text()).toBe("1.2.3.123456");
    expect(await settled(appGitCommitInfo())).toBe("");
    expect(await settled(displayCutout.hasCutout())).toBe(false);
    expect(await settled(twentyFourHour.is24Hour())).toBe(false);
    await expect(settled(splashScreen.hide())).resolves.toBeUndefined();
  },
);

test.each(["failing", "silent"] as const)("a %s key store never hangs", async (fault) => {
  start("SecureStorePlugin", fault);
  expect(await settled(secureStore.setObject("key", "value"))).toBe(false);
  // The catch is attached before the clock moves; otherwise the read would reject during the wait
  // with nobody handling it.
  const read = secureStore.getObject("key").catch(() => "no answer");
  // A silent store runs into the time limit, and `getObject` throws that `TimedOut` on. A failure
  // that the store reports is only logged and gives undefined.
  expect(await settled(read)).toBe(fault === "silent" ? "no answer" : undefined);
  await expect(settled(secureStore.removeObject("key"))).resolves.toBeUndefined();
});
