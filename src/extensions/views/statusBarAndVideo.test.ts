import { afterEach, expect, test, vi } from "vitest";
import { device } from "../../runtime/device";
import { globalEvent } from "../../runtime/globalEvent";
import type { NativeShell } from "../../runtime/globals";
import { startVideoListeners, updateIOSStatusBar } from "./statusBarAndVideo";

const manageWebview = vi.fn();
const shell = (services: string[]) => ({ services, exec: vi.fn() }) as unknown as NativeShell;

afterEach(() => {
  vi.useRealTimers();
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

test("a video shows once it runs, rests with the app, and stays still after its screen has closed", () => {
  vi.useFakeTimers();
  const calls: string[] = [];
  const note = (name: string) => async () => void calls.push(name);
  const video = document.createElement("video");
  Object.assign(video, { className: "hidden", load: note("load"), play: note("play"), pause: note("pause") });
  const stop = startVideoListeners(video);
  for (const name of ["canplay", "playing"]) video.dispatchEvent(new Event(name));
  expect(video.className).toBe("hidden");
  vi.advanceTimersByTime(100);
  expect(video.className).toBe("");

  globalEvent.emit("onPause");
  globalEvent.emit("onResume");
  stop();
  globalEvent.emit("onResume");
  expect(calls).toEqual(["load", "play", "pause", "play", "pause"]);
});
