import replaceParent from "../../../assets/setup/replace-parent.svg?no-inline";
import reset from "../../../assets/setup/reset.svg?no-inline";
import { globalEvent } from "../../../runtime/globalEvent";
import { navigate } from "../../../runtime/navigate";
import { t } from "../../../runtime/text/translate";
import { setupMachine } from "../../../shared/machines/setupMachine";
import { numbered, type Step } from "../../../shared/stepLayout";
import { StepPage } from "../../../shared/stepPage";
import { WizardPage } from "../../../shared/troubleshooting/wizardPage";

export class ReplaceSystemInfo extends StepPage<"goOn"> {
  readonly answers = { goOn: () => navigate("vantrel_add_devices/factoryResetSystem") };

  step(): Step<"goOn"> {
    return {
      title: t("Replacing your parent node"),
      lines: [
        t("Putting a new node at the heart of your mesh network means you have to set up the network again."),
        t(
          "Use the same Wi-Fi name and password as the existing network so your devices can connect automatically.",
        ),
      ],
      picture: replaceParent,
      main: ["goOn", t("Got It")],
    };
  }
}

/** The user takes the network down here, so its loss is no news, neither now nor during the setup that follows. */
export class FactoryResetSystem extends WizardPage<"start"> {
  readonly answers = {
    start: () => {
      globalEvent.emit("setupHideErrorMessages");
      setupMachine.begin("START");
    },
  };

  step(): Step<"start"> {
    return {
      title: t("Reset your existing nodes"),
      lines: [t("Nodes need a fresh start to work with the new parent node.")],
      picture: reset,
      body: numbered(
        t("Disconnect the existing parent node from the modem, but leave it plugged in to power."),
        t(
          "While powered on, press the reset button on each node - including the old parent node - until the light turns red and goes out (10 seconds).",
        ),
      ),
      main: ["start", t("I've Reset my Nodes")],
    };
  }
}
