import type { FormField, LabelText } from "../../../corvex-lib/vrex-field-config/field";
import { t } from "../../../runtime/text/translate";

/** The texts of one form of a field, translated. What the form declares itself goes before what holds for both. */
export function textsOf(declared: FormField, form: "display" | "edit") {
  const own = declared[form] ?? {};
  const labels = [own.label, declared.label];
  const link = own.optionalLink ?? declared.optionalLink;
  return {
    // A label with values is made for this very field, so it goes before a plain one.
    label: translated(labels.find((label) => typeof label === "object") ?? own.label ?? declared.label),
    placeholder: translated(own.placeholder ?? declared.placeholder),
    info: translated(own.infoMessage ?? (form === "edit" ? declared.infoMessage : undefined)),
    link: typeof link === "string" ? t(link) : link ? link() : undefined,
    maxlength: own.maxlength ?? declared.maxlength,
  };
}

const translated = (text: string | LabelText = ""): string =>
  typeof text === "string" ? t(text) : t(text.text, [...new Set(text.replacements)]);

/** The value as it reads when nobody edits it. */
export function shownValue(declared: FormField, value: string): string {
  const { mask, defaultValue = "" } = declared.display ?? {};
  const text = value || defaultValue;
  return mask ? mask.repeat([...text].length) : text;
}
