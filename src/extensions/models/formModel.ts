import { failuresOf, type RuleMap } from "../../corvex-lib/validation";
import { type FieldConfig, type LabelText, mergeFields } from "../../corvex-lib/vrex-field-config/field";
import { Model } from "../../runtime/mvc/model";
import { type Container, isEqual, withoutPath } from "../../runtime/paths";
import type { ValidationOptions } from "../ui/forms/dynamicValidation";
import type { ListDeclaration } from "../ui/forms/listBuilder";

/** Attribute path to the message for its value. */
export type Messages = Record<string, string>;

/** The model base for forms: validation rules, field texts, and attributes that can be disabled. */
export class FormModel<Form extends object = Container> extends Model<Form> {
  /** Rules by attribute path. Replaced, never changed in place. */
  validation: RuleMap = {};
  validationOptions?: ValidationOptions;
  /** The fields' texts, shared by all models of the same settings */
  fieldConfig: FieldConfig = {};
  /** This model's additions to `fieldConfig` */
  formBuilderExtend?: () => FieldConfig;
  /** The form's fields, or a function that returns them. */
  formBuilder: FieldConfig | (() => FieldConfig) = () =>
    mergeFields(this.fieldConfig, this.formBuilderExtend?.());
  listBuilder: ListDeclaration = {};
  /** Shown after a save, in place of "Saved". */
  confirmationMessage?: string;
  /** The values at the start of an edit. The screen sets it when the edit begins. */
  prevAttrs: Container = {};
  /** A value was picked on a list screen; the screen that opened the list clears it. */
  changeAttr = false;
  #disabledAttributes: Record<string, unknown> = {};

  /** The messages of all attributes with rules, or of the given ones; nothing when all are valid. */
  validate(values?: Readonly<Record<string, unknown>>): Messages | undefined {
    const messages: Messages = {};
    for (const path of Object.keys(this.validation)) {
      if (values && !(path in values)) continue;
      const message = this.preValidate(path, values ? values[path] : this.getAt(path));
      if (message) messages[path] = message;
    }
    return Object.keys(messages).length > 0 ? messages : undefined;
  }

  isValid(): boolean {
    return this.validate() === undefined;
  }

  /** The message that a value would get; empty when it is valid. */
  preValidate(path: string, value: unknown): string {
    return failuresOf(this.validation[path] ?? {}, value, path, this.attributes).join(" ");
  }

  getLabel(field: string, ...replacements: unknown[]) {
    return fieldText(this.fieldConfig[field]?.label, replacements);
  }

  getPlaceholder(field: string, ...replacements: unknown[]) {
    return fieldText(this.fieldConfig[field]?.placeholder, replacements);
  }

  getInfoMessage(field: string, ...replacements: unknown[]) {
    return fieldText(this.fieldConfig[field]?.infoMessage, replacements);
  }

  /** Whether anything still differs from `prevAttrs` after a change. Looks at the first changed attribute. */
  checkIfChanged(changed: Readonly<Container>): boolean {
    const [name] = Object.keys(changed);
    // `result` belongs to an answer, not to the user's edit.
    if (name === undefined || name === "result") return false;
    if (!(name in this.prevAttrs)) {
      this.prevAttrs = { ...this.prevAttrs, [name]: this.previous(name) };
      return true;
    }
    if (!isEqual(changed[name], this.prevAttrs[name])) return true;
    this.prevAttrs = withoutPath(this.prevAttrs, name);
    return Object.keys(this.prevAttrs).length > 0;
  }

  /** Removes an attribute that the router does not support from the model, its form and its rules. */
  deleteUnsupportedAttribute(path: string): void {
    const isOwnRule = path in this.validation;
    const kept = Object.entries(this.validation).filter(([ruled]) =>
      isOwnRule ? ruled !== path : !ruled.includes(path),
    );
    this.validation = Object.fromEntries(kept);
    this.#setDisabled(path, true);
    const { defaults } = this;
    if (defaults) this.defaults = () => withoutPath(defaults(), path);
    this.unset(path, { silent: true });
  }

  /** Removes an attribute, and remembers its value for `enableAttribute`. */
  disableAttribute(path: string): void {
    const value = this.getAt(path);
    // A second call must not overwrite the remembered value.
    if (value !== undefined) this.#disabledAttributes[path] = value;
    this.deleteUnsupportedAttribute(path);
  }

  /** Brings an attribute back. Its rules are up to the model. */
  enableAttribute(path: string): void {
    const value = this.#disabledAttributes[path];
    if (!value) return;
    delete this.#disabledAttributes[path];
    this.#setDisabled(path, false);
    this.setAt(path, value);
  }

  disableAttributes(paths: readonly string[]): void {
    for (const path of paths) this.disableAttribute(path);
  }

  enableAttributes(paths: readonly string[]): void {
    for (const path of paths) this.enableAttribute(path);
  }

  /** Switches the same attributes and rules off as another instance. Own rules stay: they may refer to this one. */
  protected takeDisabled(other: FormModel<Form>): void {
    this.#disabledAttributes = { ...other.#disabledAttributes };
    const rules = Object.entries(other.validation).map(([path, set]) => [path, this.validation[path] ?? set]);
    this.validation = Object.fromEntries(rules);
    if (typeof other.formBuilder !== "function") this.formBuilder = other.formBuilder;
  }

  /** Back to the undo point. */
  reset(): void {
    this.undo();
  }

  #setDisabled(path: string, disabled: boolean): void {
    if (typeof this.formBuilder === "function" || !this.formBuilder[path]) return;
    this.formBuilder = mergeFields(this.formBuilder, { [path]: { options: { disabled } } });
  }
}

/** A text of a field, with the values for its placeholders. */
function fieldText(text: string | LabelText | undefined, replacements: readonly unknown[]): LabelText {
  return { text: typeof text === "object" ? text.text : (text ?? ""), replacements };
}
