import type { FormBuilder } from "../../extensions/ui/forms/formBuilder";
import type { FormView } from "../../extensions/ui/forms/formView";

interface Form {
  readonly formControlsAreVisible: boolean;
  showFormControls(): void;
  hideFormControls(): void;
  cancel(): void;
}

/** Brings Cancel and Save in line with whether there is something to save: it may come from another screen. */
export function offerSave(view: FormView, form: Form, isEdited: boolean): void {
  if (!isEdited) {
    form.hideFormControls();
    return;
  }
  form.showFormControls();
  // The screen's own back command has come on top when the screen was opened again.
  view.addBackButtonCommand(
    "cancel",
    () => form.cancel(),
    () => form.formControlsAreVisible,
  );
}

/** False while a value is not valid. Its field stands open then; where it has none here, the banner tells. */
export function isValid(view: FormView, form: FormBuilder): boolean {
  const errors = form.validate();
  form.formValidation.lastSaveEventTimestamp = Date.now();
  if (!errors) return true;
  form.showErrors(errors);
  if (!view.$(".field.invalid")) view.showFailMsg?.(Object.values(errors).join(" "));
  return false;
}
