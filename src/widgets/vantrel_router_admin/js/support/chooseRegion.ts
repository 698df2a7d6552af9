import { html, nothing } from "lit-html";
import { open } from "../../../../extensions/utils/inAppBrowser";
import { PageBaseView } from "../../../../extensions/views/pageBaseView";
import { inAppBrowserPlugin } from "../../../../plugins/in-app-browser";
import { settings } from "../../../../runtime/settings";
import { t } from "../../../../runtime/text/translate";
import { type SupportRegion, supportNumbers } from "../../../../shared/supportNumbers";
import { setupScreenBefore } from "./returnPath";
import { callCentre, regionOf } from "./selectedCountry";

const contactPage = `${settings.website}/support/contactus`;

/**
 * Opens the maker's contact page over the app, and goes back when the user closes it. Where the page can't load, the
 * phone numbers stand here.
 */
export class ChooseRegion extends PageBaseView {
  override viewName = "chooseRegion";
  override shouldReinitialize = "forward" as const;
  override eraseFromHistory = true;
  #hasFailed = false;
  override events = {
    "tap .contactPage": (event: Event) => {
      // Outside the shell the link opens a tab by itself, which no browser blocks.
      if (!this.sandbox.device.isNative) return;
      event.preventDefault();
      this.#openContactPage();
    },
  };

  override content() {
    return html`
      <a class="button contactPage" href=${contactPage} target="_blank" rel="noopener">${t("Contact Vantrel support")}</a>
      ${this.#hasFailed ? Object.keys(supportNumbers).map((key) => numbersOf(regionOf(key, this))) : nothing}
    `;
  }

  override afterOpen(): void {
    this.backButtonPath = this.options.backButtonPath ?? setupScreenBefore();
    this.#openContactPage();
  }

  #openContactPage(): void {
    // Not the back key: a dialog that has opened meanwhile would take it.
    const goBack = () => (this.machine ? this.machine.service.send("BACK") : this.backButtonCallback());
    const browser = open(contactPage);
    if (!browser) return;
    const stop = browser.once("exit", goBack);
    this.whenClosed(stop);
    browser.on("loaderror", (url) => {
      if (url !== contactPage) return;
      stop();
      this.#hasFailed = true;
      this.update();
      inAppBrowserPlugin.close().catch(() => {});
    });
  }
}

const numbersOf = ({ title, phones }: SupportRegion) => html`<h2>${t(title)}</h2>${phones.map(callCentre)}`;
