/*
 * Opens a page around one list, clicks its items and looks at what a choice did to the model, to
 * the list and to the way back. `open` makes a fresh model and screen and hands out functions that
 * read the drawn items anew at each call, since a choice redraws the list. `choose` clicks an item
 * and lets timers run before the test reads on. Going back is observed as the `backbutton` event
 * on the document.
 */
import { html } from "lit-html";
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { create } from "../../../runtime/create";
import { markupText } from "../../../runtime/text/translate";
import { FormModel } from "../../models/formModel";
import { PageBaseView } from "../../views/pageBaseView";
import { ListBuilder, type ListDeclaration, type ListModel, type ListOptions } from "./listBuilder";
import { testSandbox } from "./testScreen";

/**
 * `FormPath` is `never` for a model type without `attributes`, and then no `attr` could be named.
 */
type AnyList = ListModel & { attributes: Record<string, unknown> };

class Settings extends FormModel<{
  mode: string;
  txKey: number | string;
  countries: string[];
  country: string;
}> {
  override defaults = () => ({ mode: "Allow", txKey: 1, countries: ["US", "CA"], country: "US" });
  /**
   * Covers three sources of values: fixed texts, numbers, and the name of an attribute that holds
   * them. `Deny` is left without a text.
   */
  override listBuilder: ListDeclaration = {
    mode: {
      options: { src: ["Disabled", "Allow", "Deny"] },
      display: {
        values: {
          Disabled: "Off",
          Allow: { label: "<i>Allow</i>", description: markupText("Only the <b>listed</b> devices") },
        },
      },
    },
    txKey: { options: { src: [1, 2] }, display: { values: { 1: "1", 2: "2" } } },
    country: { options: { src: "countries" }, display: { values: { US: "USA", CA: "Canada" } } },
  };
}

class ListScreen extends PageBaseView<{ list: Omit<ListOptions<AnyList>, "model"> }, Settings> {
  list!: ListBuilder<AnyList>;
  override isEditable = true;

  override beforeRender(): void {
    this.list = new ListBuilder(this, this.options.list);
  }

  override content(): unknown {
    return html`${this.list.build()}`;
  }
}

const goBack = vi.fn();
// The listener is added once for all tests, so its count has to be cleared before each.
document.addEventListener("backbutton", goBack);

function open(list: Omit<ListOptions<AnyList>, "model">, isEditable = true) {
  const sandbox = testSandbox();
  const model = create(Settings);
  model.preserveState();
  const entry = { path: "", sandbox, View: ListScreen, viewType: "internalPage" } as never;
  const screen = create(ListScreen, { sandbox, entry, list, model, parentElement: document.body });
  screen.isEditable = isEditable;
  screen.updateNow();
  const items = () => [...screen.el.querySelectorAll<HTMLButtonElement>(".listBuilder-item")];
  return {
    model,
    screen,
    items,
    labels: () => items().map((item) => item.querySelector(".title")?.textContent),
    selected: () => items().find((item) => item.querySelector(".checkmark"))?.value,
    async choose(value: string) {
      items()
        .find((item) => item.value === value)
        ?.click();
      await vi.advanceTimersByTimeAsync(1);
    },
  };
}

beforeEach(() => {
  vi.useFakeTimers();
  goBack.mockClear();
});
afterEach(() => {
  document.body.replaceChildren();
  vi.useRealTimers();
});

describe("a list", () => {
  it("shows labels as texts and descriptions as the markup that stands in the code", () => {
    const { labels, items, selected } = open({ attr: "mode" });
    // Markup in a plain label stays visible as characters. `Deny` has no entry in `values`, so its
    // title is empty.
    expect(labels()).toEqual(["Off", "<i>Allow</i>", ""]);
    expect(items()[1]?.querySelector(".subtitle b")?.textContent).toBe("listed");
    expect(selected()).toBe("Allow");
  });

  it("takes its values from the model's attribute, or its items from the screen", () => {
    expect(open({ attr: "country" }).labels()).toEqual(["USA", "Canada"]);
    const customList = vi.fn((values: readonly unknown[]) => [{ value: "CA", text: String(values.length) }]);
    expect(open({ attr: "country", customList }).labels()).toEqual(["2"]);
    expect(customList).toHaveBeenCalledWith(["US", "CA"], "US", { US: "USA", CA: "Canada" });
  });
});

describe("a choice", () => {
  it("is set, told to the screen that opened the list, and leads back there", async () => {
    const { model, choose, selected } = open({ attr: "mode" });
    await choose("Allow");
    // `Allow` is set already, so `setValue` returns before it marks the model or goes back.
    expect([model.changeAttr, goBack.mock.calls.length]).toEqual([false, 0]);
    await choose("Deny");
    expect([model.get("mode"), model.changeAttr, goBack.mock.calls.length]).toEqual(["Deny", true, 1]);
    expect(selected()).toBe("Deny");
  });

  it("of a number becomes a text, also of the one that is set", async () => {
    const { model, choose, selected } = open({ attr: "txKey" });
    expect(selected()).toBe("1");
    // The model holds the number 1 and the button gives the text `1`. They are not strictly equal,
    // so tapping the selected item still counts as a choice, and the text is stored.
    await choose("1");
    expect([model.get("txKey"), model.changeAttr, goBack.mock.calls.length]).toEqual(["1", true, 1]);
  });

  it("of a disabled item is not taken", async () => {
    const customList = () => [{ value: "CA", text: "Canada", classes: "disabled" }];
    const { model, choose } = open({ attr: "country", customList });
    // The class also sets the button's `disabled`, and a disabled button fires no click.
    await choose("CA");
    expect(model.get("country")).toBe("US");
  });

  it("can wait for Save: Cancel returns to what was saved last", async () => {
    const { model, screen, choose } = open({ attr: "country", backOnSelection: false });
    const press = (control: string) => {
      screen.el.querySelector<HTMLElement>(control)?.click();
      return vi.advanceTimersByTimeAsync(501);
    };
    await choose("CA");
    expect([goBack.mock.calls.length, screen.list.formControlsAreVisible]).toEqual([0, true]);
    await press(".cancel");
    expect([model.get("country"), screen.list.formControlsAreVisible]).toEqual(["US", false]);

    await choose("CA");
    await press(".save");
    expect([goBack.mock.calls.length, screen.list.formControlsAreVisible]).toEqual([1, false]);
    // The list's own `save` hides the bar and goes back, but stores nothing. The model's `save`
    // event is what makes CA the value that Cancel returns to; without it the last line would find
    // US.
    model.emit("save", model);
    await choose("US");
    await press(".cancel");
    expect(model.get("country")).toBe("CA");
  });

  it("without a Save on the screen is only set", async () => {
    const { model, screen, choose } = open({ attr: "country", backOnSelection: false }, false);
    // `showFormControls` is called here too, but on a screen that is not editable the bar stays
    // hidden.
    await choose("CA");
    expect([model.get("country"), screen.list.formControlsAreVisible]).toEqual(["CA", false]);
  });

  it("is the screen's own matter where it says so", async () => {
    const customSave = vi.fn();
    const { choose } = open({ attr: "mode", customSave });
    await choose("Deny");
    // `customSave` takes the place of going back, yet the model has its new value before it runs.
    expect([customSave.mock.calls.length, goBack.mock.calls.length]).toEqual([1, 0]);
  });

  it("is made once on a screen that was drawn afresh", async () => {
    const customSave = vi.fn();
    const { screen, choose } = open({ attr: "mode", customSave });
    // A builder made anew for the same element replaces the old one in `lists`, while the element
    // keeps its single tap listener. A click thus reaches the newest builder alone.
    screen.reinitialize();
    await choose("Deny");
    expect(customSave).toHaveBeenCalledTimes(1);
  });
});
