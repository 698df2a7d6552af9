import { callPlugin, hasPlugin } from "../shell";
import type { NativeSettingsPlugin } from "./definitions";

export type * from "./definitions";

const service = "NativeSettingsPlugin";

/** A browser has no such settings: look at `isPresent` first. */
export const nativeSettings: NativeSettingsPlugin = {
  get isPresent() {
    return hasPlugin(service);
  },
  open: (page) => callPlugin(service, "open", page),
};
