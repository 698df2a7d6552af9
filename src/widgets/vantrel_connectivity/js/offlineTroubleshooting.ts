import cable from "icon:cable";
import power from "icon:power";
import restartAlt from "icon:restart_alt";
import { html, nothing } from "lit-html";
import { t } from "../../../runtime/text/translate";
import { action, actions, ConnectivityPage, choice } from "./connectivityPage";

/** The things to try, one by one. */
export class OfflineTroubleshooting extends ConnectivityPage {
  override viewName = "offlineTroubleshooting";
  override headerText = "Let's try a few things";

  override hasBackButton() {
    return true;
  }

  /** The user has tried one of them, and it did not help. */
  get #isBack(): boolean {
    return this.context.isOfflineFromTroubleshooting;
  }

  override content() {
    return [
      this.#isBack
        ? html`<p class="errorMsg" role="status">${t("No internet connection detected.")}</p>`
        : nothing,
      choice({
        event: "WIRING",
        title: t("Check your wiring"),
        text: t("Make sure no wires got crossed, loosened, or disconnected"),
        drawing: cable,
      }),
      choice({
        event: "RESTARTMODEM",
        title: t("Restart your modem"),
        text: t("A fresh start can fix a lot of issues"),
        drawing: power,
      }),
      choice({
        event: "RESTART",
        title: t("Restart your router"),
        text: t("Sometimes that's all it takes"),
        drawing: restartAlt,
      }),
      // In the footer it would cover the last of them on a small phone.
      this.#isBack
        ? html`<p class="subline">${t("If none of these options work, then it's likely an issue with your internet service provider. Check the ISP's website for the best way to contact them.")}</p>`
        : nothing,
    ];
  }

  override footer() {
    return actions(action("TRYAGAIN", t("Check internet"), { isMain: true }));
  }
}
