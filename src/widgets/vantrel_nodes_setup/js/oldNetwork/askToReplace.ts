import { nodeSettings } from "../../../../extensions/models/wireless/nodeSettings";
import { markup, t } from "../../../../runtime/text/translate";
import type { SetupEvent } from "../../../../shared/machines/setup/events";
import { numbered, type Step } from "../../../../shared/stepLayout";
import { SetupForm } from "../setupForm";

/** Offers to give the new network the name and password of the one that the phone is on. */
export class AskToReplace extends SetupForm<typeof nodeSettings> {
  override model = nodeSettings.draft();

  override beforeRender(): void {
    // The password is the old network's, whatever it is: only the node judges it.
    this.model.validation = {} as typeof nodeSettings.validation;
    // The user may be back after a save that failed.
    const { currentWifi, device } = this.context;
    this.model.set({ passphrase: (device.ssid === currentWifi && device.passphrase) || "" });
    super.beforeRender();
  }

  step(): Step<SetupEvent> {
    const { currentWifi, configuredDevice } = this.context;
    return {
      title: t("You're currently connected to {ssid}", { ssid: currentWifi }),
      body: [
        numbered(
          t("If you'd like to replace this network, enter your current Wi-Fi password."),
          configuredDevice &&
            markup(
              "If you're upgrading your Vantrel network and want to reuse your existing nodes, make sure to <a>factory reset</a> and re-add them.",
            ),
          t("After you complete setup, unplug your old network."),
          t("If it's also your modem, leave it plugged in and turn off its Wi-Fi."),
          t("All of your devices will automatically reconnect to your new network."),
        ),
        this.form(this.formBuilder.build(["passphrase"]), t("Next")),
      ],
    };
  }

  protected async submit(): Promise<void> {
    const { currentWifi: ssid = "", device } = this.context;
    const passphrase = this.model.get("passphrase");
    if (passphrase) {
      Object.assign(device, { ssid, passphrase });
      nodeSettings.set({ ssid, passphrase });
    }
    this.send(passphrase ? "YES" : "NO");
  }
}
