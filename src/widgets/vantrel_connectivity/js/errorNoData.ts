import disconnected from "icon:signal_disconnected";
import { html, nothing } from "lit-html";
import { notice } from "../../../extensions/connectivity/overlays/notice";
import { t } from "../../../runtime/text/translate";
import { action, actions, ConnectivityPage } from "./connectivityPage";

/** The phone has neither Wi-Fi nor mobile data. */
export class ErrorNoData extends ConnectivityPage {
  override viewName = "errorNoData";
  #hasTriedAgain = false;

  override listen(): void {
    const show = (hasTriedAgain: boolean) => () => {
      this.#hasTriedAgain = hasTriedAgain;
      this.update();
    };
    this.listenTo(this.sandbox.globalEvent, "showConnectionRetries", show(true));
    this.listenTo(this.sandbox.globalEvent, "hideConnectionRetries", show(false));
  }

  override content() {
    return notice(
      disconnected,
      t("Your device has no internet connection"),
      t("Please connect to Wi-Fi or turn on your mobile data."),
    );
  }

  override footer() {
    const { isBusy } = this;
    return actions(
      html`
        <p class="errorMsg" role="status">
          ${this.#hasTriedAgain && !isBusy ? t("No connection detected. Please try again.") : nothing}
        </p>
      `,
      action("NEXT", t("I've done this"), { isMain: true, waits: true, isBusy }),
    );
  }
}
