import type { AppVersionPlugin } from "./definitions";
import { webAppVersion } from "./web";

export type * from "./definitions";

/** The shell says this by itself: start-up needs it before any plugin could answer. */
export const appVersion: AppVersionPlugin = {
  text() {
    const version = window.nativeShell?.appVersion;
    const text = version ? `${version.version}.${version.build}` : webAppVersion.text();
    console.log("Getting app version string", text);
    return text;
  },
};
