import { pluginOr } from "../shell";
import { webStatusBar, webStatusBarManager } from "./web";

export type * from "./definitions";

export const statusBar = pluginOr("StatusBarPlugin", webStatusBar);
export const statusBarManager = pluginOr("StatusBarManagerPlugin", webStatusBarManager);
