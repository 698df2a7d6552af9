import restartAlt from "icon:restart_alt";
import { nothing } from "lit-html";
import { notice } from "../../../extensions/connectivity/overlays/notice";
import { hasNotComeBack, reboot } from "../../../extensions/connectivity/reboot";
import { t } from "../../../runtime/text/translate";
import { type IceMachineEvent, isBehindShownRouter } from "../../../shared/machines/iceMachine/context";
import { failureOf } from "../../../vrex-js/failure";
import { action, actions, ConnectivityPage } from "./connectivityPage";

/** Restarts the router where the app can, and says how to do it by hand where it can't. */
export class RouterRestart extends ConnectivityPage {
  override viewName = "routerRestart";
  override headerText = "Restart router";
  /** Without its line the router takes no order from the account. */
  #isRefused = false;

  override beforeRender() {
    this.#isRefused = false;
  }

  /** The user was away to restart the router by hand, and must not be offered the refused restart again. */
  override onResume(): void {}

  override hasBackButton() {
    return true;
  }

  get #canRestart(): boolean {
    const { hasDeviceInfoError, credentials } = this.context;
    if (this.#isRefused || hasDeviceInfoError) return false;
    return credentials.loginType !== "cloud" || isBehindShownRouter(this.context);
  }

  override content() {
    return notice(
      restartAlt,
      nothing,
      this.#canRestart
        ? t("Your network will power off an come on again. We'll check for internet automatically.")
        : t(
            "You will need to manually restart your router. Unplug it and plug it back in. Wait for the light to become solid before checking for internet.",
          ),
    );
  }

  override footer() {
    return actions(
      this.#canRestart
        ? action("RESTART", t("Restart"), { isMain: true })
        : action("DONE", t("Check internet"), { isMain: true }),
    );
  }

  override send(event: IceMachineEvent): void {
    if (event === "RESTART") void this.#restart();
    else super.send(event);
  }

  async #restart(): Promise<void> {
    try {
      if (!(await reboot(this))) return;
    } catch (failure) {
      if (failureOf(failure).kind === "refused") {
        this.#isRefused = true;
        this.update();
        return;
      }
      if (hasNotComeBack(failure) && this.context.credentials.loginType === "local") return;
    }
    this.send("DONE");
  }
}
