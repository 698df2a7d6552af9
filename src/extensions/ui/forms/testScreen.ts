/*
 * Puts a working form on a page for tests and lets a test use it as a person would. `openScreen`
 * creates `FormScreen` over a sandbox with mocked keyboard and `during`, and opens it under
 * `document.body`; `handsOn` then drives one field through real DOM events. Its helpers look their
 * elements up anew at each use, so one handle outlives redraws.
 */
import { html } from "lit-html";
import { vi } from "vitest";
import { create } from "../../../runtime/create";
import { device } from "../../../runtime/device";
import { applicationSandbox, type Sandbox, widgetSandbox } from "../../../runtime/sandbox";
import type { FormModel } from "../../models/formModel";
import { PageBaseView } from "../../views/pageBaseView";
import { FormBuilder } from "./formBuilder";
import { FormBuilderController } from "./formBuilderController";
import type { EditedModel, FormOptions } from "./formOptions";

/** For tests: a screen with a Save that draws all the fields of its model's form, and saves nothing. */
class FormScreen extends PageBaseView<{ form: FormOptions }> {
  declare formBuilder: FormBuilder<FormModel>;
  override isEditable = true;
  optionalLinkCb = vi.fn();
  save = vi.fn();
  cancel = vi.fn();
  readonly forms = new FormBuilderController(this, this);

  override beforeRender(): void {
    // `content` calls `build` on this builder, so it has to exist before the content is drawn.
    this.formBuilder = new FormBuilder(this, this.options.form as FormOptions<FormModel>);
    this.forms.addFormBuilder(this.formBuilder);
  }

  override content(): unknown {
    return html`<div class="card">${this.formBuilder.build()}</div>`;
  }
}

export function testSandbox(): Sandbox {
  // `Object.assign` is shallow: `util` and `uiInterface` are replaced whole. `during` runs the
  // work at once and returns its result, so the work itself still happens.
  return Object.assign(widgetSandbox(applicationSandbox(device), "vantrel_test"), {
    util: { keyboard: { hide: vi.fn(), stop: vi.fn() } },
    uiInterface: { during: vi.fn((_texts: unknown, work: () => unknown) => work()) },
  } as unknown as Partial<Sandbox>);
}

export function openScreen(
  model: EditedModel,
  options: Omit<FormOptions, "model"> = {},
  sandbox = testSandbox(),
) {
  const entry = { path: "", sandbox, View: FormScreen, viewType: "internalPage" } as never;
  const form = { model, ...options };
  const screen = create(FormScreen, { sandbox, entry, form, parentElement: document.body });
  screen.open();
  return screen;
}

/** What a person does with one field of a screen. */
export function handsOn(root: HTMLElement, path: string) {
  // The hyphen anchors the match: `name` finds `x-name` but not `x-nickname`. With several
  // matches, the first in the document counts.
  const field = () => root.querySelector<HTMLElement>(`[data-field$="-${path}"]`);
  const input = () => field()?.querySelector<HTMLInputElement>("input, textarea");
  return {
    tap: (selector = ".open") => field()?.querySelector<HTMLElement>(selector)?.click(),
    enter: () => input()?.focus(),
    type(text: string) {
      const element = input();
      if (!element) throw new Error(`"${path}" can't be edited now`);
      element.value = text;
      // Setting `value` from code fires no event, so the form would not hear of the text without
      // this one.
      element.dispatchEvent(new Event("input", { bubbles: true }));
    },
    press: (key: string) => input()?.dispatchEvent(new KeyboardEvent("keydown", { key, bubbles: true })),
    leave: () => input()?.blur(),
    get isOpen() {
      return input() != null;
    },
    get isInvalid() {
      return field()?.classList.contains("invalid") ?? false;
    },
    get text() {
      // An open input wins even when empty, because `??` passes on only null or undefined.
      return input()?.value ?? field()?.querySelector(".value")?.textContent;
    },
    get error() {
      return field()?.querySelector(".error")?.textContent;
    },
    get info() {
      return field()?.querySelector(".msg")?.textContent?.replace(/\s+/g, " ").trim();
    },
    get element() {
      return field();
    },
  };
}
