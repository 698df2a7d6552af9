import { editField } from "../../partials/field";
import { t } from "../../runtime/text/translate";

/** The input for a one-time code, which the phone may fill in by itself. */
export const codeField = (options: { id: string; value: string; error: string; info?: string }) =>
  editField({
    ...options,
    name: "code",
    label: "",
    placeholder: t("One-time verification code"),
    kind: "number",
    autocomplete: "one-time-code",
    isInvalid: options.error !== "",
  });
