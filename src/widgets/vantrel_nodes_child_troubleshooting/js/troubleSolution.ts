import placement from "../../../assets/setup/placement.svg";
import restart from "../../../assets/setup/restart.svg";
import { getPictureByModelNumber } from "../../../extensions/productConfig/pictures";
import { getTemplateVars } from "../../../extensions/productConfig/templateVars";
import { globalEvent } from "../../../runtime/globalEvent";
import type { OptionsOf } from "../../../runtime/screenPaths";
import { t } from "../../../runtime/text/translate";
import { getNodeModelNumber } from "../../../shared/sharedFunctions/nodes";
import type { Step } from "../../../shared/stepLayout";
import { reconnectCheck } from "../../../shared/troubleshooting/reconnectCheck";
import { WizardPage } from "../../../shared/troubleshooting/wizardPage";
import { isNodeOnline, welcomeBack } from "./nodeBack";

/** One thing to try, and the wait for the node that follows it. */
export class TroubleSolution extends WizardPage<
  "CHECK",
  OptionsOf<"vantrel_nodes_child_troubleshooting/troubleSolution">
> {
  override viewName = "troubleSolution";
  override eraseFromHistory = true;
  readonly answers = { CHECK: () => this.#checkChildConnection() };

  step(): Step<"CHECK"> {
    return this.options.templateToRender === "moveNode"
      ? {
          title: t("Move nodes"),
          lines: [
            t(
              "If you recently moved any nodes, try moving them back or to another location. Also, remove any obstacles that may be blocking the signal.",
            ),
          ],
          picture: placement,
          main: ["CHECK", t("Okay, Try It Now")],
        }
      : {
          title: t("Restart your node"),
          lines: [t("The easiest way is to unplug the power cable and plug it back in.")],
          picture: restart,
          main: ["CHECK", t("I've Done This")],
        };
  }

  async #checkChildConnection(): Promise<void> {
    const node = this.options.networkDevice;
    const { txtWaiting, txtRestart } = getTemplateVars({ screenId: "CNO_010" });
    const isBack = await reconnectCheck({
      titles: { waiting: txtWaiting, trying: txtRestart },
      picture: getPictureByModelNumber(getNodeModelNumber(node)),
      isOnline: () => isNodeOnline(node),
      signal: this.untilClosed(),
    });
    if (!this.isShown) return;
    if (isBack) welcomeBack(node);
    else {
      globalEvent.emit("failChild");
      this.sandbox.history.back("vantrel_nodes_child_troubleshooting");
    }
  }
}
