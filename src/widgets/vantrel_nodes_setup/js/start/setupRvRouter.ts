/*
 * Shows the steps for joining the router's Wi-Fi and lets the user start the search with DISCOVER.
 * A failed search comes back as `setupLegacyFail` from the machine's emitter, not as a new screen.
 * The answer to it is a short wait, a dialog, and then TRYAGAIN, after which the button can be
 * used once more.
 */
import { globalEvent } from "../../../../runtime/globalEvent";
import { sleep } from "../../../../runtime/sleep";
import { t } from "../../../../runtime/text/translate";
import type { SetupEvent } from "../../../../shared/machines/setup/events";
import { numbered, type Step } from "../../../../shared/stepLayout";
import { pleaseWait, tellConnectionNotDetected } from "../dialogs";
import { SetupPage } from "../setupPage";

/** A search may fail within a moment. The user should still see that one was made. */
const failurePause = 2000;

/** Prepares the setup of a router that heads no mesh. */
export class SetupRvRouter extends SetupPage {
  step(): Step<SetupEvent> {
    return {
      leave: "back",
      title: t("Get ready for setup"),
      body: numbered(
        t("Power on your router"),
        t("Look under your router and take note of the secure Wi-Fi name and password"),
        t("Go to your phone's Wi-Fi settings and connect to the secure Wi-Fi name"),
        t("When connected, tap the 'Find My Router' button below"),
      ),
      main: ["DISCOVER", t("Find My Router")],
    };
  }

  override afterOpen(): void {
    globalEvent.emit("setupStarted");
    this.sandbox.sharedModels.devicelist?.stopPolling();
    this.sandbox.nativeCommunicationsManager.sendToNative("hideSetupSpinner");
  }

  override listen(): void {
    this.listenTo(this.options.machine.event, "setupLegacyFail", () => this.#tellNotFound());
  }

  async #tellNotFound(): Promise<void> {
    const texts = { ...pleaseWait(), title: t("Looking for your router") };
    // The pause is added after the failure has been reported, so it comes on top of the time that
    // the search itself took.
    await this.sandbox.uiInterface.during(texts, () => sleep(failurePause));
    // The user may have left during the pause. Then neither the dialog nor TRYAGAIN may reach
    // whatever screen follows.
    if (!this.isOpen) return;
    await tellConnectionNotDetected(this.sandbox);
    this.send("TRYAGAIN");
  }
}
