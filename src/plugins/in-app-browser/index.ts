import { Emitter } from "../../runtime/emitter";
import { followPlugin, hasPlugin } from "../shell";
import type { BrowserHandle, InAppBrowserPlugin } from "./definitions";
import { webInAppBrowser } from "./web";

export type * from "./definitions";

const service = "InAppBrowserPlugin";

export const inAppBrowserPlugin: InAppBrowserPlugin = {
  open(url, target, options) {
    if (!hasPlugin(service)) return webInAppBrowser.open(url, target, options);
    const handle: BrowserHandle = new Emitter();
    const onEvent = ({ type }: { type: string }) => {
      if (type === "exit") handle.emit("exit");
    };
    followPlugin(service, "open", onEvent, url, target, options);
    return handle;
  },
};
