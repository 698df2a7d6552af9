import { html } from "lit-html";
import { open } from "../../../../extensions/utils/inAppBrowser";
import { PageBaseView } from "../../../../extensions/views/pageBaseView";
import { settings } from "../../../../runtime/settings";
import { t } from "../../../../runtime/text/translate";
import { setupScreenBefore } from "./returnPath";

const contactPage = `${settings.website}/support/contactus`;

/** Opens the maker's contact page over the app, and goes back when the user closes it. */
export class ChooseRegion extends PageBaseView {
  override viewName = "chooseRegion";
  override shouldReinitialize = "forward" as const;
  override events = {
    "tap .contactPage": (event: Event) => {
      // Outside the shell the link opens a tab by itself, which no browser blocks.
      if (!this.sandbox.device.isNative) return;
      event.preventDefault();
      this.#openContactPage();
    },
  };

  override content() {
    return html`<a class="button contactPage" href=${contactPage} target="_blank" rel="noopener">${t("Contact Vantrel support")}</a>`;
  }

  override afterOpen(): void {
    this.backButtonPath = this.options.backButtonPath ?? setupScreenBefore();
    this.#openContactPage();
  }

  #openContactPage(): void {
    // Not the back key: a dialog that has opened meanwhile would take it.
    const goBack = () => (this.machine ? this.machine.service.send("BACK") : this.backButtonCallback());
    const stop = open(contactPage)?.once("exit", goBack);
    if (stop) this.whenClosed(stop);
  }
}
