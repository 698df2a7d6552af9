import type { EditedModel } from "../../extensions/models/editedModel";
import { FormBuilder } from "../../extensions/ui/forms/formBuilder";
import { View, type ViewOptions } from "../../runtime/mvc/view";

// biome-ignore lint/suspicious/noExplicitAny: whatever its model holds
type AnyModel = EditedModel<any, any>;

/** One form of a page that has several: the page draws its element, and saves and cancels them all together. */
export abstract class FormSection<
  M extends AnyModel = AnyModel,
  Options extends object = object,
> extends View<Options & { model: M }> {
  model!: M;
  formBuilder!: FormBuilder<M>;

  override initialize(options: Options & { model: M } & ViewOptions): void {
    this.model = options.model;
    this.sandbox = options.sandbox;
    this.formBuilder = new FormBuilder(this, { model: this.model });
    super.initialize(options);
  }
}
