import { html } from "lit-html";
import { cloudLogin, maskedMFAMethods } from "../../../extensions/models/account";
import type { CodeMethod } from "../../../extensions/twoStepVerification/twoStepVerification";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { choice } from "../../../partials/choice";
import { t } from "../../../runtime/text/translate";

/** A masked address or the end of a phone number; where the cloud tells none, the address that the user has typed */
export function targetOf(method: CodeMethod): string {
  const target = maskedMFAMethods.get("methods").find((entry) => entry.method === method)?.target;
  return target || (method === "email" ? cloudLogin.get("session.account.username") : "");
}

/** The account can get its code in two ways. */
export class TwoSVChooseDeliveryMethodView extends PageBaseView {
  override viewName = "twoSVChooseDeliveryMethod";
  override shouldReinitialize = "forward" as const;
  #method: CodeMethod = "email";

  override events = {
    "tap .next": () => this.#sendCode(),
  };

  override beforeRender(): void {
    this.#method = "email";
  }

  override content() {
    const way = (method: CodeMethod, title: string, subtitle: string) =>
      choice({ title, subtitle, isSelected: method === this.#method, select: () => this.#choose(method) });
    return html`
      <h1 class="claim" id="${this.cid}-question">
        ${t("Choose a delivery method for your verification code")}
      </h1>
      <div class="card" role="radiogroup" aria-labelledby="${this.cid}-question">
        ${way("email", t("Email"), targetOf("email"))}
        ${way("sms", t("Text Message"), t("Phone number ending in {lastFourDigits}", { lastFourDigits: targetOf("sms") }))}
      </div>
    `;
  }

  override footer() {
    return html`<footer><button class="button primary next">${t("Next")}</button></footer>`;
  }

  #choose(method: CodeMethod): void {
    this.#method = method;
    this.update();
  }

  #sendCode(): void {
    const sending = this.sandbox.twoStepVerification.startChallenge(this.#method);
    this.navigate("vantrel_login/twoSVEnterVerificationCode", { currentMethod: this.#method, sending });
  }

  /** A second look at the screen still leads back to where the sign-in began. */
  override backButtonCallback(): void {
    this.sandbox.history.back(this.options.backButtonPath);
  }
}
