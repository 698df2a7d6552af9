import { globalEvent } from "../../../runtime/globalEvent";
import { announceEditing, EditingBar, type Editor } from "./editingBar";
import { FormBuilder } from "./formBuilder";
import type { EditedModel } from "./formOptions";
import type { Errors } from "./formValidation";
import type { FormView } from "./formView";

declare module "../../../runtime/globalEvent" {
  interface GlobalEvents {
    /** A form was saved. */
    formSave: [];
  }
}

/**
 * The forms of a screen, one for each model, and the Cancel and Save that they share. How to save is up to the screen:
 * `SettingsPage` does it for all settings.
 */
export class FormBuilderController {
  readonly view: FormView;
  /** Those that are on the screen */
  formBuilders: FormBuilder[] = [];
  readonly #screen: Editor;
  readonly #bar: EditingBar;
  readonly #forms = new WeakMap<EditedModel, FormBuilder>();
  #count = 0;

  constructor(view: FormView, screen: Editor) {
    this.view = view;
    this.#screen = screen;
    this.#bar = new EditingBar(view, screen);
  }

  /** The model's form, made when it is first asked for */
  of(model: EditedModel, editOnly: boolean): FormBuilder {
    const form =
      this.#forms.get(model) ?? new FormBuilder(this.view, { model, editOnly, name: `form${++this.#count}` });
    this.#forms.set(model, form);
    if (!this.formBuilders.includes(form)) this.addFormBuilder(form);
    return form;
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

  /**
   * The messages of the first form in error, whose failing fields open; nothing when all are valid. Messages without a
   * field on the screen stand in the banner.
   */
  validate(onlyDrawn = false): Errors | undefined {
    for (const form of this.formBuilders) {
      const errors = form.formValidation.validate(onlyDrawn ? form.drawnPaths : undefined);
      form.formValidation.lastSaveEventTimestamp = Date.now();
      if (!errors) continue;
      form.showErrors(errors);
      const isShown = form.drawnPaths.some((path) => path in errors);
      if (!isShown) this.view.showFailMsg?.(Object.values(errors).join(" "));
      return errors;
    }
    return undefined;
  }

  clearValidation(): void {
    for (const form of this.formBuilders) form.clearValidation();
  }

  save(): unknown {
    return this.#screen.save();
  }

  cancel(): unknown {
    return this.#screen.cancel();
  }

  /** The router has what was typed. */
  finishSave(): void {
    this.close();
    globalEvent.emit("formSave");
  }

  /** Opens the edited fields that the router has refused, with the reason. */
  failSave(refused: Errors = {}): void {
    for (const form of this.formBuilders) {
      if (!form.model.hasEdits) continue;
      form.showErrors(refused);
      for (const [path, message] of Object.entries(refused)) form.formValidation.showErrorMsg(path, message);
    }
  }

  /** Every field shows its value again. */
  close(): void {
    this.clearValidation();
    for (const form of this.formBuilders) form.displayable();
  }

  /** The fields are as if they had never been shown. */
  destroy(): void {
    for (const form of this.formBuilders) form.cleanAll();
    this.formBuilders = [];
  }
}
