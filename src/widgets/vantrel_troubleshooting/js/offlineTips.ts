import { html } from "lit-html";
import { icon } from "../../../partials/icon";
import type { OptionsOf } from "../../../runtime/screenPaths";
import { markup, t } from "../../../runtime/text/translate";
import { routerIconOf } from "../../../shared/routerIcons";
import { getUrlForKbByArticle, linkToExternalWebsite } from "../../../shared/sharedFunctions/webPages";
import { linked, type Step } from "../../../shared/stepLayout";
import { removeNode } from "../../../shared/troubleshooting/removeNode";
import { TroubleshootingPage, tip } from "./troubleshootingPage";

/** What to check when a child node is offline, and the way to remove it. */
export class OfflineTips extends TroubleshootingPage<
  "REMOVE" | "LEARN",
  OptionsOf<"vantrel_troubleshooting/offlineTips">
> {
  override viewName = "offlineTips";
  readonly answers = {
    REMOVE: () => removeNode(this.sandbox, this.options.additionalData.networkDevice),
    LEARN: () => linkToExternalWebsite(getUrlForKbByArticle("333430#Q2NodeConnection")),
    CLOSE: () => this.backButtonCallback(),
  };

  step(): Step<"REMOVE"> {
    const { deviceName, additionalData } = this.options;
    return {
      title: t("Let's check a few things"),
      body: [
        html`
          <div class="offlineNode">
            ${icon(routerIconOf(additionalData.networkDevice.modelNumber))}
            <bdi>${deviceName}</bdi>
            <span class="statusDot" role="img" aria-label=${t("Offline")}></span>
          </div>
        `,
        tip(t("Power is on"), t("Make sure all node power cords are plugged in and the light is on.")),
        tip(
          t("Nodes are within range"),
          t("Nodes with weak signals can't talk to other nodes and appear offline."),
          linked(
            "LEARN",
            markup(
              "If you recently moved any nodes, try moving them back or to a better location. Also remove any obstacles that may be blocking the signal. <span class='link'>Learn more</span>",
            ),
          ),
        ),
        tip(
          t("If they are still offline, your nodes may need a refresh."),
          t("Unplug and plug them back in."),
        ),
      ],
      others: [["REMOVE", t("Remove node from network")]],
    };
  }
}
