import check from "icon:check";
import { html, nothing } from "lit-html";
import { icon } from "../../../partials/icon";
import { pressBack } from "../../../runtime/backButton";
import { delegate } from "../../../runtime/mvc/gestures";
import { type MarkupText, markup, t } from "../../../runtime/text/translate";
import { EditingBar } from "./editingBar";
import type { FieldModel } from "./field";
import type { FormPath } from "./formOptions";
import type { FormView } from "./formView";
import { place, type Resident } from "./place";

export type ListValue = string | number;

/** How one value reads: its label, or the label with more beneath. US English, translated when it is drawn. */
type ListText = string | { label: string; description?: MarkupText; optionalMsg?: string };

/** Attribute path to choices, as a model declares them. */
export type ListDeclaration = Readonly<
  Record<
    string,
    {
      /** The values, the name of the attribute that holds them, or a function that gives them when the list is drawn. */
      options: { src: readonly ListValue[] | string | (() => readonly ListValue[]) };
      display?: { values: Readonly<Record<string, ListText>> };
    }
  >
>;

/** What the screen shows for one value, already translated. */
export interface ListItem {
  value: ListValue;
  text: string;
  description?: unknown;
  optionalMsg?: string;
  /** `disabled`: can't be chosen */
  classes?: string;
  spanClass?: string;
}

export interface ListModel extends FieldModel {
  readonly listBuilder?: ListDeclaration;
  /** A choice was made: the screen that opened the list offers its own Save. */
  changeAttr?: boolean;
}

export interface ListOptions<M extends ListModel = ListModel> {
  /** The attribute's path. */
  attr: FormPath<M>;
  model?: M;
  /** Makes the items in place of the declaration. */
  customList?(
    values: readonly ListValue[],
    selected: unknown,
    texts: Readonly<Record<string, ListText>>,
  ): readonly ListItem[];
  /** Runs after a choice, in place of going back, and on Save. */
  customSave?(): unknown;
  /** Without it a choice brings Cancel and Save. */
  backOnSelection?: boolean;
  /** In place of the builder's own. */
  save?(): unknown;
  setValue?(value: string): void;
}

/** The list that each screen shows now. */
const lists = new WeakMap<HTMLElement, Pick<ListBuilder, "setValue">>();

/** A screen on which one of several values is chosen: `${this.list.build()}` in its template. */
export class ListBuilder<M extends ListModel = ListModel> implements Resident {
  readonly view: FormView;
  readonly model: ListModel;
  readonly attr: string;
  initialValue: unknown;
  readonly #options: ListOptions<M>;
  readonly #bar: EditingBar;

  constructor(view: FormView & { readonly model?: unknown }, options: ListOptions<M>) {
    const { model = view.model as ListModel | undefined, attr, save, setValue } = options;
    if (!model?.listBuilder)
      throw new Error("this model does not have formList attributes. Please add them.");
    this.view = view;
    this.model = model;
    this.attr = attr;
    this.#options = options;
    this.#bar = new EditingBar(view, { save: () => this.preSave(), cancel: () => this.cancel() });
    if (save) this.save = save;
    if (setValue) this.setValue = setValue;
    this.setInitialValue();

    const isHeard = lists.has(view.el);
    lists.set(view.el, this);
    if (isHeard) return;
    delegate(view.el, {
      "tap .listBuilder-item": (_, item) => lists.get(view.el)?.setValue((item as HTMLButtonElement).value),
    });
  }

  /** The list, for the screen's template. */
  build(): unknown {
    return place(this);
  }

  follow(redraw: () => void): () => void {
    const unfollow = [
      this.model.on(`change:${this.attr}`, redraw),
      this.model.on("save", () => this.setInitialValue()),
    ];
    return () => {
      for (const end of unfollow) end();
    };
  }

  template(): unknown {
    const selected = String(this.model.getAt(this.attr));
    return html`
      <div class="listBuilder form card" role="radiogroup">
        ${this.items().map((item) => itemTemplate(item, String(item.value) === selected))}
      </div>
    `;
  }

  items(): readonly ListItem[] {
    const { options, display } = this.model.listBuilder?.[this.attr] ?? { options: { src: [] } };
    const listed = typeof options.src === "string" ? this.model.getAt(options.src) : options.src;
    const values = ((typeof listed === "function" ? listed() : listed) ?? []) as readonly ListValue[];
    const texts = display?.values ?? {};
    const { customList } = this.#options;
    if (customList) return customList(values, this.model.getAt(this.attr), texts);
    return values.map((value) => declaredItem(value, texts[value]));
  }

  /** A choice becomes a text. Where the attribute holds a number, also its own item counts as a new choice. */
  setValue(value: string): void {
    if (this.model.getAt(this.attr) === value) return;
    this.model.setAt(this.attr, value);
    this.model.changeAttr = true;
    const { customSave, backOnSelection = true } = this.#options;
    if (customSave) customSave();
    else if (backOnSelection) pressBack();
    else this.showFormControls();
  }

  setInitialValue(): void {
    this.initialValue = this.model.getAt(this.attr);
  }

  get formControlsAreVisible(): boolean {
    return this.#bar.isVisible;
  }

  showFormControls(): void {
    this.#bar.show();
  }

  hideFormControls(): void {
    this.#bar.hide();
  }

  preSave(): unknown {
    const { customSave } = this.#options;
    return customSave ? customSave() : this.save();
  }

  save(): unknown {
    this.hideFormControls();
    return pressBack();
  }

  cancel(): void {
    this.model.setAt(this.attr, this.initialValue);
    this.hideFormControls();
  }
}

function declaredItem(value: ListValue, entry: ListText = ""): ListItem {
  if (typeof entry === "string") return { value, text: t(entry) };
  const { label, description, optionalMsg } = entry;
  return {
    value,
    text: t(label),
    ...(description ? { description: markup(description) } : {}),
    ...(optionalMsg ? { optionalMsg: t(optionalMsg) } : {}),
  };
}

const itemTemplate = (item: ListItem, isSelected: boolean) => html`
  <button
    type="button"
    class="row listBuilder-item ${item.classes ?? ""}"
    role="radio"
    aria-checked=${isSelected ? "true" : "false"}
    ?disabled=${item.classes?.split(" ").includes("disabled")}
    value=${item.value}
  >
    <span class="text">
      <span class="title">${item.text}</span>
      ${item.description ? html`<span class="subtitle">${item.description}</span>` : nothing}
      ${item.optionalMsg ? html`<span class="subtitle optional">${item.optionalMsg}</span>` : nothing}
    </span>
    <span class="list-icon ${item.spanClass ?? ""} ${isSelected ? "checkmark" : ""}">
      ${isSelected ? icon(check) : nothing}
    </span>
  </button>
`;
