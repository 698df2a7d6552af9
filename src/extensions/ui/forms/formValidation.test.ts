/*
 * Drives a form's checks the way a person would: the tests draw a form for a small model, type
 * into its fields and read the message that a field shows. `edit` prepares the model, the screen
 * and an entered field. The tests then move a fake clock, because a message depends on the time
 * since the last key, the leaving of the field and the last save. Byte limits are tested on the
 * same form, by comparing the model's value with the input's text.
 */
import { afterEach, beforeEach, describe, expect, it, onTestFinished, vi } from "vitest";
import { create } from "../../../runtime/create";
import { device } from "../../../runtime/device";
import { FormModel } from "../../models/formModel";
import { handsOn, openScreen } from "./testScreen";

interface Rule {
  port: string;
  name: string;
  description: string;
  ssid: string;
}

class PortRule extends FormModel<Rule> {
  override defaults = () => ({ port: "80", name: "Web", description: "", ssid: "" });
  override validation = {
    // `integer` may speak up while the person types, the others wait until the field is left.
    port: {
      required: true as const,
      integer: true as const,
      // `fn` is a check of the model's own, not a rule of the library, so typing and leaving pass
      // it over unless `checkAllValidationRules` is set. A full `validate` runs it.
      fn: (value: unknown) => (value === "21" ? "This port is taken." : undefined),
    },
    name: { required: true as const },
  };
  override formBuilder = { port: {}, name: {}, description: {}, ssid: {} };
  checkAllValidationRules = false;
  maxlength = () => 5;
}

beforeEach(() => {
  // The fake clock also moves `Date.now()`, which the form compares with the time of the last
  // save.
  vi.useFakeTimers();
});
afterEach(() => {
  document.body.replaceChildren();
  vi.useRealTimers();
});

function edit(path: keyof Rule) {
  const model = create(PortRule);
  const screen = openScreen(model, { editOnly: true });
  const field = handsOn(screen.el, path);
  field.enter();
  return { model, screen, field, form: screen.formBuilder };
}

const onlyNumbers = "Use only numbers.";
const notEmpty = "This field can't be empty.";

describe("while a person types", () => {
  it("rules for typing speak up a second after the last key", () => {
    const { field } = edit("port");
    field.type("8x");
    vi.advanceTimersByTime(900);
    // This key comes 900 ms after the first and starts the second anew. Otherwise the message
    // would show 100 ms later, well within the 999 ms below.
    field.type("8xy");
    vi.advanceTimersByTime(999);
    expect(field.error).toBe("");
    vi.advanceTimersByTime(1);
    expect(field).toMatchObject({ error: onlyNumbers, isInvalid: true });
  });

  it("the other rules wait until the field is left, and their message goes when the person types on", () => {
    const { field } = edit("name");
    // An empty name breaks `required`, but a pause in typing checks by those rules alone whose
    // `display` is `dynamic`, so nothing shows yet.
    field.type("");
    vi.advanceTimersByTime(1000);
    expect(field.error).toBe("");
    field.leave();
    // The tap that has ended it may still be under way: nothing moves yet.
    expect(field.error).toBe("");
    vi.advanceTimersByTime(0);
    expect(field).toMatchObject({ error: notEmpty, isInvalid: true });
    // A check still due from the keys does not take the message away.
    vi.advanceTimersByTime(5000);
    expect(field.error).toBe(notEmpty);

    field.enter();
    field.type("W");
    expect(field.error).toBe(notEmpty);
    vi.advanceTimersByTime(1000);
    expect(field).toMatchObject({ error: "", isInvalid: false });
  });

  it("a prevalidated field gets every rule's message without being left", () => {
    const { field, form } = edit("port");
    // Prevalidation hands the typed text to the model's `validate`, so `fn` and `required` answer
    // after a mere pause. The last text, 22, shows that a valid value clears the message.
    form.formValidation.prevalidate("port");
    const errorAfter = (text: string) => {
      field.type(text);
      vi.advanceTimersByTime(1000);
      return field.error;
    };
    expect(["21", "", "22"].map(errorAfter)).toEqual(["This port is taken.", notEmpty, ""]);
  });

  it("Enter ends the waiting, since it saves", () => {
    const { field } = edit("port");
    field.type("8x");
    field.press("Enter");
    vi.advanceTimersByTime(2000);
    expect(field.error).toBe("");
  });

  it("the model's own checks speak up only where the model asks for it", () => {
    const { model, field } = edit("port");
    field.type("21");
    vi.advanceTimersByTime(1000);
    expect(field.error).toBe("");
    model.checkAllValidationRules = true;
    field.type("21");
    vi.advanceTimersByTime(1000);
    expect(field.error).toBe("This port is taken.");
  });

  // Limits count UTF-8 bytes: 16 times é at 2 bytes fills the 32 of an `ssid`, and after 30
  // letters an emoji of 4 bytes is dropped whole, not split. `name` has no such limit, so its 400
  // bytes stay.
  it.each([
    { path: "ssid", typed: "é".repeat(20), kept: "é".repeat(16) },
    { path: "ssid", typed: `${"a".repeat(30)}😀`, kept: "a".repeat(30) },
    { path: "description", typed: "Printer", kept: "Print" },
    { path: "name", typed: "é".repeat(200), kept: "é".repeat(200) },
  ] as const)("$path takes as many bytes as the router: $kept", ({ path, typed, kept }) => {
    const { model, field } = edit(path);
    for (const _ of "twice") field.type(typed);
    expect([model.get(path), field.text]).toEqual([kept, kept]);
  });
});

it("what does not fit in is refused where it was typed, and the caret stays there", () => {
  const { model, field } = edit("description");
  field.type("Print");
  const input = field.element?.querySelector("input") as HTMLInputElement;
  input.value = "PriXYnt";
  // The caret at 5 splits the text into `PriXY` and `nt`. The 2 bytes behind it leave 3 of the 5
  // for what stands before, so `XY` goes and the caret ends at 3.
  input.setSelectionRange(5, 5);
  input.dispatchEvent(new Event("input", { bubbles: true }));
  expect([model.get("description"), input.value, input.selectionStart]).toEqual(["Print", "Print", 3]);
});

it("a keyboard may compose more than fits in, as long as the word fits", () => {
  device.os = "android";
  onTestFinished(() => {
    device.os = "web";
  });
  const { model, field } = edit("ssid");
  // Fires the input event of an unfinished word and returns the function that ends it, so a test
  // can look at both states.
  const compose = (value: string) => {
    const input = field.element?.querySelector("input") as HTMLInputElement;
    input.value = value;
    input.dispatchEvent(new InputEvent("input", { bubbles: true, isComposing: true, data: value }));
    return () => input.dispatchEvent(new CompositionEvent("compositionend", { bubbles: true }));
  };
  compose("田中さんちのわいふぁい");
  expect(field.text).toBe("田中さんちのわいふぁい");
  compose("田中さんちのWiFi")();
  expect(model.get("ssid")).toBe("田中さんちのWiFi");
  // These 11 characters take 33 bytes. Once the word is ended the limit of 32 applies, and 10
  // characters of 3 bytes are left.
  compose("田中さんちのワイファイ")();
  expect([model.get("ssid"), field.text]).toEqual(Array(2).fill("田中さんちのワイファ"));
  // These letters stay as they are, and the person sees at once that the name is full.
  compose("TheSmithFamilyHomeNetworkUpstairs");
  expect(field.text).toBe("TheSmithFamilyHomeNetworkUpstair");
});

describe("around a save", () => {
  // What counts is when the check comes due, not when the key was pressed: 300 ms before the save
  // means 700 ms after it, within the pause of 1000, while 1100 ms after means 2100, beyond it.
  it.each([
    { action: "typed 300 ms before", typed: -300, error: "" },
    { action: "typed 1100 ms after", typed: 1100, error: onlyNumbers },
  ])("a key $action it: $error", ({ typed, error }) => {
    const { field, form } = edit("port");
    const save = () => {
      form.formValidation.lastSaveEventTimestamp = Date.now();
    };
    if (typed > 0) save();
    vi.advanceTimersByTime(Math.max(typed, 0));
    field.type("8x");
    vi.advanceTimersByTime(Math.max(-typed, 0));
    if (typed < 0) save();
    vi.advanceTimersByTime(3000);
    expect(field.error).toBe(error);
  });

  // Leaving has a shorter pause of 100 ms, so the check at 50 is skipped and the one at 150 runs.
  it.each([
    { after: 50, error: "" },
    { after: 150, error: notEmpty },
  ])("a field left $after ms after it: $error", ({ after, error }) => {
    const { field, form } = edit("name");
    field.type("");
    form.formValidation.lastSaveEventTimestamp = Date.now();
    vi.advanceTimersByTime(after);
    field.leave();
    vi.advanceTimersByTime(0);
    expect(field.error).toBe(error);
  });

  it("all rules are checked, or those of the named attributes", () => {
    const { screen, form } = edit("port");
    handsOn(screen.el, "port").type("21");
    handsOn(screen.el, "name").type("");
    // No clock moves in this test, so the messages come from `validate` alone. Naming `name`
    // leaves the port unmarked, although its value fails too.
    expect(form.formValidation.validate(["name"])).toEqual({ name: notEmpty });
    expect(handsOn(screen.el, "port").error).toBe("");
    expect(form.validate()).toEqual({ port: "This port is taken.", name: notEmpty });
    expect(handsOn(screen.el, "port").error).toBe("This port is taken.");

    handsOn(screen.el, "port").type("80");
    handsOn(screen.el, "name").type("Web");
    expect(form.validate()).toBeUndefined();
    expect(screen.el.querySelector(".invalid")).toBeNull();
  });
});
