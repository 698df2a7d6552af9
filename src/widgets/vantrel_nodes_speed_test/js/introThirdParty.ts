import { html, nothing } from "lit-html";
import { settings } from "../../../runtime/settings";
import { t } from "../../../runtime/text/translate";
import { linkToExternalWebsite } from "../../../shared/sharedFunctions/webPages";
import { isChecked, markChecked } from "../../../shared/troubleshooting/record";
import { linePicture } from "./pictures";
import { SpeedTestPage } from "./speedTestPage";

/** Leads to web pages that measure the phone's own connection. */
export class IntroThirdParty extends SpeedTestPage {
  override viewName = "introThirdParty";
  override events = {
    "tap [data-url]": (_: Event, button: HTMLElement) => this.#test(button),
    "tap .backToWizard": () => this.backToWizard(),
  };

  override content() {
    return html`
      <h2 class="claim">${t("Check your internet speed with a 3rd party service")}</h2>
      ${linePicture("device")}
      <div class="card padded prose">
        <p>${t("1. Make sure you're connected to your Wi-Fi network and not using cellular data.")}</p>
        <p>
          ${t(
            "2. Make sure this device is close to your router with a good Wi-Fi signal. A speed test measures from the device performing the test, so signal strength will affect results.",
          )}
        </p>
      </div>
    `;
  }

  override footer() {
    const { cloudflare, second } = settings.speedTests;
    const back = html`<button class="button plain backToWizard">${t("Back to Troubleshooter")}</button>`;
    return html`
      <footer>
        <button class="button primary" data-url=${cloudflare}>${t("Test with CloudFlare")}</button>
        <button class="button" data-url=${second.address}>${t("Test with {name}", { name: second.name })}</button>
        <p>${t("Or test with your preferred service.")}</p>
        ${this.troubleshooting && isChecked("speedTest") ? back : nothing}
      </footer>
    `;
  }

  #test(button: HTMLElement): void {
    linkToExternalWebsite(button);
    if (this.troubleshooting) markChecked("speedTest");
    this.update();
  }
}
