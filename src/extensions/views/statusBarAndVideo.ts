import { hasPlugin } from "../../plugins/shell";
import { device, host } from "../../runtime/device";
import { globalEvent } from "../../runtime/globalEvent";
import type { ColorStyle } from "../../runtime/screens";

export interface StatusBarSettings {
  /** Colour of the clock and the battery: light on a dark screen. */
  style?: "lightContent" | "darkContent";
}

/** What the status bar adapts to. */
export interface StatusBarScreen {
  colorStyle?: ColorStyle;
  statusBarSettings?: StatusBarSettings | undefined;
}

/** On iOS the host colours the status bar to suit the screen or dialog on display. */
export function updateIOSStatusBar(
  view: StatusBarScreen,
  { style }: StatusBarSettings = view.statusBarSettings ?? {},
): void {
  if (device.os !== "ios" || !hasPlugin("StatusBarPlugin")) return;
  const isDark = (style ?? (view.colorStyle === "dark" ? "darkContent" : "lightContent")) === "darkContent";
  host()?.manageWebview(isDark ? "statusBarDark" : "statusBarLight");
}

/** Older phones show a black box until the video's first frame is decoded. */
function videoDelay(): number {
  if (device.os !== "android") return 100;
  return Number.parseInt(device.version, 10) <= 5 ? 1200 : 700;
}

/**
 * Plays the short video of a page or a dialog, reveals it once it runs, and pauses it with the app. Returns the
 * function that removes the listeners.
 */
export function startVideoListeners(video: HTMLVideoElement, delay = videoDelay()): () => void {
  const play = () =>
    void video.play().catch((error: unknown) => console.warn("a video does not play", error));
  const show = () => {
    video.classList.remove("hidden");
    const ratio = video.videoHeight / video.clientHeight;
    video.style.width = `${Math.trunc(video.videoWidth / ratio)}px`;
  };
  video.addEventListener("canplay", play, { once: true });
  video.addEventListener("playing", () => setTimeout(show, delay), { once: true });
  const endings = [globalEvent.on("onResume", play), globalEvent.on("onPause", () => video.pause())];
  video.load();
  return () => {
    for (const end of endings) end();
    video.pause();
  };
}
