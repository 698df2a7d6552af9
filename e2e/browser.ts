import { type Browser, chromium } from "playwright-core";

const disabledFeatures = [
  // Every context is a window, which would load its address bar's popups as web pages: that costs more than the app.
  ...["WebUIOmniboxPopup", "WebUIOmniboxAimPopup", "WebUIOmniboxFullPopup", "PreloadTopChromeWebUI"],
  "SpareRendererForSitePerProcess",
  // Sends each of the page's calls to the phone through one more process.
  "KeepAliveInBrowserMigration",
  // This list replaces Playwright's own. From that: no held-back frames, and no requests of the browser's own.
  ...[
    "PaintHolding",
    "AvoidUnnecessaryBeforeUnloadCheckSync",
    "DestroyProfileOnBrowserClose",
    "HttpsUpgrades",
  ],
  ...["AimEnabled", "LensOverlay", "MediaRouter", "NetworkTimeServiceQuerying", "OptimizationHints"],
  "PreconnectToSearch",
];

let browser: Promise<Browser> | undefined;

/** One Chromium for all tests of a worker. It ends with the worker. */
export function sharedBrowser(): Promise<Browser> {
  browser ??= chromium.launch({
    executablePath: process.env["CHROMIUM"] ?? "/usr/bin/chromium",
    args: ["--disable-gpu", `--disable-features=${disabledFeatures}`],
  });
  return browser;
}
