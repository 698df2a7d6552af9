import check from "icon:check_circle";
import chevronRight from "icon:chevron_right";
import speed from "icon:speed";
import channels from "icon:wifi_channel";
import { html, nothing, type SVGTemplateResult } from "lit-html";
import { icon } from "../../../../partials/icon";
import { t } from "../../../../runtime/text/translate";
import { checkSpeedCheckSupported } from "../../../../shared/sharedFunctions/nodes";
import type { Step } from "../../../../shared/stepLayout";
import { isChecked } from "../../../../shared/troubleshooting/record";
import { TroubleshootingPage } from "../troubleshootingPage";
import { closeTroubleshooter, logExitTroubleShooting } from "./leaving";

type Event = "SPEED" | "CHANNELS" | "NEXT";

const tool = (event: Event, drawing: SVGTemplateResult, title: string, isDone: boolean) => html`
  <button class="row" data-event=${event}>
    ${icon(drawing)}
    <span class="text"><span class="title">${title}</span></span>
    ${isDone ? html`<span class="checked">${icon(check)} ${t("Checked")}</span>` : nothing}
    ${icon(chevronRight, { directed: true })}
  </button>
`;

/** The checklist: it hands the user to the speed check and the channel finder, which lead back here. */
export class ConfirmNotNetwork extends TroubleshootingPage<Event> {
  override viewName = "confirmNotNetwork";
  readonly answers = {
    SPEED: () => this.#checkSpeed(),
    CHANNELS: () => this.navigate("vantrel_wireless/channelOptimizer", { troubleshooting: true }),
    NEXT: () => this.navigate("vantrel_troubleshooting/checkDevice"),
    CLOSE: closeTroubleshooter,
  };

  override backButtonCallback(): void {
    logExitTroubleShooting();
    this.sandbox.history.back("vantrel_troubleshooting/troubleshooter");
  }

  step(): Step<Event> {
    const isMesh = this.sandbox.connectivity.isNodesRouter;
    const isDone = isChecked("speedTest") && (!isMesh || isChecked("channelFinder"));
    return {
      title: t("First, let's confirm it's not the network"),
      lines: [t("Use these tools to rule out your ISP or surrounding channel interference.")],
      body: html`
        <div class="card">
          ${tool("SPEED", speed, t("Check internet speeds"), isChecked("speedTest"))}
          ${isMesh ? tool("CHANNELS", channels, t("Optimize channels"), isChecked("channelFinder")) : nothing}
        </div>
      `,
      main: isDone && ["NEXT", t("Continue")],
      others: [!isDone && ["NEXT", t("Skip")]],
    };
  }

  #checkSpeed(): void {
    const byRouter = this.sandbox.connectivity.isBehindRouter ? "selection" : "intro";
    const view = checkSpeedCheckSupported() === "external" ? "introThirdParty" : byRouter;
    this.navigate(`vantrel_nodes_speed_test/${view}`, {
      troubleshooting: true,
      backButtonPath: this.entry.path,
    });
  }
}
