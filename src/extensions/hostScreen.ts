import { host } from "../runtime/device";
import { globalEvent } from "../runtime/globalEvent";
import { session } from "../runtime/store";

/** The iPhone's host has a screen of its own in front of the web view. */
export const isHostInFront = (): boolean => session.get("isNativeView") === "true";

const isAnyOpen = () =>
  document.querySelector(":is(dialog.popup, .connectivity.overlay):not(.leaving)") !== null;

/** Set while the web view stays in front only for dialogs and overlays */
let stopWaiting: (() => void) | undefined;

/** For a dialog that would otherwise open unseen behind the host's screen. That returns after the last dialog. */
export function showOverHost(): void {
  if (!isHostInFront()) return;
  host()?.manageWebview("show");
  returnAfterDialogs();
}

/** Hides the web view as soon as no dialog or overlay is open, unless the app has opened a screen meanwhile. */
export function returnToHost(): void {
  stopWaiting?.();
  stopWaiting = undefined;
  if (!isHostInFront()) return;
  if (isAnyOpen()) returnAfterDialogs();
  else host()?.manageWebview("hide");
}

function returnAfterDialogs(): void {
  // In the next task: a dialog closes before the one that follows it opens.
  stopWaiting ??= globalEvent.on("dialog:closed", () => setTimeout(() => stopWaiting && returnToHost()));
}
