import wifiOff from "icon:wifi_off";
import { nothing } from "lit-html";
import { notice } from "../../../extensions/connectivity/overlays/notice";
import { t } from "../../../runtime/text/translate";
import { action, actions, ConnectivityPage } from "./connectivityPage";

/** Signed in with the router's password, but the phone does not reach the router. */
export class LocalNotBehindRouter extends ConnectivityPage {
  override viewName = "localNotBehindRouter";

  override content() {
    const { routerName } = this;
    return notice(
      wifiOff,
      routerName
        ? t("You aren't connected to {routerName}", { routerName })
        : t("You aren't connected to your router"),
      t("Check your Wi-Fi settings on your device."),
    );
  }

  /** It may have replaced the one of the sign-in, under the same name. */
  get #isAtAnotherRouter(): boolean {
    const { serialNumber } = this.context.credentials;
    return this.sandbox.discoveredRouters
      .getAdminable()
      .some(({ info }) => info.serialNumber !== serialNumber);
  }

  override footer() {
    const { isBusy } = this;
    return actions(
      action("TRYAGAIN", t("Check connection"), { isMain: true, waits: true, isBusy }),
      this.#isAtAnotherRouter
        ? action("LOGOUT", t("Or login with router password"), { value: "vantrel_login/adminLogin" })
        : nothing,
      action("LOGOUT", t("Log in to your cloud account"), { value: "vantrel_login/cloudLogin" }),
      action("LOGOUT", t("Create a cloud account"), { value: "vantrel_login/signup" }),
    );
  }
}
