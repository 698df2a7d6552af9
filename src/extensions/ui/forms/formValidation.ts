import { failuresOf, type RuleMap, type RuleSet, rule } from "../../../corvex-lib/validation";
import { byteLimit, bytesOf, cutToBytes } from "./byteLimits";
import { DynamicValidation, type ValidationOptions } from "./dynamicValidation";
import type { Field, FieldModel } from "./field";

/** What a form needs of the model that it checks. */
export interface ValidatedModel extends FieldModel {
  readonly attributes: object;
  readonly validation?: RuleMap;
  readonly validationOptions?: ValidationOptions;
  /** A field that keeps its rules is also held against the model's own checks while it is edited. */
  readonly checkAllValidationRules?: boolean;
  /** Bytes of the `description` */
  maxlength?(): number;
  /** The messages of the given values, or of all attributes with rules; nothing when all are valid. */
  validate(values?: Readonly<Record<string, unknown>>): Errors | undefined;
}

/** Attribute path to the message that its field shows. */
export type Errors = Readonly<Record<string, string>>;

const typingPause = 1000;
/** A check that comes due so soon after a save has nothing to add to the save's own. */
const savePause = 1000;
/** Leaving a field by tapping Save is no reason to check it twice. */
const saveTapPause = 100;

/**
 * Holds a form's fields against the rules of its model: lightly when typing pauses, fully when a field is left,
 * and all of them before a save.
 */
export class FormValidation {
  /** Milliseconds */
  lastSaveEventTimestamp = Number.NEGATIVE_INFINITY;
  readonly #model: ValidatedModel;
  readonly #dynamic: DynamicValidation;
  readonly #fields = new Map<string, Field>();
  /** Fields whose message did not come from the rules */
  readonly #told = new Set<Field>();

  constructor(model: ValidatedModel) {
    this.#model = model;
    this.#dynamic = new DynamicValidation(model, (names) => this.#report(names));
  }

  /** A screen with several forms marks all as submitted before it checks the first. */
  setIsSubmitPressed(isPressed: boolean): void {
    this.#dynamic.isSubmitPressed = isPressed;
  }

  watch(field: Field): void {
    this.#fields.set(field.key, field);
    const limit = byteLimit(field.key, this.#model);
    const { accept } = field;
    field.accept = (before, after) => cutToBytes(accept(before, after), limit - bytesOf(after));
    if (this.#dynamic.handles(field.key)) this.#dynamic.watch(field);
    else this.#watch(field);
  }

  /**
   * Checks the named attributes and what lies below them, or all that have rules, shows or clears each one's
   * message, and answers the messages: nothing when all is valid.
   */
  validate(names?: readonly string[]): Errors | undefined {
    this.setIsSubmitPressed(true);
    return this.#report(names);
  }

  /** From now on a pause in typing checks this field by all of the model's rules. */
  prevalidate(path: string): void {
    const field = this.#fields.get(path);
    const check = (typed: Field) => this.#show(typed, this.#model.validate({ [path]: typed.text })?.[path]);
    field?.on("input", () => field.wait("check", typingPause, () => check(field)));
  }

  /** Takes away every message, and starts counting anew who has left which field. */
  clear(): void {
    this.#dynamic.reset();
    for (const field of this.#fields.values()) {
      field.stop("check");
      field.set({ error: "", isInvalid: false, requirements: undefined });
    }
  }

  /** For what only the router or the screen can tell about a value. */
  showErrorMsg(path: string, message: string): void {
    const field = this.#fields.get(path);
    if (!field) return;
    this.#show(field, message);
    this.#told.add(field);
  }

  removeErrorMsg(path: string): void {
    const field = this.#fields.get(path);
    if (field) this.#show(field);
  }

  #watch(field: Field): void {
    field.on("input", () => field.wait("check", typingPause, () => this.#checkTyped(field)));
    // Enter saves, and the save checks.
    field.on("enter", () => field.stop("check"));
    // Not during the tap that ends it: a message that comes or goes would move the button from under the finger.
    field.on("blur", () => field.wait("check", 0, () => this.#checkLeft(field)));
  }

  #checkTyped(field: Field): void {
    if (!this.#isSaved(savePause)) this.#check(field, (name) => rule[name].display === "dynamic");
  }

  #checkLeft(field: Field): void {
    if (!this.#isSaved(saveTapPause)) this.#check(field, () => true);
  }

  #isSaved(time: number): boolean {
    return Date.now() - this.lastSaveEventTimestamp <= time;
  }

  /** Checks by those rules of the library that the test lets through. */
  #check(field: Field, isWanted: (name: keyof typeof rule) => boolean): void {
    const { validation, attributes, checkAllValidationRules } = this.#model;
    const rules = validation?.[field.key];
    if (!rules) return;
    const wanted: RuleSet = Object.fromEntries(
      Object.entries(rules).filter(
        ([name]) => Object.hasOwn(rule, name) && isWanted(name as keyof typeof rule),
      ),
    );
    const messages = failuresOf(wanted, field.text, field.key, attributes);
    const error =
      messages.join(" ") || (checkAllValidationRules ? this.#errors([field.key])?.[field.key] : undefined);
    this.#show(field, error);
    this.#checkOthersAgain(field);
  }

  /** What is wrong with a range's end may have been settled at its start. */
  #checkOthersAgain(changed: Field): void {
    for (const field of this.#fields.values()) {
      const isJudged = field.state.isInvalid && !this.#told.has(field) && !this.#dynamic.handles(field.key);
      if (isJudged && field !== changed) this.#show(field, this.#errors([field.key])?.[field.key]);
    }
  }

  /** Checks the attributes as the model has them, and shows what comes out on the fields. */
  #report(names?: readonly string[]): Errors | undefined {
    const errors = this.#errors(names);
    for (const field of this.#fields.values()) {
      if (!isNamed(field.key, names)) continue;
      if (this.#dynamic.handles(field.key)) this.#dynamic.settle(field);
      else this.#show(field, errors?.[field.key]);
    }
    return errors;
  }

  #errors(names?: readonly string[]): Errors | undefined {
    if (!names) return this.#model.validate();
    const paths = Object.keys(this.#model.validation ?? {}).filter((path) => isNamed(path, names));
    return this.#model.validate(Object.fromEntries(paths.map((path) => [path, this.#model.getAt(path)])));
  }

  #show(field: Field, error = ""): void {
    this.#told.delete(field);
    field.set({ error, isInvalid: error !== "" });
  }
}

const isNamed = (path: string, names: readonly string[] | undefined): boolean =>
  names === undefined || names.some((name) => path === name || path.startsWith(`${name}.`));
