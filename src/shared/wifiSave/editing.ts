import type { ErrorHandler } from "../../extensions/errorHandler/errorHandler";
import type { EditedModel } from "../../extensions/models/editedModel";
import type { FormBuilder } from "../../extensions/ui/forms/formBuilder";
import type { FormView } from "../../extensions/ui/forms/formView";
import { t, text } from "../../runtime/text/translate";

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

const otherName = text("Your router does not accept this name. Please choose another one.");
const otherPassword = text("Your router does not accept this password. Please choose another one.");

/** What only the router can tell about a value: the fields that its errors are about */
const refusals: Readonly<Record<string, { paths: readonly string[]; message: string }>> = {
  ErrorInvalidSSID: { paths: ["settings.ssid"], message: otherName },
  ErrorInvalidGuestSSID: { paths: ["guestSSID"], message: otherName },
  ErrorInvalidPassphrase: {
    paths: ["settings.wpaPersonalSettings.passphrase"],
    message: otherPassword,
  },
  ErrorInvalidGuestPassword: { paths: ["guestPassword", "guestWPAPassphrase"], message: otherPassword },
};

/** Opens the field that the router has refused, with the reason. */
export function showRefusal(forms: readonly FormBuilder[], { errors: [error = ""] }: ErrorHandler): void {
  const { paths = [], message = "" } = refusals[error] ?? {};
  for (const form of forms) {
    if (!(form.model as EditedModel).hasEdits) continue;
    form.showErrors(Object.fromEntries(paths.map((path) => [path, message])));
    for (const path of paths) form.formValidation.showErrorMsg(path, t(message));
  }
}
