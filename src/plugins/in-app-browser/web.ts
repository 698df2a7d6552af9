/*
 * Opens the page in a new tab, without a handle.
 */
import type { InAppBrowserPlugin } from "./definitions";

export const webInAppBrowser: Pick<InAppBrowserPlugin, "open"> = {
  open(url) {
    window.open(url, "_blank", "noopener");
    return undefined;
  },
};
