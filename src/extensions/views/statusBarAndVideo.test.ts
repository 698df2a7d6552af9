import { afterEach, expect, test, vi } from "vitest";
import { device } from "../../runtime/device";
import type { NativeShell } from "../../runtime/globals";
import { updateIOSStatusBar } from "./statusBarAndVideo";

const manageWebview = vi.fn();
const shell = (services: string[]) => ({ services, exec: vi.fn() }) as unknown as NativeShell;

afterEach(() => {
  device.os = "web";
  delete window.nativeShell;
  delete window.Bridge;
  manageWebview.mockClear();
});

test.each([
  ["ios", "dark", undefined, "statusBarDark"],
  ["ios", "light", undefined, "statusBarLight"],
  ["ios", "dark", "lightContent", "statusBarLight"],
  ["ios", "light", "darkContent", "statusBarDark"],
  ["android", "dark", undefined, undefined],
] as const)("%s, a %s screen, style %s: %s", (os, colorStyle, style, message) => {
  device.os = os;
  window.nativeShell = shell(["StatusBarPlugin"]);
  window.Bridge = { manageWebview } as never;
  updateIOSStatusBar({ colorStyle }, style && { style });
  expect(manageWebview.mock.calls).toEqual(message ? [[message]] : []);

  window.nativeShell = shell([]);
  updateIOSStatusBar({ colorStyle });
  expect(manageWebview).toHaveBeenCalledTimes(message ? 1 : 0);
});
