import info from "icon:info";
import { html } from "lit-html";
import sadCloud from "../../../assets/setup/sad-cloud.svg";
import { showHelpPopup } from "../../../extensions/ui/help";
import { icon } from "../../../partials/icon";
import { t } from "../../../runtime/text/translate";
import type { Step } from "../../../shared/stepLayout";
import { ParentPage } from "./parentPage";

type Event = "CHECK" | "HELP";

/** The parent has not come back: the provider may know why. */
export class ContactISP extends ParentPage<Event> {
  override viewName = "contactISP";
  readonly answers = { CHECK: () => this.checkParentNode(), HELP: () => showHelpPopup(this.sandbox) };

  override afterOpen(): void {
    this.keepLooking(
      () => this.isOnline(),
      () => this.checkParentNode(),
    );
  }

  override backButtonCallback(): void {
    this.sandbox.history.back("vantrel_nodes_parent_troubleshooting", { additionalData: this.parent });
  }

  step(): Step<Event> {
    return {
      headerAction: html`<button data-event="HELP" aria-label=${t("Help")}>${icon(info)}</button>`,
      title: t("Hmm, that didn't work."),
      picture: sadCloud,
      body: html`
        <h2>${t("Contact your ISP")}</h2>
        <p>${t("There is most likely an issue with your internet service provider. For the best way to contact your service provider, go to their website or check your latest internet service bill. When you reach them, tell them you're looking for your ISP/PPPoE settings.")}</p>
      `,
      main: ["CHECK", t("Okay, try it now")],
    };
  }
}
