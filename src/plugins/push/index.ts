import { Emitter } from "../../runtime/emitter";
import { inTime } from "../../runtime/inTime";
import { callPlugin, hasPlugin, subscribePlugin } from "../shell";
import type { PushEvents, PushHandle, PushOptions, PushPlugin } from "./definitions";

export type * from "./definitions";

const service = "PushPlugin";

function init(options: PushOptions): PushHandle {
  const handle: PushHandle = new Emitter();
  const globalCallbacks = Object.values(options.ios.categories)
    .flatMap((buttons) => Object.values(buttons).map(({ callback }) => callback))
    .filter((callback) => callback.includes("."));
  const onEvent = ({ name, data }: { name: keyof PushEvents; data: never }) => {
    if (globalCallbacks.includes(name)) callGlobal(name, data);
    else handle.emit(name, data);
  };
  // The caller subscribes to the handle before its first event.
  queueMicrotask(() =>
    subscribePlugin(service, "init", [options], onEvent, ({ message }) => handle.emit("error", { message })),
  );
  return handle;
}

function callGlobal(name: string, data: unknown): void {
  const found = name.split(".").reduce<unknown>((owner, key) => Object(owner)[key], window);
  if (typeof found === "function") found(data);
}

/** A browser gets no push messages: look at `isPresent` first. */
export const push: PushPlugin = {
  get isPresent() {
    return hasPlugin(service);
  },
  init,
  hasPermission: () => inTime(callPlugin(service, "hasPermission")),
  finish: () => callPlugin(service, "finish"),
  createChannel: (channel) => callPlugin(service, "createChannel", channel),
};
