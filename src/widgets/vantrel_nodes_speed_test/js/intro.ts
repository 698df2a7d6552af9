import { html, nothing } from "lit-html";
import { t } from "../../../runtime/text/translate";
import { checkSpeedCheckSupported } from "../../../shared/sharedFunctions/nodes";
import { linePicture, providerLogo } from "./pictures";
import { SpeedTestPage } from "./speedTestPage";

/** Starts the router's own check. */
export class Intro extends SpeedTestPage {
  override viewName = "intro";
  override events = {
    "tap .start": () => this.navigate("vantrel_nodes_speed_test", { troubleshooting: this.troubleshooting }),
  };

  override content() {
    return html`
      <h2 class="claim">${t("See if you're getting what you signed up for with your ISP.")}</h2>
      ${linePicture("router")}
    `;
  }

  override footer() {
    return html`
      <footer>
        <button class="button primary start">${t("Start Speed Check")}</button>
        ${checkSpeedCheckSupported() === "samknows" ? nothing : html`<p class="provider">${providerLogo()}</p>`}
      </footer>
    `;
  }
}
