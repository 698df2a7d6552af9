import { html } from "lit-html";
import { navigate } from "../../../runtime/navigate";
import type { OptionsOf } from "../../../runtime/screenPaths";
import { settings } from "../../../runtime/settings";
import { markup, t } from "../../../runtime/text/translate";
import { getUrlForKbByArticle } from "../../../shared/sharedFunctions/webPages";
import { linked, option, type Step } from "../../../shared/stepLayout";
import { StepPage } from "../../../shared/stepPage";
import { addChild } from "./addChild";

export class TurnOffDfs extends StepPage<"goOn" | "article"> {
  readonly answers = {
    goOn: () =>
      navigate("vantrel_add_devices/setupSelection", {
        methodToCall: "extendNimbraSystem",
        skipDfsCheck: true,
      }),
    article: () => this.sandbox.util.inAppBrowser.open(getUrlForKbByArticle(settings.dfsArticle)),
  };

  step(): Step<"goOn"> {
    return {
      title: t("Turn off DFS to add a node"),
      lines: [
        t(
          "Your parent node won't be able to communicate with your new node if it's on a DFS channel, so DFS needs to be turned off while adding nodes.",
        ),
        t("To turn this feature off, go to:"),
        html`<b>${t("Wi-Fi Settings -> Advanced Wi-Fi Settings -> DFS")}</b>`,
        linked(
          "article",
          markup(
            "If you want to turn on DFS after adding the node, be sure the new node <span>supports DFS</span> or you might have connectivity problems.",
          ),
        ),
      ],
      main: ["goOn", t("Continue Anyway")],
    };
  }
}

export class SetupSelection extends StepPage<
  "extendNimbraSystem" | "replaceMaster",
  OptionsOf<"vantrel_add_devices/setupSelection">
> {
  readonly answers = {
    extendNimbraSystem: () => {
      const { skipDfsCheck } = this.options;
      // A later tap checks again.
      delete this.options.skipDfsCheck;
      delete this.options.methodToCall;
      addChild(this.sandbox, skipDfsCheck);
    },
    replaceMaster: () => navigate("vantrel_add_devices/replaceSystemInfo"),
  };
  override callable = { extendNimbraSystem: this.answers.extendNimbraSystem };

  step(): Step {
    return {
      title: t("Tell us why you're adding a node"),
      body: [
        option("extendNimbraSystem", t("To extend my Wi-Fi with a new child node")),
        option("replaceMaster", t("To improve my network by replacing the parent node")),
      ],
    };
  }
}
