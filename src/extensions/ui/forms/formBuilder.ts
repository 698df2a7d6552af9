import { type FieldConfig, type FormField, mergeFields } from "../../../corvex-lib/vrex-field-config/field";
import { Field, type FieldEvents } from "./field";
import { fieldTemplate } from "./fieldTemplate";
import type { FormBuilderController } from "./formBuilderController";
import type { EditedModel, FormOptions, FormPath } from "./formOptions";
import { type Errors, FormValidation } from "./formValidation";
import type { FormView } from "./formView";
import { hear } from "./hearing";
import { place } from "./place";

/** Handlers of one field's input. */
export type FieldHandlers = Partial<Record<keyof FieldEvents, () => void>>;

type ByPath<M, Value> = { readonly [Path in FormPath<M>]?: Value };

const focusPause = 20;
const leavePause = 1200;

/**
 * A form on a screen: draws the fields that its model declares, and lets them be read and edited in place.
 *
 * `${this.formBuilder.build(["ipAddress", "subnetMask"])}` in the screen's template draws two of them.
 */
export class FormBuilder<M extends EditedModel = EditedModel> {
  readonly view: FormView;
  readonly model: EditedModel;
  readonly formValidation: FormValidation;
  readonly editOnly: boolean;
  /** Has the screen's Cancel and Save, where there are any. */
  controller: FormBuilderController | undefined;

  readonly #id: string;
  readonly #fields = new Map<FormPath<M>, Field>();
  /** What the screen's template changes in the declared fields. */
  readonly #changes = new Map<string, FormField>();

  constructor(view: FormView & { readonly model?: unknown }, options: FormOptions<M> = {}) {
    const { model = view.model as EditedModel | undefined, editOnly = false, name } = options;
    if (!model?.formBuilder) {
      throw new Error("this model does not have formBuilder attributes. Please add them.");
    }
    this.view = view;
    this.model = model;
    this.formValidation = new FormValidation(model);
    this.editOnly = editOnly;
    this.#id = name ? `${view.cid}-${name}` : view.cid;
  }

  // Fields

  /** The given fields, or all that are declared, for the screen's template. */
  build(
    paths: readonly FormPath<M>[] = Object.keys(this.#declared) as FormPath<M>[],
    changes: ByPath<M, FormField> = {},
  ): unknown[] {
    return paths.map((path) => {
      this.#changes.set(path, changes[path] ?? {});
      return place(this.#fieldAt(path));
    });
  }

  /** The fields that are on the screen now */
  get drawnPaths(): string[] {
    const ids = [...this.view.el.querySelectorAll<HTMLElement>(".field")].map(
      ({ dataset }) => dataset["field"],
    );
    return [...this.#fields.values()].filter(({ id }) => ids.includes(id)).map(({ key }) => key);
  }

  /** Opens the field's input. */
  edit(path: FormPath<M>): void {
    const field = this.#fieldAt(path);
    field.set({ isEditing: true });
    if (!this.editOnly && !this.#declaredAt(path).edit?.cancelFocus) field.element?.focus();
  }

  /** Shows the field's value to read. */
  display(path: FormPath<M>): void {
    this.#fieldAt(path).set({ isEditing: false, isRevealed: false });
  }

  editable(paths: Iterable<FormPath<M>> = this.#fields.keys()): void {
    for (const path of paths) this.#fieldAt(path).set({ isEditing: true });
  }

  displayable(paths: Iterable<FormPath<M>> = this.#fields.keys()): void {
    for (const path of paths) this.display(path);
  }

  /** A tap on the value opens the field again. */
  enableTap(path: FormPath<M>): void {
    this.#fieldAt(path).set({ isLocked: false });
  }

  disableTap(path: FormPath<M>): void {
    this.#fieldAt(path).set({ isLocked: true });
  }

  /** Hears the fields' inputs beside the builder. A handler that is set twice runs once. */
  setEvents(events: ByPath<M, FieldHandlers>): void {
    for (const [path, handlers] of Object.entries(events) as [FormPath<M>, FieldHandlers][]) {
      const field = this.#fieldAt(path);
      for (const [name, handler] of Object.entries(handlers))
        field.on(name as keyof FieldEvents, handler, this);
    }
  }

  /** The field is as if it had never been shown; the model keeps its value. */
  clean(path: FormPath<M>): void {
    this.#fields.get(path)?.end();
    this.#fields.delete(path);
  }

  cleanAll(): void {
    for (const path of [...this.#fields.keys()]) this.clean(path);
  }

  #fieldAt(path: FormPath<M>): Field {
    const known = this.#fields.get(path);
    if (known) return known;
    const field = new Field(`${this.#id}-${path}`, path, this.model, () => this.#template(field));
    this.#fields.set(path, field);
    const { kind, autocomplete } = this.#declaredAt(path);
    if (kind === "address") field.accept = withDots;
    if (kind === "email") field.accept = withoutSpaces;
    // A sign-in takes its password letter for letter, and a rule against the space tells the person of it.
    const isExact =
      autocomplete?.endsWith("-password") || this.model.validation?.[path]?.noSurroundWhitespace;
    if (!isExact) for (const end of ["blur", "enter"] as const) field.on(end, () => field.trim());
    this.formValidation.watch(field);
    this.#watch(field);
    hear(this.view.el, field);
    return field;
  }

  /** Read anew each time: the model may have switched a field off or on. */
  get #declared(): FieldConfig {
    const { formBuilder = {} } = this.model;
    return typeof formBuilder === "function" ? formBuilder() : formBuilder;
  }

  #declaredAt(path: string): FormField {
    const { [path]: declared = {} } = this.#declared;
    return mergeFields({ [path]: declared }, { [path]: this.#changes.get(path) ?? {} })[path] ?? {};
  }

  #template(field: Field): unknown {
    const declared = this.#declaredAt(field.key);
    if (declared.options?.disabled) return undefined;
    return fieldTemplate(field, declared, this.editOnly || field.state.isEditing);
  }

  #watch(field: Field): void {
    const { keyboard } = this.view.sandbox.util;
    field.on("open", () => {
      this.clearConfirm();
      this.edit(field.key as FormPath<M>);
    });
    field.on("close", (event) => {
      if (this.editOnly) return;
      event.preventDefault();
      this.display(field.key as FormPath<M>);
    });
    field.on("link", (event) => {
      field.element?.blur();
      this.view.optionalLinkCb?.(event, field.key, this.model);
    });
    field.on("input", () => {
      if (this.model.hasChanged()) this.showFormControls();
    });
    field.on("focus", () => {
      field.stop("leave");
      // The same tap may have asked the keyboard to hide.
      field.wait("keyboard", focusPause, () => keyboard.stop());
    });
    const rest = () => {
      if (!this.editOnly && !field.state.isInvalid) this.display(field.key as FormPath<M>);
    };
    field.on("blur", () => {
      keyboard.hide();
      field.wait("leave", leavePause, rest);
    });
    field.on("away", rest);
  }

  // Saving: the screen does it, for all its forms at once.

  showFormControls(): void {
    this.controller?.showFormControls();
  }

  hideFormControls(): void {
    this.controller?.hideFormControls();
  }

  save(): unknown {
    return this.controller?.save();
  }

  cancel(): unknown {
    return this.controller?.cancel();
  }

  finishSave(): void {
    this.controller?.finishSave();
  }

  failSave(refused?: Errors): void {
    this.controller?.failSave(refused);
  }

  /** Shows the messages of the fields that fail and answers them; nothing when all is valid. */
  validate(): Errors | undefined {
    return this.formValidation.validate();
  }

  clearValidation(): void {
    this.formValidation.clear();
  }

  /** Opens the fields in error, and leads the person to the first. */
  showErrors(errors: Errors): void {
    const failing = [...this.#fields.values()].filter(({ key }) => errors[key] !== undefined);
    for (const field of failing) field.set({ isEditing: true });
    failing
      .map((field) => field.element)
      .find((element) => element !== null)
      ?.focus();
  }

  // Banners stand on the page, also when the form is in a section of it.

  get #page(): FormView {
    return this.controller?.view ?? this.view;
  }

  confirm(message?: unknown, kind?: string): void {
    this.#page.showConfirmationMsg?.(message, kind);
  }

  clearConfirm(): void {
    this.#page.hideConfirmationMsg?.();
  }

  showFailMsg(): void {
    this.#page.showFailMsg?.();
  }

  hideFailMsg(): void {
    this.#page.hideFailMsg?.();
  }
}

/** Where numbers are written with a comma, the phone's number keys have no dot. Arabic ones have a comma of their own. */
const withDots = (typed: string): string => typed.replace(/[,\u066b\u060c]/g, ".");

/** A keyboard that completes an address adds a space to it, and a pasted one often brings one. */
const withoutSpaces = (typed: string): string => typed.replace(/\s/g, "");
