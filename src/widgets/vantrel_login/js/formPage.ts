import type { VantrelModel } from "../../../extensions/models/vantrelModel";
import { FormBuilder } from "../../../extensions/ui/forms/formBuilder";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import type { EventTable } from "../../../runtime/mvc/gestures";
import { makeTappable } from "../../../shared/sharedFunctions/passwordMessages";
import { sendForm } from "../../../shared/sharedFunctions/sendForm";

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

  override onError(): void {
    makeTappable(this.el);
  }

  protected clearMessages(): void {
    this.model.errorHandler.clear();
  }

  async submit(): Promise<void> {
    this.clearMessages();
    await sendForm(this.formBuilder, () => this.send());
  }
}
