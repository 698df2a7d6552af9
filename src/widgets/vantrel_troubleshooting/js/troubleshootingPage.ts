import close from "icon:close";
import { html } from "lit-html";
import { icon } from "../../../partials/icon";
import { t } from "../../../runtime/text/translate";
import { stepLayout } from "../../../shared/stepLayout";
import { WizardPage } from "../../../shared/troubleshooting/wizardPage";

/** A step with a back arrow, and a cross that ends the wizard. */
export abstract class TroubleshootingPage<
  Event extends string,
  Options extends object = object,
> extends WizardPage<Event | "CLOSE", Options> {
  override template(): unknown {
    const headerAction = html`<button data-event="CLOSE" aria-label=${t("Close")}>${icon(close)}</button>`;
    return stepLayout({ leave: "back", headerAction, ...this.step() }, this.banners());
  }

  /** The wizard may have been the first screen: an overlay opens it from anywhere. */
  override backButtonCallback(): void {
    const { history } = this.sandbox;
    history.back(history.getStack().length > 0 ? undefined : "vantrel_homescreen");
  }
}

/** A piece of advice under its heading */
export const tip = (heading: string, ...texts: unknown[]) => html`
  <section class="card padded tip"><h2>${heading}</h2>${texts.map((text) => html`<p>${text}</p>`)}</section>
`;
