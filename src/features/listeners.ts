import { vrex } from "../corvex-lib/corvex-vrex";
import type { Sandbox } from "../runtime/sandbox";
import { settings } from "../runtime/settings";
import { cloud } from "../vrex-js/cloud-rest";

/** Ties the services together, once all of them are installed. */
export function initListeners(sandbox: Sandbox): void {
  const { globalEvent, uiInterface, device } = sandbox;
  sandbox.connectivity?.init();
  void sandbox.util.is24Hour.getSettings();
  vrex.setOptions({
    uiInterruptionStarted(sideEffects) {
      globalEvent.emit("uiInterruptionStarted");
      if (!document.querySelector(".smartPopup")) uiInterface.showSpinner();
      vrex.getOptions().connectToWiFiNetwork?.(sideEffects);
    },
    uiInterruptionFinished() {
      globalEvent.emit("uiInterruptionFinished");
      uiInterface.hideSpinner();
    },
  });
  cloud.setAuth(settings.cloudClientId[device.os === "android" ? "android" : "ios"]);
  void sandbox.util.keyboard.hideAccessoryBar();
}
