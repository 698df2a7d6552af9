/*
 * Stands in for both status bar plugins with one shared no-op, so callers can await the calls
 * without a shell.
 */
import type { StatusBarManagerPlugin, StatusBarPlugin } from "./definitions";

const nothing = async () => {};

export const webStatusBar: StatusBarPlugin = { hide: nothing, show: nothing, styleLightContent: nothing };

export const webStatusBarManager: StatusBarManagerPlugin = {
  show: nothing,
  setColor: nothing,
  setTranslucent: nothing,
  setTransparent: nothing,
};
