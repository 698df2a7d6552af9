/*
 * Congratulates the user and then closes setup in a fixed order. The button first brings the
 * consent to the router, with retries, then resets the setup state, tells the host app, drops the
 * cached router and only then sends the event on. A router that does not answer delays this but
 * does not stop it.
 */
import { html } from "lit-html";
import wifiCreated from "../../../../assets/setup/wifi-created.svg?no-inline";
import {
  dropRefusedConsent,
  keepRefusedConsent,
  sendConsent,
} from "../../../../extensions/models/refusedConsent";
import { sleep } from "../../../../runtime/sleep";
import { t } from "../../../../runtime/text/translate";
import type { SetupEvent } from "../../../../shared/machines/setup/events";
import { setupState } from "../../../../shared/setupState";
import type { Step } from "../../../../shared/stepLayout";
import { pleaseWait } from "../dialogs";
import { SetupPage } from "../setupPage";
import { newWifiName } from "../wifi/wifiName";

const tries = 3;
const retryPause = 5000;

/** Setup ends whether or not the router has taken the consent. A refusal is kept for the next sign-in. */
async function saveConsent(userConsent: boolean, serialNumber: string | undefined): Promise<void> {
  // An older refusal for this router is void once the user has chosen again, whatever the choice
  // is now.
  dropRefusedConsent(serialNumber);
  // Each failed try is followed by a pause, so three failures add 3 × 5000 = 15000 of waiting to
  // the calls themselves.
  for (let attempt = 0; attempt < tries; attempt++) {
    if (await sendConsent(userConsent)) return;
    await sleep(retryPause);
  }
  // Consent that was given is not kept after the last failure, and without a serial number a
  // refusal cannot be assigned to a router.
  if (!userConsent && serialNumber) keepRefusedConsent(serialNumber);
}

/** The last screen: it hands over to the dashboard. */
export class Personalize extends SetupPage {
  #isClosing = false;

  override beforeRender(): void {
    this.#isClosing = false;
  }

  step(): Step<SetupEvent> {
    const { confirmUpgrade, confirmReplace } = this.context;
    return {
      title: t("{wifiName} is ready", { wifiName: newWifiName(this.context) }),
      lines: confirmUpgrade
        ? [html`<b>${t("🎉 Upgrade complete")}</b>`, t("Thank you for being a continued Vantrel customer")]
        : [!confirmReplace && t("Connect your devices to your new WiFi")],
      picture: wifiCreated,
      main: ["DASHBOARD", t("Go to dashboard")],
    };
  }

  /** The iOS host renews its copy of the credentials whenever they are stored. */
  override afterOpen(): void {
    void this.sandbox.connectivity.setCredentials();
  }

  override send(event: SetupEvent): void {
    // The work takes a while, and a second tap would send the consent and end setup twice.
    // beforeRender lifts the block when the screen is opened anew.
    if (this.#isClosing) return;
    this.#isClosing = true;
    const { connectivity, nativeCommunicationsManager, uiInterface } = this.sandbox;
    void uiInterface.during(pleaseWait(), async () => {
      // Read before the reset below, because the cache is deleted by this number afterwards.
      const serialNumber = this.context.parent?.serialNumber;
      // An untouched checkbox leaves the consent undefined, which counts as given, just as it was
      // drawn.
      await saveConsent(this.context.userConsent ?? true, serialNumber);
      setupState.reset();
      nativeCommunicationsManager.sendStatusToNative("setupCompleted");
      connectivity.deleteRouterCache(serialNumber);
      super.send(event);
    });
  }
}
