import type { FieldConfig } from "../../../corvex-lib/vrex-field-config/field";
import type { Path } from "../../../runtime/paths";
import type { ValidatedModel } from "./formValidation";

/** What a form needs of the model that it edits. */
export interface EditedModel extends ValidatedModel {
  readonly formBuilder?: FieldConfig | (() => FieldConfig);
  /** Of a draft */
  readonly hasEdits?: boolean;
  hasChanged(): boolean;
}

/**
 * The paths that a form of the model may name. A builder that is declared without its model's type has none:
 * `declare formBuilder: FormBuilder<Radio>`
 */
export type FormPath<M> = M extends { readonly attributes: infer Attributes }
  ? Path<Attributes> & string
  : never;

export interface FormOptions<M extends EditedModel = EditedModel> {
  /** Without it the view's own model is edited. */
  model?: M;
  /** Keeps the ids of several forms on one screen apart. */
  name?: string;
  /** The inputs stand open all the time. */
  editOnly?: boolean;
}
