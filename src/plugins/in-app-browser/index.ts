import { Emitter } from "../../runtime/emitter";
import { inTime } from "../../runtime/inTime";
import { callPlugin, followPlugin, hasPlugin } from "../shell";
import type { BrowserHandle, InAppBrowserPlugin } from "./definitions";
import { webInAppBrowser } from "./web";

export type * from "./definitions";

const service = "InAppBrowserPlugin";

type BrowserEvent = { type: "exit" } | { type: "loadstart" | "loadstop" | "loaderror"; url: string };

export const inAppBrowserPlugin: InAppBrowserPlugin = {
  open(url, target, options) {
    if (!hasPlugin(service)) return webInAppBrowser.open(url, target, options);
    const handle: BrowserHandle = new Emitter();
    const onEvent = (event: BrowserEvent) =>
      event.type === "exit" ? handle.emit("exit") : handle.emit(event.type, event.url);
    followPlugin(service, "open", onEvent, url, target, options);
    return handle;
  },
  executeScript: (code) => inTime(callPlugin(service, "executeScript", code)),
  insertCSS: (code) => inTime(callPlugin(service, "insertCSS", code)),
  close: () => inTime(callPlugin(service, "close")),
  deleteCookies: (url, names) => inTime(callPlugin(service, "deleteCookies", url, names)),
};
