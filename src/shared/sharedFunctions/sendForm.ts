import type { FormBuilder } from "../../extensions/ui/forms/formBuilder";

const underWay = new WeakSet<FormBuilder>();

/** Once at a time, and only when every field is right; else the person is led to the first that is not. */
export async function sendForm(form: FormBuilder, send: () => Promise<void>): Promise<void> {
  if (underWay.has(form)) return;
  const errors = form.validate();
  if (errors) {
    form.showErrors(errors);
    return;
  }
  // What the answer says must not stand behind the keyboard.
  form.view.sandbox.util.blurActiveInput();
  underWay.add(form);
  try {
    await send();
  } finally {
    underWay.delete(form);
  }
}
