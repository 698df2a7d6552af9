/** A text with values for its placeholders. */
export interface LabelText {
  text: string;
  replacements: readonly unknown[];
}

/** What a field takes, and so which keyboard the phone shows for it. */
export type FieldKind =
  "text" | "name" | "email" | "password" | "number" | "address" | "site" | "phone" | "lines";

/** What stands around a field. Texts are translated when the form is drawn. */
interface FieldTexts {
  label?: string | LabelText;
  placeholder?: string | LabelText;
  infoMessage?: string | LabelText;
  /** Beside the value, and can be tapped: a text, or an operation that draws an icon. `false` turns it off. */
  optionalLink?: string | (() => unknown) | false;
  maxlength?: number;
}

/** One field of a form: what holds for both of its forms, and what for one of them. */
export interface FormField extends FieldTexts {
  options?: { disabled?: boolean };
  display?: FieldTexts & {
    /** Stands for every character of the value. */
    mask?: string;
    /** Shown for an empty value. */
    defaultValue?: string;
  };
  edit?: FieldTexts & {
    /** The input waits for a tap of its own. */
    cancelFocus?: boolean;
  };
  kind?: FieldKind;
  /** What the phone may fill in, such as `current-password` */
  autocomplete?: string;
  /** The text can't be copied or cut. */
  isGuarded?: boolean;
  /** A password that no button shows */
  isConcealed?: boolean;
}

/** A form's fields by attribute path. */
export type FieldConfig = Readonly<Record<string, FormField>>;

/** The second table laid over the first, field by field. */
export function mergeFields(fields: FieldConfig, changes: FieldConfig = {}): FieldConfig {
  const merged: Record<string, FormField> = { ...fields };
  for (const [path, change] of Object.entries(changes)) {
    const field = merged[path] ?? {};
    const entry: FormField = { ...field, ...change };
    for (const part of ["options", "display", "edit"] as const) {
      if (field[part] && change[part]) entry[part] = { ...field[part], ...change[part] };
    }
    merged[path] = entry;
  }
  return merged;
}
