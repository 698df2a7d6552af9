import publicOff from "icon:public_off";
import router from "icon:router";
import troubleshoot from "icon:troubleshoot";
import { nothing } from "lit-html";
import { notice } from "../../../extensions/connectivity/overlays/notice";
import { t } from "../../../runtime/text/translate";
import { isBehindShownRouter } from "../../../shared/machines/iceMachine/context";
import { action, actions, ConnectivityPage, choice } from "./connectivityPage";

/** The router has no internet, or is gone altogether. */
export class Offline extends ConnectivityPage {
  override viewName = "offline";

  override content() {
    const isCloudLogin = this.context.credentials.loginType === "cloud";
    const routerName = this.routerName || t("Your Router");
    return [
      notice(
        publicOff,
        t("{routerName} has no internet connection", { routerName }),
        isCloudLogin
          ? t("Check router power or if there is an ISP outage.")
          : t("There may be an ISP outage."),
      ),
      choice({
        event: "TROUBLESHOOT",
        title: t("Troubleshoot"),
        text: t("We'll walk you through common fixes."),
        drawing: troubleshoot,
      }),
      isCloudLogin
        ? action("LOGOUT", t("Or login with router password"), { value: "vantrel_login/adminLogin" })
        : nothing,
      choice({
        event: "UPGRADE",
        title: t("Replace Vantrel router/nodes"),
        text: t("Upgrade your existing mesh system. Import Wi-Fi settings for a seamless transition."),
        drawing: router,
      }),
    ];
  }

  override footer() {
    const { credentials, isLoggedIn } = this.context;
    const isLocal = credentials.loginType === "local" || isLoggedIn === "local";
    const canSwitch = credentials.loginType === "cloud" && !isBehindShownRouter(this.context);
    return actions(
      isLocal ? action("CONTINUEUSINGAPP", t("Continue without internet")) : nothing,
      canSwitch ? action("SWITCHNETWORK", t("Select a different network")) : nothing,
      action("LOGOUT", t("Log out"), { value: "/" }),
    );
  }
}
