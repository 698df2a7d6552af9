import { announceEditing, EditingBar } from "./editingBar";
import type { FormBuilder } from "./formBuilder";
import type { Errors } from "./formValidation";
import type { FormView } from "./formView";

export interface ControllerOptions {
  onSave?(response?: unknown): void;
  onFail?(response?: unknown): void;
  /** In place of the controller's own. */
  save?(): unknown;
  cancel?(): void;
}

/** One Cancel and Save for all the forms of a screen. */
export class FormBuilderController {
  readonly view: FormView;
  formBuilders: FormBuilder[] = [];
  onSave: ControllerOptions["onSave"];
  onFail: ControllerOptions["onFail"];
  readonly #bar: EditingBar;

  constructor(view: FormView, options: ControllerOptions = {}) {
    this.view = view;
    this.#bar = new EditingBar(view, { save: () => this.save(), cancel: () => this.cancel() });
    Object.assign(this, options);
  }

  addFormBuilder(builder: FormBuilder): void {
    builder.controller = this;
    this.formBuilders.push(builder);
  }

  get formControlsAreVisible(): boolean {
    return this.#bar.isVisible;
  }

  showFormControls(): void {
    if (this.#bar.show()) announceEditing(this.view, true);
  }

  hideFormControls(): void {
    if (!this.#bar.hide()) return;
    this.clearValidation();
    announceEditing(this.view, false);
  }

  /** The messages of the first form in error; nothing when all are valid. */
  validate(): Errors | undefined {
    for (const builder of this.formBuilders) {
      const errors = builder.validate();
      if (errors) return errors;
    }
    return undefined;
  }

  clearValidation(): void {
    for (const builder of this.formBuilders) builder.clearValidation();
  }

  /** Saves the forms that are valid. Where one is not, or fails, the bar stays and no success is shown. */
  async save(): Promise<void> {
    const invalid = this.formBuilders.filter((builder) => builder.validate());
    const results = [];
    for (const builder of this.formBuilders) {
      if (!invalid.includes(builder)) results.push({ builder, ...(await builder.submit()) });
    }
    const failed = results.filter(({ isSaved }) => !isSaved);
    for (const { builder, response, isSaved } of results) if (isSaved) builder.finishSave(response);
    for (const { builder, response } of failed) builder.failSave(response);
    if (invalid.length + failed.length === 0) return;
    this.view.hideConfirmationMsg?.();
    this.showFormControls();
    for (const builder of invalid) builder.showErrors(builder.validate() ?? {});
  }

  /** Every form back to what was read or saved last. */
  cancel(): void {
    this.hideFormControls();
    for (const builder of this.formBuilders) builder.restore();
    for (const view of new Set([...this.formBuilders.map((builder) => builder.view), this.view]))
      view.cancel?.();
    this.view.hideFailMsg?.();
    this.view.sandbox.util.keyboard.hide();
  }

  finishSave(response?: unknown): void {
    for (const builder of this.formBuilders) builder.finishSave(response);
    this.onSave?.(response);
    this.view.finishSave?.(response);
  }

  failSave(response?: unknown): void {
    for (const builder of this.formBuilders) builder.failSave(response);
    this.onFail?.(response);
    this.view.failSave?.(response);
  }

  destroy(): void {
    for (const builder of this.formBuilders) builder.cleanAll();
    this.formBuilders = [];
  }
}
