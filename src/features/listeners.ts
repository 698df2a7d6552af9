/*
 * Connects services that are already installed: it starts the optional ones where they exist,
 * turns the interruption callbacks of `vrex` into global events and gives `cloud` its client id.
 * The interruption callbacks run later, whenever `vrex` calls them.
 */
import { vrex } from "../corvex-lib/corvex-vrex";
import type { Sandbox } from "../runtime/sandbox";
import { settings, withTools } from "../runtime/settings";
import { cloud } from "../vrex-js/cloud-rest";

declare global {
  interface Window {
    /** For tests and the developer's console; not in the release build. */
    sandbox?: Sandbox;
  }
}

/** Ties the services together, once all of them are installed. */
export function initListeners(sandbox: Sandbox): void {
  const { globalEvent, uiInterface, device } = sandbox;
  if (withTools) window.sandbox = sandbox;
  sandbox.connectivity?.init();
  void sandbox.util.is24Hour.getSettings();
  sandbox.sendFeedback?.enableQuickFeedback();
  // Each call makes a new promise, which the next `uiInterruptionFinished` settles; `once` leaves
  // no listener behind.
  const interruptionEnd = () =>
    new Promise<void>((resolve) => globalEvent.once("uiInterruptionFinished", resolve));
  vrex.setOptions({
    uiInterruptionStarted(sideEffects) {
      globalEvent.emit("uiInterruptionStarted");
      void uiInterface.during("", interruptionEnd);
      vrex.getOptions().connectToWiFiNetwork?.(sideEffects);
    },
    uiInterruptionFinished: () => globalEvent.emit("uiInterruptionFinished"),
  });
  // Every system other than Android takes the iOS id.
  cloud.setAuth(settings.cloudClientId[device.os === "android" ? "android" : "ios"]);
  void sandbox.util.keyboard.hideAccessoryBar();
}
