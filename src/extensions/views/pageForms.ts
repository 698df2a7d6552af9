import { t } from "../../runtime/text/translate";
import type { AnyModel } from "../models/vantrelCollection";
import { FormBuilder } from "../ui/forms/formBuilder";
import { FormBuilderController } from "../ui/forms/formBuilderController";
import type { FormView } from "../ui/forms/formView";

/** By the router's error name: the fields that the error is about, and what they say then */
export type Refusals = Readonly<Record<string, { paths: readonly string[]; message: string }>>;

interface EditingPage extends FormView {
  readonly editOnly: boolean;
  save(): unknown;
  cancel(): void;
  leaveWithEdits(): void;
}

/** The forms of a settings screen, one for each draft, and the Cancel and Save that they share. */
export class PageForms {
  readonly #page: EditingPage;
  readonly #controller: FormBuilderController;
  readonly #forms = new WeakMap<AnyModel, FormBuilder>();
  #count = 0;

  constructor(page: EditingPage) {
    this.#page = page;
    this.#controller = new FormBuilderController(page, {
      save: () => page.save(),
      cancel: () => page.cancel(),
    });
  }

  /** Only the forms that the template asks for from now on count as drawn. */
  beginDrawing(): void {
    this.#controller.formBuilders = [];
  }

  of(model: AnyModel): FormBuilder {
    const form =
      this.#forms.get(model) ??
      new FormBuilder(this.#page, { model, editOnly: this.#page.editOnly, name: `form${++this.#count}` });
    this.#forms.set(model, form);
    if (!this.#drawn.includes(form)) this.#controller.addFormBuilder(form);
    return form;
  }

  get #drawn(): readonly FormBuilder[] {
    return this.#controller.formBuilders;
  }

  get isBarShown(): boolean {
    return this.#controller.formControlsAreVisible;
  }

  showBar(isShown: boolean): void {
    if (!isShown) {
      this.#controller.hideFormControls();
      return;
    }
    this.#controller.showFormControls();
    const leave = () => this.#page.leaveWithEdits();
    if (this.isBarShown) this.#page.addBackButtonCommand("cancel", leave, () => this.isBarShown);
  }

  /**
   * Checks the drawn forms and the given models, and opens the failing fields of the first one in error. `hidden`
   * holds its messages when none of them has a field on the screen.
   */
  validate(models: readonly AnyModel[], onlyDrawn: boolean): { hidden: string } | undefined {
    for (const form of new Set([...this.#drawn, ...models.map((model) => this.of(model))])) {
      const errors = form.formValidation.validate(onlyDrawn ? form.drawnPaths : undefined);
      form.formValidation.lastSaveEventTimestamp = Date.now();
      if (!errors) continue;
      form.showErrors(errors);
      const isShown = form.drawnPaths.some((path) => path in errors);
      return { hidden: isShown ? "" : Object.values(errors).join(" ") };
    }
    return undefined;
  }

  /** Opens the edited fields that the router has refused, with the reason. */
  showRefusal({ paths, message }: Refusals[string] = { paths: [], message: "" }): void {
    for (const form of this.#drawn) {
      if (!(form.model as AnyModel).hasEdits) continue;
      form.showErrors(Object.fromEntries(paths.map((path) => [path, message])));
      for (const path of paths) form.formValidation.showErrorMsg(path, t(message));
    }
  }

  /** Every field shows its value again. */
  close(): void {
    this.#controller.clearValidation();
    for (const form of this.#drawn) form.displayable();
  }
}
