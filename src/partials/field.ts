import edit from "icon:edit";
import visibility from "icon:visibility";
import visibilityOff from "icon:visibility_off";
import { html, nothing } from "lit-html";
import { ifDefined } from "lit-html/directives/if-defined.js";
import { live } from "lit-html/directives/live.js";
import type { FieldKind } from "../corvex-lib/vrex-field-config/field";
import { t } from "../runtime/text/translate";
import { icon } from "./icon";

interface Keyboard {
  type?: string;
  inputmode?: string;
  autocapitalize?: string;
}

const keyboards: Readonly<Record<FieldKind, Keyboard>> = {
  text: {},
  name: { autocapitalize: "words" },
  email: { inputmode: "email" },
  password: { type: "password" },
  number: { inputmode: "numeric" },
  address: { inputmode: "decimal" },
  site: { inputmode: "url" },
  phone: { type: "tel" },
  lines: { autocapitalize: "sentences" },
};

/** What both forms of a field show. Texts are translated already. */
interface FieldBase {
  /** Unique in the document. */
  id: string;
  /** The attribute's path. */
  name: string;
  label: string;
  info?: unknown;
  /** Can be tapped: an icon beside the value, or a text below the field. */
  link?: unknown;
}

export interface DisplayOptions extends FieldBase {
  value: string;
  /** The value is a placeholder. */
  isEmpty?: boolean;
  /** The value is hidden behind a mask, which nobody should have to listen to. */
  isMasked?: boolean;
  /** A tap does nothing. */
  isLocked?: boolean;
}

export interface EditOptions extends FieldBase {
  value: string;
  kind?: FieldKind;
  placeholder?: string;
  error?: string;
  isInvalid?: boolean;
  /** What the phone may fill in, such as `current-password`. */
  autocomplete?: string;
  maxlength?: number | undefined;
  /** The password can be read. */
  isRevealed?: boolean;
  /** The text can't be copied or cut. */
  isGuarded?: boolean;
  /** A password that no button shows */
  isConcealed?: boolean;
}

const infoLine = ({ id, info = nothing }: FieldBase) => html`<div class="msg" id="${id}-msg">${info}</div>`;

const linkButton = (link: unknown, name = "") =>
  html`<button type="button" class="optional-link ${name}">${link}</button>`;

const linkBeside = ({ link }: FieldBase) => (link && typeof link !== "string" ? linkButton(link) : nothing);

const linkBelow = ({ link }: FieldBase) =>
  link && typeof link === "string" ? linkButton(link, "below") : nothing;

/** The value to read; a tap on it opens the field. */
export const displayField = (options: DisplayOptions) => html`
  <div class="field display display-${options.name}" data-field=${options.id}>
    <div class="line">
      <button type="button" class="open" id="display-${options.id}" ?disabled=${options.isLocked}>
        <span class="text">
          <span class="label">${options.label}</span>
          <span class="value ${options.isEmpty ? "placeholder" : ""} ${options.isMasked ? "masked" : ""}" aria-hidden=${options.isMasked ? "true" : nothing}
            ><bdi>${options.value}</bdi></span
          >
        </span>
        ${options.isLocked ? nothing : icon(edit)}
      </button>
      ${linkBeside(options)}
    </div>
    ${infoLine(options)} ${linkBelow(options)}
  </div>
`;

/** The input, with its error and its message below. Both lines always stand, so that changes are read out. */
export function editField(options: EditOptions) {
  const { id, name, label, kind = "text", error, isInvalid = false } = options;
  return html`
    <div class="field edit edit-${name} ${isInvalid ? "invalid" : ""}" data-field=${id}>
      ${label ? html`<label class="label" for=${id}>${label}</label>` : nothing}
      <div class="line">
        ${kind === "lines" ? linesInput(options) : lineInput(options, keyboards[kind])}
        ${kind === "password" && options.value && !options.isConcealed ? revealButton(options) : nothing} ${linkBeside(options)}
      </div>
      <div class="error error-${name}" id="${id}-error" aria-live="polite">${error || nothing}</div>
      ${infoLine(options)} ${linkBelow(options)}
    </div>
  `;
}

/** Arabic and Persian keyboards have digits of their own, which no router understands. */
export const plainDigits = (text: string): string =>
  text.replace(/[\u0660-\u0669\u06f0-\u06f9]/g, (digit) => String(digit.charCodeAt(0) & 15));

/** Before anybody else hears of the typed text. A code is often written with a space in the middle, or pasted with one. */
function tidyNumber({ target }: Event): void {
  const input = target as HTMLInputElement;
  const { value, selectionStart, maxLength } = input;
  // In a full field digits may have been cut off, and the rest must not pass for the whole number.
  const spaces = value.length === maxLength ? /\s+$/ : /\s/g;
  const tidy = (text: string) => plainDigits(text).replace(spaces, "");
  if (tidy(value) === value) return;
  const caret = tidy(value.slice(0, selectionStart ?? value.length)).length;
  input.value = tidy(value);
  input.setSelectionRange(caret, caret);
}

const lineInput = (
  options: EditOptions,
  { type = "text", inputmode, autocapitalize = "off" }: Keyboard,
) => html`
  <input
    id=${options.id}
    name=${options.name}
    class="${options.kind === "password" ? "password" : ""} ${options.isGuarded ? "guarded" : ""}"
    type=${type === "password" && options.isRevealed ? "text" : type}
    .value=${live(options.value)}
    inputmode=${ifDefined(inputmode)}
    @input=${options.kind === "number" || options.kind === "address" ? tidyNumber : nothing}
    autocapitalize=${autocapitalize}
    autocomplete=${options.autocomplete ?? "off"}
    autocorrect="off"
    spellcheck="false"
    dir=${options.value ? "auto" : nothing}
    maxlength=${ifDefined(options.maxlength)}
    placeholder=${options.placeholder || nothing}
    aria-label=${options.label ? nothing : options.placeholder || nothing}
    aria-invalid=${options.isInvalid ? "true" : nothing}
    aria-describedby="${options.id}-error ${options.id}-msg"
  />
`;

/** Grows with its text. */
const linesInput = (options: EditOptions) => html`
  <div class="growing" data-text=${options.value}>
    <textarea
      id=${options.id}
      name=${options.name}
      rows="1"
      .value=${live(options.value)}
      autocapitalize="sentences"
      autocomplete="off"
      dir=${options.value ? "auto" : nothing}
      maxlength=${ifDefined(options.maxlength)}
      placeholder=${options.placeholder || nothing}
      aria-label=${options.label ? nothing : options.placeholder || nothing}
      aria-invalid=${options.isInvalid ? "true" : nothing}
      aria-describedby="${options.id}-error ${options.id}-msg"
    ></textarea>
  </div>
`;

const revealButton = ({ isRevealed }: EditOptions) => html`
  <button type="button" class="reveal" aria-label=${isRevealed ? t("Hide password") : t("Show password")}>
    ${icon(isRevealed ? visibilityOff : visibility)}
  </button>
`;
