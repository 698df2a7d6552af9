import { refreshDevice } from "../../src/runtime/device";
import type { Phone } from "./phone";

/**
 * Puts the phone's shell into the test's own page, without a server between them. Gives what to do when the test
 * is over.
 */
export function installShell(phone: Phone): () => void {
  const stops: (() => void)[] = [];
  /** Answers do not reach a page that is gone. */
  let isOpen = true;
  stops.push(
    phone.events.on("event", (name, fields) =>
      document.dispatchEvent(Object.assign(new Event(name), fields)),
    ),
  );
  window.device = phone.device;
  window.nativeShell = {
    services: phone.services,
    appVersion: phone.appVersion,
    exec(onSuccess, onFailure, service, action, args) {
      if (phone.isSubscription(service, action)) {
        stops.push(phone.follow(service, action, args, onSuccess));
      } else {
        phone.exec(service, action, args).then(
          (answer) => isOpen && onSuccess(answer),
          (error: Error) => isOpen && onFailure(error.message),
        );
      }
    },
  };
  if (phone.hasHost) {
    const tell = (action: string) => (message: unknown) => phone.host.receive(action, message);
    window.Bridge = {
      bindListener: (listener) => stops.push(phone.events.on("hostEvent", listener)),
      navigateNativeView: tell("navigateNativeView"),
      manageWebview: tell("manageWebview"),
      webViewStatusListener: tell("webViewStatusListener"),
      receiveWebViewData: tell("receiveWebViewData"),
      clearWebViewData: tell("clearWebViewData"),
    };
  }
  refreshDevice();
  return () => {
    isOpen = false;
    for (const stop of stops) stop();
    delete window.nativeShell;
    delete window.device;
    delete window.Bridge;
    refreshDevice();
  };
}
