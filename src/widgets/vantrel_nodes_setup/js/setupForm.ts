import { html } from "lit-html";
import type { VantrelModel } from "../../../extensions/models/vantrelModel";
import { FormBuilder } from "../../../extensions/ui/forms/formBuilder";
import type { EventTable } from "../../../runtime/mvc/gestures";
import type { SetupContext } from "../../../shared/machines/setup/context";
import type { SetupEvent } from "../../../shared/machines/setup/events";
import { makeTappable, messageEvents } from "../../../shared/sharedFunctions/passwordMessages";
import { sendForm } from "../../../shared/sharedFunctions/sendForm";
import { failureOf } from "../../../vrex-js/failure";
import { SetupPage } from "./setupPage";

/** Errors whose messages stand in for those that have none */
const outOfReach = "TEMPORARILY_UNAVAILABLE";
export const somethingWentWrong = "PASSWORD_COMPLEXITY_ERROR";

/** A screen of setup with one form */
export abstract class SetupForm<
  // biome-ignore lint/suspicious/noExplicitAny: each form has fields of its own
  M extends VantrelModel<any, any>,
  Event extends string = SetupEvent,
> extends SetupPage<Event, SetupContext, M> {
  declare formBuilder: FormBuilder<M>;
  /** Taps on the words of this form's messages */
  protected readonly links: EventTable = {};

  /** Runs once every field is valid, and tells the user of its failures itself. */
  protected abstract submit(): Promise<void>;

  override beforeRender(): void {
    this.model.errorHandler.clear();
    this.formBuilder = new FormBuilder(this, { editOnly: true });
    this.events = {
      "tap .btnSubmit": () => this.validateAndSubmit(),
      ...messageEvents(this.sandbox),
      ...this.links,
    };
  }

  override finishOpen(): void {
    this.pauseSetupTimer();
  }

  override onError(): void {
    makeTappable(this.el);
  }

  protected validateAndSubmit(): Promise<void> {
    this.model.errorHandler.clear();
    return sendForm(this.formBuilder, () => this.submit());
  }

  /** Shows the model's message for a failure of the cloud. In setup the model says nothing of one that it lacks. */
  protected async explain(error: unknown): Promise<void> {
    const { errorHandler } = this.model;
    const failure = failureOf(error);
    await errorHandler.receive(failure, undefined, { source: "loginFail" });
    if (this.$(".errorHandlerMessage")) return;
    await errorHandler.receive({ error: failure.kind === "lost" ? outOfReach : somethingWentWrong });
  }

  /** The button follows the fields, where the keyboard does not cover it and Enter finds it. */
  protected form(fields: unknown, label: string, between?: unknown) {
    return html`
      <form class="form">
        <div class="card">${fields}</div>
        ${between}
        <button type="button" class="button primary btnSubmit">${label}</button>
      </form>
    `;
  }
}
