import { host } from "../runtime/device";
import { session } from "../runtime/store";

/** The iPhone's host has a screen of its own in front of the web view. */
export const isHostInFront = (): boolean => session.get("isNativeView") === "true";

/** For a dialog or overlay that would otherwise open unseen behind the host's screen. */
export function showOverHost(): void {
  if (isHostInFront()) host()?.manageWebview("show");
}

/** Undoes `showOverHost`, unless the app has opened a screen meanwhile. */
export function returnToHost(): void {
  if (isHostInFront()) host()?.manageWebview("hide");
}
