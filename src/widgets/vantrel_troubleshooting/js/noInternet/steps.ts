import { html } from "lit-html";
import check from "../../../../assets/products/check.svg";
import plugIn from "../../../../assets/setup/plug-in.svg";
import sadCloud from "../../../../assets/setup/sad-cloud.svg";
import unplugBoth from "../../../../assets/setup/unplug-both.svg";
import { wiredMeshRouter } from "../../../../extensions/productConfig/pictures";
import { getTemplateVars } from "../../../../extensions/productConfig/templateVars";
import type { OptionsOf } from "../../../../runtime/screenPaths";
import { t } from "../../../../runtime/text/translate";
import type { Step } from "../../../../shared/stepLayout";
import { NoInternetPage } from "./noInternetPage";
import { isLineConnected } from "./tryToReconnect";

export class StartCheckYourSetup extends NoInternetPage<"NEXT"> {
  override viewName = "startCheckYourSetup";
  readonly answers = {
    NEXT: () => this.navigate("vantrel_troubleshooting/tryToReconnect", { twoMins: false }),
    CLOSE: this.leave,
  };

  step(): Step<"NEXT"> {
    const { txtHeader, txtBody1, txtBody2, imageLabels } = getTemplateVars({ screenId: "TBS_001" });
    return {
      title: txtHeader,
      lines: [txtBody1, txtBody2],
      picture: getTemplateVars({ screenId: "SET_131" }).image ?? wiredMeshRouter.image,
      labels: [t("Internet"), t("Modem"), imageLabels?.txtDevice],
      main: ["NEXT", t("Everything Is Connected")],
    };
  }
}

export class UnplugYourModem extends NoInternetPage<
  "NEXT",
  OptionsOf<"vantrel_troubleshooting/unplugYourModem">
> {
  override viewName = "unplugYourModem";
  readonly answers = {
    NEXT: () =>
      this.options.isPluginRouter
        ? this.navigate("vantrel_troubleshooting/tryToReconnect", { twoMins: true })
        : this.navigate("vantrel_troubleshooting/restartModem"),
    CLOSE: this.leave,
  };

  step(): Step<"NEXT"> {
    const isMesh = this.sandbox.connectivity.isNodesRouter;
    const main = ["NEXT", t("I've Done This")] as const;
    if (this.options.isPluginRouter) {
      const title = isMesh ? t("Next, plug in your parent node") : t("Next, plug in your router");
      return { title, picture: plugIn, main };
    }
    return {
      title: isMesh ? t("Unplug your modem and parent node") : t("Unplug your modem and router"),
      lines: [t("Sometimes a fresh start can help resolve internet connection issues.")],
      picture: unplugBoth,
      main,
    };
  }
}

export class Connected extends NoInternetPage {
  override viewName = "connected";
  readonly answers = { CLOSE: this.leave };

  override afterOpen(): void {
    this.after(3000, this.leave);
  }

  step(): Step {
    return { title: t("Connected!"), picture: check };
  }
}

export class ContactISP extends NoInternetPage<"GIVEUP"> {
  override viewName = "contactISP";
  readonly answers = {
    GIVEUP: () => {
      this.sandbox.mintReport.logEvent("Troubleshooting: can't reconnect to internet, contact ISP.");
      this.leave();
    },
    CLOSE: this.leave,
  };

  override afterOpen(): void {
    this.keepLooking(isLineConnected, () => this.navigate("vantrel_troubleshooting/connected"));
  }

  step(): Step<"GIVEUP"> {
    return {
      title: t("Hmm, that didn't work."),
      picture: sadCloud,
      body: html`
        <h2>${t("Contact your ISP")}</h2>
        <p>${t("There is most likely an issue with your internet service provider. Check the ISP's website for the best way to contact them.")}</p>
      `,
      main: ["GIVEUP", t("Close troubleshooter")],
    };
  }
}
