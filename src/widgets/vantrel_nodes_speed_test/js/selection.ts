import chevronRight from "icon:chevron_right";
import { html, nothing } from "lit-html";
import { icon } from "../../../partials/icon";
import { t } from "../../../runtime/text/translate";
import { linePicture } from "./pictures";
import { SpeedTestPage } from "./speedTestPage";

const card = (from: "router" | "device", title: string, subtitle: string, tip: unknown = nothing) => html`
  <button class="card way ${from}Way">
    ${linePicture(from)}
    <span class="row">
      <span class="text"><span class="title">${title}</span> <span class="subtitle">${subtitle}</span></span>
      ${icon(chevronRight, { directed: true })}
    </span>
    ${tip}
  </button>
`;

/** The choice between the router's own check and one on the phone */
export class Selection extends SpeedTestPage {
  override viewName = "selection";
  override events = {
    "tap .routerWay": () => this.#choose("vantrel_nodes_speed_test/intro"),
    "tap .deviceWay": () => this.#choose("vantrel_nodes_speed_test/introThirdParty"),
  };

  override content() {
    const tip = html`
      <span class="tip">
        <strong>${t("TIP")}</strong>
        ${t("This is useful when checking speeds on devices located in corners of your home.")}
      </span>
    `;
    return html`
      <h2 class="claim">${t("There are two ways to check your speeds")}</h2>
      ${card("router", t("Router to Internet"), t("Measure the speeds you signed up for with your ISP."))}
      ${card("device", t("Device to Internet"), t("Measure the speeds your device is currently getting."), tip)}
    `;
  }

  override afterOpen(): void {
    if (!this.sandbox.connectivity.isBehindRouter) void this.#refuse();
  }

  async #refuse(): Promise<void> {
    const isConfirmed = await this.sandbox.dialog.alert({
      title: t("Can't run Speed Check"),
      message: t(
        "You must be connected to your home router to run speed check. This feature tests your home network's internet upload and download speeds. It is not available for remote connections.",
      ),
      buttonLabels: { confirm: t("Ok") },
    });
    if (isConfirmed && this.isOpen) this.backButtonCallback();
  }

  #choose(path: `vantrel_nodes_speed_test/${"intro" | "introThirdParty"}`): void {
    const { troubleshooting } = this;
    this.navigate(path, { troubleshooting, backButtonPath: "vantrel_nodes_speed_test/selection" });
  }
}
