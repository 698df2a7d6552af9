import { pluginOr } from "../shell";
import type { InstalledAppsPlugin } from "./definitions";

export type * from "./definitions";

export const installedApps = pluginOr<InstalledAppsPlugin>("InstalledAppsPlugin", {
  isInstalled: async () => undefined,
});
