import label from "../../../../assets/setup/label.svg?no-inline";
import { globalEvent } from "../../../../runtime/globalEvent";
import { navigate } from "../../../../runtime/navigate";
import type { OptionsOf } from "../../../../runtime/screenPaths";
import { settings } from "../../../../runtime/settings";
import { t } from "../../../../runtime/text/translate";
import { setupHelper } from "../../../../shared/setupHelper";
import { numbered, type Step } from "../../../../shared/stepLayout";
import { StepPage } from "../../../../shared/stepPage";
import { tellConnectionNotDetected } from "../dialogs";
import { checkLine } from "./line";
import { setupInit, sharedFunctions } from "./setupInit";

/** Leads the phone onto the new node's setup Wi-Fi, or back onto the main one. */
export class ConnectToNetwork extends StepPage<
  "check",
  OptionsOf<"vantrel_nodes_setup/connectToNetworkInitial">
> {
  readonly answers = {
    check: () => {
      const tell = () => void tellConnectionNotDetected(this.sandbox);
      return this.options.connectToMainWifi
        ? sharedFunctions.reviewMainNetwork(() => navigate("vantrel_nodes_setup/searchNode"), tell)
        : sharedFunctions.reviewNetworkChange(() => void this.#takeNode().catch(tell), tell);
    },
  };

  step(): Step<"check"> {
    const isSetupWifi = !this.options.connectToMainWifi;
    return {
      title: t("Choose your node's network"),
      picture: isSetupWifi ? label : undefined,
      body: numbered(
        isSetupWifi && t("Take note of the Wi-Fi name and password"),
        t("On your network list, find your node's Wi-Fi name and enter the password"),
        t("Exit Settings and open your Vantrel app"),
      ),
      main: ["check", t("Okay, try it now")],
    };
  }

  override afterOpen(): void {
    setupInit(this.sandbox);
    sharedFunctions.setView(this);
  }

  async #takeNode(): Promise<void> {
    const { navigateTowards } = this.options;
    // Outside a setup, the change of network would sign in with the factory password.
    globalEvent.emit("setupStarted");
    if (this.sandbox.discoveredRouters.getLocal()?.service.isConfigured === false) {
      await sharedFunctions.nodesSetupLocal({ adminPassword: settings.factoryAdminPassword }, {});
      this.sandbox.setAdminPasswordInTempWifi = true;
    }
    setupHelper.setComm("vrex");
    await setupHelper.getVersionInfo();
    globalEvent.emit("connectToTempWifi");
    await (navigateTowards?.endsWith("/checkConnection")
      ? checkLine()
      : sharedFunctions.configMasterNode(navigateTowards));
  }
}
