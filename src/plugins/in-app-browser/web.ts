import type { InAppBrowserPlugin } from "./definitions";

export const webInAppBrowser: InAppBrowserPlugin = {
  open(url) {
    window.open(url, "_blank", "noopener");
    return undefined;
  },
};
