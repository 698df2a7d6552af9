import type { VantrelModel } from "../../../extensions/models/vantrelModel";
import type { FormBuilder } from "../../../extensions/ui/forms/formBuilder";
import { View, type ViewOptions } from "../../../runtime/mvc/view";
import { sendForm } from "../../../shared/sharedFunctions/sendForm";
import { forgetLastFailure } from "./lastFailure";
import type { Login2View } from "./login2";

export interface PaneOptions {
  /** The login page around the pane */
  parent: Login2View;
}

/** One of the two ways to sign in. It stands on the page only while its tab is chosen. */
export abstract class Pane extends View<PaneOptions> {
  // biome-ignore lint/suspicious/noExplicitAny: each way has a form of its own
  abstract readonly model: VantrelModel<any, any>;
  formBuilder!: FormBuilder;
  /** Some wrong passwords are those of something else. */
  showsTip = false;

  protected abstract createForm(): FormBuilder;
  /** Tells the user of its failures itself. */
  protected abstract signIn(): Promise<void>;

  override initialize(options: PaneOptions & ViewOptions): void {
    this.sandbox = options.sandbox;
    this.formBuilder = this.createForm();
    super.initialize(options);
  }

  afterOpen(): void {
    this.follow(true);
  }

  afterClose(): void {
    this.follow(false);
    this.clearMessages();
  }

  async submit(): Promise<void> {
    this.clearMessages();
    // The other way may not have told its own yet.
    forgetLastFailure();
    await sendForm(this.formBuilder, () => this.signIn());
  }

  clearMessages(): void {
    this.model.errorHandler.clear();
    this.showsTip = false;
    this.update();
  }
}
