/*
 * Opens web pages over the app through the browser plugin and offers this to screens as a utility.
 * Unless the caller passes its own options, they are put together at each call, from the platform,
 * the language and the text direction of that moment.
 */
import { type BrowserHandle, inAppBrowserPlugin } from "../../plugins/in-app-browser";
import type { Application } from "../../runtime/application";
import { device } from "../../runtime/device";
import { t } from "../../runtime/text/translate";
import { addUtilities } from "./utilities";

declare module "./utilities" {
  interface Utilities {
    inAppBrowser: {
      /** Shows a web page over the app. The handle tells when it closes; there is none outside the shell. */
      open(url: string, target?: string, options?: string): BrowserHandle | undefined;
    };
  }
}

/**
 * One comma-separated list of `name=value` pairs. Only iOS gets a caption for the close button,
 * and it hides the location bar that other platforms show.
 */
function usualOptions(): string {
  const isApple = device.os === "ios";
  return [
    "clearcache=no,toolbar=yes",
    `location=${isApple ? "no" : "yes"}`,
    "toolbarcolor=#f6f6f6,urlcolor=#333333,navigationbuttoncolor=#000000,closebuttoncolor=#000000",
    "toolbarposition=top",
    ...(isApple ? [`closebuttoncaption=${t("Done")}`] : []),
    ...(document.documentElement.classList.contains("rightToLeft") ? ["lefttoright=yes"] : []),
  ].join(",");
}

/**
 * Options from the caller replace the usual ones as a whole; nothing is merged.
 */
export function open(url: string, target = "_blank", options = usualOptions()): BrowserHandle | undefined {
  console.log("InAppBrowser:: opening url:", url);
  return inAppBrowserPlugin.open(url, target, options);
}

export const inAppBrowser = {
  initialize: (app: Application): void => addUtilities(app, { inAppBrowser: { open } }),
};
