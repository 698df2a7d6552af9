/*
 * Shows the agreements that have to be accepted before setup and opens each for reading. One table
 * drives it all: its keys become the ids of the rows, and a tap turns the id back into the entry
 * to open. Before a page opens, a check behind a waiting dialog decides between the online page
 * and the copy in the app. "Agree" sends ACCEPT, and "Disagree" acts as the back button.
 */
import { html } from "lit-html";
import { vrex } from "../../../../corvex-lib/corvex-vrex";
import { row } from "../../../../partials/row";
import { inAppBrowserPlugin } from "../../../../plugins/in-app-browser";
import { globalEvent } from "../../../../runtime/globalEvent";
import { t, text } from "../../../../runtime/text/translate";
import { testCloudAvailability } from "../../../../shared/machines/iceMachine/cloudTests";
import type { SetupEvent } from "../../../../shared/machines/setup/events";
import {
  getUrlForEula,
  getUrlForPrivacyPolicy,
  getUrlForTermsOfService,
} from "../../../../shared/sharedFunctions/webPages";
import type { Step } from "../../../../shared/stepLayout";
import { pleaseWait } from "../dialogs";
import { SetupPage } from "../setupPage";

/** `copy` comes with the app, for a phone that reaches no internet. */
const agreements = {
  eula: { title: text("End User License Agreement"), online: getUrlForEula, copy: "shared/eula.html" },
  terms: { title: text("Terms of Service"), online: getUrlForTermsOfService, copy: "shared/tos.html" },
  privacy: {
    title: text("Privacy Policy"),
    online: getUrlForPrivacyPolicy,
    copy: "shared/privacyPolicy.html",
  },
};
/**
 * Taken from the table, so a new agreement needs only an entry there. The id of a tapped row is
 * cast to this type, which holds because the rows are built from the same keys.
 */
type Kind = keyof typeof agreements;

/** A new node answers every web page with its own warning until that is switched off. */
async function canOpenWebPages(): Promise<boolean> {
  // Comes first because without the cloud the copy is used anyway, and the node need not be asked
  // about its warning.
  if (!(await testCloudAvailability())) return false;
  // A single try, since the user is waiting behind a dialog. A failure becomes undefined and is
  // not thrown.
  const warning = await vrex
    .send("/core/GetUnsecuredWiFiWarning", {}, {}, { noRetries: true })
    .catch(() => undefined);
  // Only a warning reported as enabled keeps the web pages shut. No answer gives !undefined, which
  // is true, so the online page is tried.
  return !warning?.output.enabled;
}

export class TermsAndConditions extends SetupPage {
  protected override startsSetup = true;

  override events = {
    "tap .agreement": (_: Event, { dataset }: HTMLElement) => this.#open(dataset["id"] as Kind),
  };

  step(): Step<SetupEvent> {
    const rows = Object.entries(agreements).map(
      ([id, { title }]) => html`<li>${row({ title: t(title), arrow: true, class: "agreement", id })}</li>`,
    );
    return {
      leave: "back",
      title: t("Terms and Conditions"),
      body: html`
        <p class="smallPrint">
          ${t("Vantrel thanks you for choosing one of our products. Before we can allow you to proceed with setup, you need to read and accept the following agreements. These agreements are legal documents that contain the terms and conditions for the use and license of the product.")}
        </p>
        <ol class="card agreements">${rows}</ol>
        <p class="smallPrint">${t("Please read these agreements carefully before installing or using this product.")}</p>
        <p class="smallPrint">
          ${t('By tapping the "Agree" button, you are agreeing to all the terms of these agreements. If you do not agree to all of these terms, do not click the "Agree" button. If you do not accept the terms of these agreements and you purchased this product from an authorized retailer or reseller, you may be eligible to return the product for a refund, subject to the terms and conditions of the applicable return policy.')}
        </p>
      `,
      main: ["ACCEPT", t("Agree")],
      others: [["BACK", t("Disagree")]],
    };
  }

  override send(event: SetupEvent): void {
    // The event is passed on below as well, so "Disagree" both triggers the back button and sends
    // BACK. ACCEPT is only passed on.
    if (event === "BACK") globalEvent.emit("backButton");
    super.send(event);
  }

  async #open(kind: Kind): Promise<void> {
    const { uiInterface, util } = this.sandbox;
    const { online, copy } = agreements[kind];
    // The dialog stays up for as long as the check runs, which takes up to two requests in a row.
    const isOnline = await uiInterface.during(pleaseWait(), canOpenWebPages);
    // The user may have left during the check, and no browser should then open over another
    // screen.
    if (!this.isOpen) return;
    // The online address is worked out only now, when it is needed. The copy's path is relative,
    // so it is made absolute against the page's own address first. If the copy fails to load, the
    // browser is closed again, and an error in closing it is ignored.
    if (isOnline) util.inAppBrowser.open(online());
    else
      util.inAppBrowser
        .open(new URL(copy, document.baseURI).href, "_blank", "location=yes,enableViewportScale=yes")
        ?.once("loaderror", () => inAppBrowserPlugin.close().catch(() => {}));
  }
}
