import type { VantrelModel } from "../../../extensions/models/vantrelModel";
import type { FormBuilder } from "../../../extensions/ui/forms/formBuilder";
import { View, type ViewOptions } from "../../../runtime/mvc/view";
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
  abstract submit(): Promise<void>;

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

  onEnterKey(): void {
    void this.submit();
  }

  clearMessages(): void {
    this.model.errorHandler.clear();
    this.showsTip = false;
    this.update();
  }

  /** Nothing is sent while a field is in error; the person is led to it. */
  protected isReady(): boolean {
    const errors = this.formBuilder.validate();
    this.clearMessages();
    if (errors) this.formBuilder.showErrors(errors);
    // What the answer says must not stand behind the keyboard.
    else this.sandbox.util.blurActiveInput();
    return !errors;
  }
}
