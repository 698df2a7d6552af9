import { html } from "lit-html";
import type { FieldConfig } from "../../../corvex-lib/vrex-field-config/field";
import { FormModel } from "../../../extensions/models/formModel";
import type { FormBuilder } from "../../../extensions/ui/forms/formBuilder";
import { FormBuilderController } from "../../../extensions/ui/forms/formBuilderController";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { create } from "../../../runtime/create";
import { say } from "./hardships";

const names = Array.from({ length: 40 }, (_, index) => `field${index + 1}`);
const each = <Value>(make: (name: string) => Value): Record<string, Value> =>
  Object.fromEntries(names.map((name) => [name, make(name)]));

/** Every field is checked while it is typed, each time together with all the others. */
class LongModel extends FormModel<Record<string, string>> {
  readonly checkAllValidationRules = true;
  override defaults = () => each(() => "1");
  override validation = each(() => ({ required: true, integer: true, maxLength: 8 }) as const);
  override formBuilder: FieldConfig = each((name) => ({ label: name }));
}

/** A form as long as any may get, to see that typing stays quick. */
export class LongFormPage extends PageBaseView {
  override viewName = "longForm";
  override isEditable = true;

  override beforeRender(): void {
    const model = create(LongModel);
    model.preserveState();
    const forms = new FormBuilderController(this, { save() {}, cancel: () => forms.hideFormControls() });
    this.formBuilder = forms.of(model, true);
  }

  override title(): string {
    return say("Long form");
  }

  override content(): unknown {
    return html`<div class="card">${(this.formBuilder as FormBuilder).build()}</div>`;
  }
}
