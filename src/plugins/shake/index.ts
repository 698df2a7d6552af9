import { messageOf } from "../../runtime/failures";
import { callPlugin, followPlugin, hasPlugin } from "../shell";
import type { ShakePlugin } from "./definitions";

export type * from "./definitions";

const service = "ShakePlugin";

export const shake: ShakePlugin = {
  startWatch(onShake, sensitivity) {
    if (hasPlugin(service)) followPlugin(service, "startWatch", onShake, sensitivity);
  },
  stopWatch() {
    if (!hasPlugin(service)) return;
    callPlugin(service, "stopWatch").catch((error) => console.warn("stopWatch failed", messageOf(error)));
  },
};
