import type { TemplateResult } from "lit-html";
import type { FieldConfig } from "../../../corvex-lib/vrex-field-config/field";
import type { Path } from "../../../runtime/paths";
import type { Replacements } from "../../../runtime/text/translate";
import type { ValidatedModel } from "./formValidation";

/** A text to translate, with its values where it has placeholders, or a template. */
export type Message = string | readonly [text: string, replacements: Replacements] | TemplateResult;

/** What a form needs of the model that it edits. */
export interface EditedModel extends ValidatedModel {
  readonly formBuilder?: FieldConfig | (() => FieldConfig);
  readonly confirmationMessage?: Message;
  /** Not in the collection yet. */
  readonly isNewModel?: boolean;
  haveConfirmationMsg?: boolean;
  hasChanged(): boolean;
  preserveState(): void;
  undo(): void;
  save?(): unknown;
}

/**
 * The paths that a form of the model may name. A builder that is declared without its model's type has none:
 * `declare formBuilder: FormBuilder<Radio>`
 */
export type FormPath<M> = M extends { readonly attributes: infer Attributes }
  ? Path<Attributes> & string
  : never;

export interface FormCollection {
  add(model: never): unknown;
  save(options: { forceSave: true }): unknown;
}

export interface FormOptions<M extends EditedModel = EditedModel> {
  /** Without it the view's own model is edited. */
  model?: M;
  /** The model is saved with its collection. */
  collection?: FormCollection;
  /** Keeps the ids of several forms on one screen apart. */
  name?: string;
  /** The inputs stand open all the time. */
  editOnly?: boolean;
  onSave?(response?: unknown): void;
  onCancel?(): void;
  onFail?(response?: unknown): void;
  /** In place of the builder's own. */
  save?(): unknown;
  cancel?(): void;
}
