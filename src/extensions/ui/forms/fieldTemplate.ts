/*
 * Draws a field either as its input or as its value to read, from the field's state and the
 * model's declaration together.
 */
import type { FormField } from "../../../corvex-lib/vrex-field-config/field";
import { displayField, editField } from "../../../partials/field";
import { shownValue, textsOf } from "./declaration";
import type { Field } from "./field";

/** The field's value to read, or its input. */
export function fieldTemplate(
  { id, key, text, state }: Field,
  declared: FormField,
  isEditing: boolean,
): unknown {
  if (isEditing) {
    // Later spreads win: a password's requirements replace any info that the declared texts bring,
    // and the field's own id and text come last.
    return editField({
      ...state,
      ...textsOf(declared, "edit"),
      ...(state.requirements ? { info: state.requirements } : {}),
      id,
      name: key,
      value: text,
      kind: declared.kind,
      autocomplete: declared.autocomplete,
      isGuarded: declared.isGuarded,
      isConcealed: declared.isConcealed,
    });
  }
  // Taken out of the texts because it stands in as the value: an empty channel with "Auto" reads
  // "Auto", yet counts as empty.
  const { placeholder, ...texts } = textsOf(declared, "display");
  const shown = shownValue(declared, text);
  return displayField({
    ...texts,
    id,
    name: key,
    // A no-break space keeps the line's height.
    value: shown || placeholder || "\u00a0",
    isEmpty: text === "",
    isMasked: shown !== "" && declared.display?.mask !== undefined,
    isLocked: state.isLocked,
  });
}
