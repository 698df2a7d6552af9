import { html } from "lit-html";
import { fact } from "../../../../partials/fact";
import { t } from "../../../../runtime/text/translate";
import type { SetupEvent } from "../../../../shared/machines/setup/events";
import { PhoneNumberForm } from "../../../../shared/phoneNumberForm";
import type { Step } from "../../../../shared/stepLayout";
import { SetupPage } from "../setupPage";

/** Offers to store a mobile number in the account that was just created. */
export class AddPhoneNumber extends SetupPage {
  // The return from the list of regions keeps what was typed.
  override restart = false;
  override shouldReinitialize = "forward" as const;
  readonly #form = new PhoneNumberForm(this);

  override events = { "tap .btnSubmit": () => this.#next() };

  override beforeRender(): void {
    this.#form.reset();
  }

  override finishOpen(): void {
    this.pauseSetupTimer();
  }

  step(): Step<SetupEvent> {
    const { username } = this.sandbox.connectivity.getCredentials();
    return {
      // The last chance to find a mistyped address before the router belongs to an account that nobody can open
      leave: "back",
      title: t("Add a mobile number"),
      body: html`
        <div class="card">${fact(t("Email Address"), username)}</div>
        ${this.#form.template()}
        <p class="explanation">${t("If your region isn't listed, you can skip this step.")}</p>
        <button class="button primary btnSubmit">${t("Next")}</button>
        <button class="button plain" data-event="DONE">${t("Skip")}</button>
      `,
    };
  }

  async #next(): Promise<void> {
    this.hideKeyboard();
    const save = () => this.#form.save({ isChecked: true });
    if (this.#form.isEmpty || (await this.sandbox.uiInterface.during("", save))) this.send("DONE");
  }
}
