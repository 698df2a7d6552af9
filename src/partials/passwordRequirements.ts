import check from "icon:check";
import { html, nothing } from "lit-html";
import { t, text } from "../runtime/text/translate";
import { icon } from "./icon";

/** Which requirements a typed text meets, and how the list is to look. What is missing counts as not met. */
export interface Requirements {
  readonly [rule: string]: boolean | undefined;
  /** The field was left, or a submit tried. */
  readonly isBlur: boolean;
  /** The list does not show as an error. */
  readonly isValid: boolean;
}

const items = {
  minLength: text("At least 10 characters"),
  hasUpperAndLowerCase: text("Upper and lowercase letters"),
  hasAtLeastOneNumber: text("1 number"),
  hasPasswordSpecialCharacter: text("1 special character"),
};

/** Tells under a new password, while it is typed, what it still lacks. */
export const passwordRequirementsTemplate = (met: Requirements) => html`
  <div
    class="passwordRequirementsContainer ${met.isBlur ? "isBlur" : ""} ${met.isValid ? "isValid" : ""}"
  >
    <p>${t("Your password must have:")}</p>
    <ul>
      ${Object.entries(items).map(
        ([rule, label]) => html`
          <li class=${met[rule] ? "valid" : ""}>
            ${met[rule] ? icon(check, { label: t("Met") }) : nothing} ${t(label)}
          </li>
        `,
      )}
    </ul>
  </div>
`;
