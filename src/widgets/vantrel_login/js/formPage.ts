import { isUnanswered } from "../../../extensions/models/requests";
import type { VantrelModel } from "../../../extensions/models/vantrelModel";
import { FormBuilder } from "../../../extensions/ui/forms/formBuilder";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import type { EventTable } from "../../../runtime/mvc/gestures";
import { type NavigationOptions, shown } from "../../../runtime/screens";
import { makeTappable } from "../../../shared/sharedFunctions/passwordMessages";
import { sendForm } from "../../../shared/sharedFunctions/sendForm";
import { failureOf } from "../../../vrex-js/failure";

/** A screen with one form */
// biome-ignore lint/suspicious/noExplicitAny: each form has fields of its own
export abstract class FormPage<M extends VantrelModel<any, any>> extends PageBaseView<object, M> {
  declare formBuilder: FormBuilder<M>;

  override events: EventTable = { "tap .btnSubmit": () => this.submit() };

  /** Tells the user of its failures itself. */
  protected abstract send(): Promise<void>;

  override beforeRender(): void {
    this.formBuilder = new FormBuilder(this, { editOnly: true });
  }

  /** The return from a screen about a lost connection is no new visit: what was typed stays. */
  override reinitialize(options?: NavigationOptions): void {
    if (!shown.path.startsWith("vantrel_connectivity")) super.reinitialize(options);
  }

  override onError(): void {
    makeTappable(this.el);
  }

  protected clearMessages(): void {
    this.hideFailMsg();
    this.model.errorHandler.clear();
  }

  /** Tells a failure of the cloud. Left to the error handler, a lost request would only start a connection check. */
  protected explain(error: unknown): void {
    const failure = isUnanswered(error) ? { error: "TEMPORARILY_UNAVAILABLE" } : failureOf(error);
    this.model.errorHandler.receive(failure, this.model, { method: "POST", source: this.viewName });
  }

  async submit(): Promise<void> {
    this.clearMessages();
    await sendForm(this.formBuilder, () => this.send());
  }
}
