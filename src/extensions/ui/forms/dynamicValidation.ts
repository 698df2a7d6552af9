import { failuresOf, type RuleMap, type RuleSet } from "../../../corvex-lib/validation";
import type { Requirements } from "../../../partials/passwordRequirements";
import type { Field } from "./field";

type RuleName = keyof RuleSet;

/** Fields whose requirements show while they are typed, by attribute path. */
export interface ValidationOptions {
  /** The rules that the field's template shows; they have no message of their own. */
  dynamicValidation?: Readonly<Record<string, readonly RuleName[]>>;
  validationTemplate?: Readonly<Record<string, (met: Requirements) => unknown>>;
  /** Every field with rules is checked this way. */
  forceDynamicValidation?: boolean;
  /** Attributes that are checked again after each key typed in this one. */
  validateOtherAttributes?: Readonly<Record<string, { attributesToValidate: readonly string[] }>>;
}

interface CheckedModel {
  readonly attributes: object;
  readonly validation?: RuleMap;
  readonly validationOptions?: ValidationOptions;
}

const typingPause = 250;
/** The tap that clears a form also takes the focus from its field. */
const clearPause = 200;

/** Shows while a password is typed what it still lacks, and calls that an error only when the person is done. */
export class DynamicValidation {
  isSubmitPressed = false;
  readonly #model: CheckedModel;
  readonly #validate: (names: readonly string[]) => unknown;
  readonly #left = new Set<string>();
  #resetAt = Number.NEGATIVE_INFINITY;

  constructor(model: CheckedModel, validate: (names: readonly string[]) => unknown) {
    this.#model = model;
    this.#validate = validate;
  }

  handles(path: string): boolean {
    const { dynamicValidation, forceDynamicValidation = false } = this.#model.validationOptions ?? {};
    return (
      dynamicValidation !== undefined && (forceDynamicValidation || Object.hasOwn(dynamicValidation, path))
    );
  }

  watch(field: Field): void {
    field.on("focus", () => this.#show(field, this.#run(field).met, field.state.error));
    field.on("input", () => this.#checkSoon(field));
    field.on("enter", () => {
      this.isSubmitPressed = true;
      this.#checkSoon(field);
    });
    field.on("blur", () => {
      if (Date.now() - this.#resetAt <= clearPause) return;
      this.#left.add(field.key);
      field.wait("check", typingPause, () => this.settle(field));
    });
  }

  reset(): void {
    this.isSubmitPressed = false;
    this.#left.clear();
    this.#resetAt = Date.now();
  }

  /** Checks the field, and puts the requirements away when it passes. */
  settle(field: Field): void {
    if (this.#check(field)) field.set({ requirements: undefined });
  }

  #checkSoon(field: Field): void {
    field.wait("check", typingPause, () => {
      this.#check(field);
      const others = this.#model.validationOptions?.validateOtherAttributes?.[field.key];
      if (others) this.#validate(others.attributesToValidate);
    });
  }

  #check(field: Field): boolean {
    const { met, message } = this.#run(field);
    this.#show(field, met, message);
    return message === "" && !Object.values(met).includes(false);
  }

  /** Which of the shown requirements are met, and the message of the first other rule that fails. */
  #run(field: Field): { met: Record<string, boolean>; message: string } {
    const shown: readonly string[] = this.#model.validationOptions?.dynamicValidation?.[field.key] ?? [];
    const met: Record<string, boolean> = {};
    let message = "";
    for (const [name, parameter] of Object.entries(this.#model.validation?.[field.key] ?? {})) {
      const [failure = ""] = failuresOf({ [name]: parameter }, field.text, field.key, this.#model.attributes);
      if (shown.includes(name)) met[name] = failure === "";
      else message ||= failure;
    }
    return { met, message };
  }

  #show(field: Field, met: Readonly<Record<string, boolean>>, error: string): void {
    const template = this.#model.validationOptions?.validationTemplate?.[field.key];
    const isBlur = this.isSubmitPressed || this.#left.has(field.key);
    const isValid = !template || !isBlur || !Object.values(met).includes(false);
    field.set({
      error,
      isInvalid: error !== "" || !isValid,
      requirements: template?.({ ...met, isBlur, isValid }),
    });
  }
}
