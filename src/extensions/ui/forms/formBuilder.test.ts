/*
 * Drives whole screens through taps, typing and leaving, and checks what the page, the model and
 * the global events then hold. Each test gets a fresh model and an opened screen from
 * `beforeEach`, while the list of events is shared and emptied in between. Time is faked, so
 * pauses pass only when a test advances the clock. Redrawing of the header waits in a timer, which
 * is why tests settle before they read it.
 */
import { html } from "lit-html";
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { create } from "../../../runtime/create";
import { globalEvent } from "../../../runtime/globalEvent";
import { FormModel } from "../../models/formModel";
import { FormBuilder } from "./formBuilder";
import { handsOn, openScreen, testSandbox } from "./testScreen";

/**
 * The nesting makes the field paths dotted, such as "settings.ssid".
 */
interface Radio {
  settings: { ssid: string; passphrase: string; channel: string };
}

class AddressModel extends FormModel<{ ipAddress: string; port: string }> {
  override defaults = () => ({ ipAddress: "", port: "" });
  override formBuilder = {
    ipAddress: { kind: "address" as const },
    port: { kind: "number" as const, maxlength: 5 },
  };
}

/**
 * Each field stands for a case of its own: a required name, a masked password with a link beside
 * it, and a channel whose placeholder shows while it is empty.
 */
class RadioModel extends FormModel<Radio> {
  override defaults = () => ({ settings: { ssid: "Lighthouse", passphrase: "harbour!", channel: "" } });
  override validation = { "settings.ssid": { required: true as const } };
  override formBuilder = {
    "settings.ssid": { label: "Wi-Fi Name" },
    "settings.passphrase": {
      kind: "password" as const,
      label: "Wi-Fi Password",
      display: { mask: "●" },
      optionalLink: "Share",
    },
    "settings.channel": { placeholder: "Auto" },
  };
}

const events: string[] = [];
// Registered once for the whole run, so the listeners keep pushing to this one array; it has to be
// emptied, not replaced.
for (const name of ["editing", "editing:stop"] as const) globalEvent.on(name, () => events.push(name));

let model: RadioModel;
let screen: ReturnType<typeof openScreen>;

function open(options = {}) {
  model = create(RadioModel);
  model.preserveState();
  screen = openScreen(model, options);
}
const ssid = () => handsOn(screen.el, "settings.ssid");
const tap = (selector: string) => screen.el.querySelector<HTMLElement>(selector)?.click();
/**
 * Class names of the enabled header buttons alone, in page order: a button that is present but
 * disabled does not count.
 */
const header = () =>
  [...screen.el.querySelectorAll("header button:enabled")].map((button) => button.className);
/** Lets everything happen that is due now, redrawing included. */
const settle = () => vi.advanceTimersByTimeAsync(1);

beforeEach(() => {
  // Before the screen opens, so that timers set while it is drawn are faked too.
  vi.useFakeTimers();
  events.length = 0;
  open();
});
afterEach(() => {
  document.body.replaceChildren();
  vi.useRealTimers();
});

/**
 * Leaves the field open with the text typed, and the header drawn for it.
 */
async function editName(name: string) {
  ssid().tap();
  ssid().type(name);
  await settle();
}

describe("a field", () => {
  // In order: eight letters give eight mask signs, markup is shown as plain text, an empty value
  // gives way to the placeholder, and without one a no-break space remains.
  it.each([
    { path: "settings.passphrase", value: "harbour!", text: "●●●●●●●●" },
    { path: "settings.ssid", value: "<b>A & B</b>", text: "<b>A & B</b>" },
    { path: "settings.channel", value: "", text: "Auto" },
    { path: "settings.ssid", value: "", text: "\u00a0" },
  ])("of $path reads $text", ({ path, value, text }) => {
    model.setAt(path, value);
    expect(handsOn(screen.el, path).text).toBe(text);
  });

  // The last case fills the port's `maxlength` of 5 exactly, so its inner space stays; "80 80 " is
  // longer and loses both spaces.
  it.each([
    { path: "ipAddress", typed: "192,168,1,20", held: "192.168.1.20" },
    { path: "ipAddress", typed: "١٩٢٫١٦٨٫١٫٢٠", held: "192.168.1.20" },
    { path: "port", typed: "٨٠٨٠", held: "8080" },
    { path: "port", typed: "۸۰۸۰", held: "8080" },
    { path: "port", typed: "80 80 ", held: "8080" },
    // Something may have been cut off behind it.
    { path: "port", typed: "65 53", held: "65 53" },
  ])("of numbers takes '$typed' as $held", ({ path, typed, held }) => {
    const edited = create(AddressModel);
    // With `editOnly` the inputs are drawn from the start, so no tap is needed before typing.
    const { el } = openScreen(edited, { editOnly: true });
    handsOn(el, path).type(typed);
    expect([edited.getAt(path), handsOn(el, path).text]).toEqual([held, held]);
  });

  // Only the outer spaces go, and only when the text differs from the one before typing: the
  // double space inside "Sea  breeze" stays, and "Lighthouse " typed again is no change.
  it.each([
    { typed: " Sea  breeze ", left: "Sea  breeze" },
    // What the router has, opened or typed again
    { typed: undefined, left: "Lighthouse " },
    { typed: "Lighthouse ", left: "Lighthouse " },
  ])("that holds 'Lighthouse ' and was typed as '$typed' is left as '$left'", ({ typed, left }) => {
    for (const leave of [() => ssid().press("Enter"), () => ssid().leave()]) {
      // Back to the same start for the second way of leaving, since the first may have trimmed the
      // model's text.
      model.setAt("settings.ssid", "Lighthouse ");
      ssid().tap();
      if (typed) {
        ssid().type(typed);
        // While the input is in use the spaces are still there; trimming waits for Enter or the
        // blur.
        expect(ssid().text).toBe(typed);
      }
      leave();
      expect([ssid().text, model.getAt("settings.ssid")]).toEqual([left, left]);
    }
  });

  it("opens with a tap, holds the focus, and rests 1200 ms after it was left", () => {
    ssid().tap();
    expect(document.activeElement).toBe(ssid().element?.querySelector("input"));
    ssid().leave();
    vi.advanceTimersByTime(1199);
    expect(ssid().isOpen).toBe(true);
    vi.advanceTimersByTime(1);
    expect(ssid().isOpen).toBe(false);
  });

  it("stays open when the person comes back, and while it is in error", () => {
    ssid().tap();
    ssid().leave();
    vi.advanceTimersByTime(1000);
    // Comes 1000 ms into the pause of 1200, and the focus stops the waiting task; otherwise the
    // field would close 200 ms later.
    ssid().enter();
    vi.advanceTimersByTime(5000);
    expect(ssid().isOpen).toBe(true);
    // Breaks the `required` rule, and a field that is invalid when the pause ends is not put at
    // rest.
    ssid().type("");
    ssid().leave();
    vi.advanceTimersByTime(5000);
    expect(ssid()).toMatchObject({ isOpen: true, isInvalid: true });
  });

  it("that the model switches off is not drawn, and can't be opened while its tap is off", async () => {
    screen.formBuilder.disableTap("settings.ssid");
    ssid().tap();
    expect(ssid().isOpen).toBe(false);
    screen.formBuilder.enableTap("settings.ssid");
    ssid().tap();
    expect(ssid().isOpen).toBe(true);
    // The declaration is read anew with each drawing, so drawing the screen again is enough to
    // drop the field.
    model.disableAttribute("settings.ssid");
    screen.updateNow();
    expect(ssid().element).toBeNull();
  });

  it("offers to show a password only while there is one", () => {
    const password = handsOn(screen.el, "settings.passphrase");
    // The loose comparison also answers false when the field itself is not on the page.
    const eye = () => password.element?.querySelector(".reveal") != null;
    password.tap();
    expect(eye()).toBe(true);
    password.type("");
    expect(eye()).toBe(false);
    password.type("s");
    expect(eye()).toBe(true);
  });

  it("hands a tap beside its value to the screen", () => {
    handsOn(screen.el, "settings.passphrase").tap(".optional-link");
    expect(screen.optionalLinkCb).toHaveBeenCalledWith(expect.any(Event), "settings.passphrase", model);
  });

  it("lets the screen hear its input, once for each handler", async () => {
    const heard = vi.fn();
    // Walks the letters of the word, so the same handler is set five times and must still be heard
    // once.
    for (const _ of "twice") screen.formBuilder.setEvents({ "settings.ssid": { input: heard } });
    await editName("Harbour");
    expect(heard).toHaveBeenCalledTimes(1);
    expect(model.get("settings.ssid")).toBe("Harbour");
  });

  it("follows its model only while its screen is open", () => {
    // Read before the model changes, and renamed because `ssid` is already the helper.
    const { ssid: name } = model.get("settings");
    ssid().tap();
    ssid().leave();
    screen.close();
    // What was to happen with the next frame
    vi.advanceTimersByTime(20);
    // The task that closes a left field would wait 1200 ms, so only its being stopped on closing
    // brings the count to zero after 20.
    expect(vi.getTimerCount()).toBe(0);
    model.setAt("settings.ssid", "Changed elsewhere");
    expect(ssid().text).toBe(name);
    screen.open();
    expect(ssid()).toMatchObject({ isOpen: false, text: "Changed elsewhere" });
  });
});

describe("an edit", () => {
  it("shows Cancel and Save with the first change, and says so once", async () => {
    expect(header()).toEqual(["backButton"]);
    ssid().tap();
    // The text the model already has: an input event without a change, so the bar stays away.
    ssid().type("Lighthouse");
    await settle();
    expect(events).toEqual([]);
    ssid().type("Harbour");
    // The bar is visible by now, so `show` answers false and no second "editing" is sent.
    ssid().type("Harbour 2");
    await settle();
    expect(header()).toEqual(["cancel", "save"]);
    expect(events).toEqual(["editing"]);
  });

  it("with an error leads to the first field that fails", () => {
    // Set on the model without opening the field, so it is `validate` that has to open and focus
    // it.
    model.setAt("settings.ssid", "");
    expect(screen.forms.validate()).toEqual({ "settings.ssid": "This field can't be empty." });
    expect(ssid()).toMatchObject({ isOpen: true, error: "This field can't be empty." });
    expect(document.activeElement).toBe(ssid().element?.querySelector("input"));
    expect(handsOn(screen.el, "settings.channel").isOpen).toBe(false);
  });

  it("ends with the screen's drawing: afterwards Save answers the new one alone", async () => {
    await editName("Harbour");
    screen.reinitialize();
    // The bar counts as visible only while the header it was shown in is still on the page, so a
    // new drawing is at rest and the next edit shows it again.
    expect(header()).toEqual(["backButton"]);
    await editName("Pier");
    tap(".save");
    tap(".cancel");
    expect([screen.save, screen.cancel].map(({ mock }) => mock.calls.length)).toEqual([1, 1]);
  });

  // Without a Save to attach to, the bar does not show, and the editing is not announced either.
  it("needs a Save on the screen", async () => {
    screen.isEditable = false;
    screen.updateNow();
    await editName("Harbour");
    expect(events).toEqual([]);
  });
});

// Both forms declare "settings.ssid", but ids carry a name for each form, and each field keeps its
// own waiting tasks.
it("a field rests on time, though its namesake in another form of the screen is entered", () => {
  const other = screen.forms.of(create(RadioModel), false);
  screen.content = () =>
    html`<div class="one">${screen.formBuilder.build()}</div><div class="two">${other.build()}</div>`;
  screen.updateNow();
  const [first, second] = [".one", ".two"].map((form) => handsOn(screen.$(form)!, "settings.ssid"));
  first!.tap();
  // Moves the focus, which leaves the first field and starts its 1200 ms; entering the second must
  // not stop that.
  second!.tap();
  expect(new Set(screen.$$("input").map(({ id }) => id)).size).toBe(2);
  vi.advanceTimersByTime(1200);
  expect([first!.isOpen, second!.isOpen]).toEqual([false, true]);
});

it("a model without a form is a mistake in the code", () => {
  // The model is passed in the options, so the view's own is not used in its place.
  const view = { ...screen, sandbox: testSandbox() } as never;
  expect(() => new FormBuilder(view, { model: {} as never })).toThrow(
    "this model does not have formBuilder attributes. Please add them.",
  );
});
