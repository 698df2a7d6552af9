import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { ended } from "../../../../testing/ended";
import { type SignedInModels, signedInModels } from "../../../../testing/signedInModels";
import { create } from "../../../runtime/create";
import { globalEvent } from "../../../runtime/globalEvent";
import { FormModel } from "../../models/formModel";
import { FormBuilder } from "./formBuilder";
import { FormBuilderController } from "./formBuilderController";
import { handsOn, openScreen, testSandbox } from "./testScreen";

interface Radio {
  settings: { ssid: string; passphrase: string; channel: string };
}

class AddressModel extends FormModel<{ ipAddress: string; port: string }> {
  override defaults = () => ({ ipAddress: "", port: "" });
  override formBuilder = {
    ipAddress: { kind: "address" as const },
    port: { kind: "number" as const },
  };
}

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
  save = vi.fn(async (): Promise<unknown> => ({ result: "OK" }));
}

const events: string[] = [];
for (const name of ["editing", "editing:stop", "formSave"] as const)
  globalEvent.on(name, () => events.push(name));

let model: RadioModel;
let screen: ReturnType<typeof openScreen>;

function open(options = {}) {
  model = create(RadioModel);
  model.preserveState();
  screen = openScreen(model, options);
}
const ssid = () => handsOn(screen.el, "settings.ssid");
const tap = (selector: string) => screen.el.querySelector<HTMLElement>(selector)?.click();
const header = () =>
  [...screen.el.querySelectorAll("header button:enabled")].map((button) => button.className);
const banner = () => screen.el.querySelector(".herald")?.textContent?.trim();
/** Lets everything happen that is due now, redrawing included. */
const settle = () => vi.advanceTimersByTimeAsync(1);

beforeEach(() => {
  vi.useFakeTimers();
  events.length = 0;
  open();
});
afterEach(() => {
  document.body.replaceChildren();
  vi.useRealTimers();
});

async function editName(name: string) {
  ssid().tap();
  ssid().type(name);
  await settle();
}

describe("a field", () => {
  it.each([
    { path: "settings.passphrase", value: "harbour!", text: "●●●●●●●●" },
    { path: "settings.ssid", value: "<b>A & B</b>", text: "<b>A & B</b>" },
    { path: "settings.channel", value: "", text: "Auto" },
    { path: "settings.ssid", value: "", text: "\u00a0" },
  ])("of $path reads $text", ({ path, value, text }) => {
    model.setAt(path, value);
    expect(handsOn(screen.el, path).text).toBe(text);
  });

  it.each([
    { path: "ipAddress", typed: "192,168,1,20", held: "192.168.1.20" },
    { path: "ipAddress", typed: "١٩٢٫١٦٨٫١٫٢٠", held: "192.168.1.20" },
    { path: "port", typed: "٨٠٨٠", held: "8080" },
    { path: "port", typed: "۸۰۸۰", held: "8080" },
    { path: "port", typed: "8080 ", held: "8080" },
  ])("of numbers takes '$typed' as $held", ({ path, typed, held }) => {
    const edited = create(AddressModel);
    const { el } = openScreen(edited, { editOnly: true });
    handsOn(el, path).type(typed);
    expect([edited.getAt(path), handsOn(el, path).text]).toEqual([held, held]);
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
    ssid().enter();
    vi.advanceTimersByTime(5000);
    expect(ssid().isOpen).toBe(true);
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
    model.disableAttribute("settings.ssid");
    screen.updateNow();
    expect(ssid().element).toBeNull();
  });

  it("offers to show a password only while there is one", () => {
    const password = handsOn(screen.el, "settings.passphrase");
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
    for (const _ of "twice") screen.formBuilder.setEvents({ "settings.ssid": { input: heard } });
    await editName("Harbour");
    expect(heard).toHaveBeenCalledTimes(1);
    expect(model.get("settings.ssid")).toBe("Harbour");
  });

  it("follows its model only while its screen is open", () => {
    const { ssid: name } = model.get("settings");
    ssid().tap();
    ssid().leave();
    screen.close();
    // What was to happen with the next frame
    vi.advanceTimersByTime(20);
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
    ssid().type("Lighthouse");
    await settle();
    expect(events).toEqual([]);
    ssid().type("Harbour");
    ssid().type("Harbour 2");
    await settle();
    expect(header()).toEqual(["cancel", "save"]);
    expect(events).toEqual(["editing"]);
  });

  it("that is cancelled leaves no trace, and the next one starts anew", async () => {
    await editName("");
    ssid().leave();
    tap(".cancel");
    await settle();
    expect(ssid()).toMatchObject({ isOpen: false, text: "Lighthouse" });
    expect(header()).toEqual(["backButton"]);
    expect(model.get("settings.ssid")).toBe("Lighthouse");
    await editName("Harbour");
    expect(ssid().error).toBe("");
    expect(events).toEqual(["editing", "editing:stop", "editing"]);
  });

  it("is saved: the screen says so and is at rest", async () => {
    await editName("Harbour");
    tap(".save");
    expect(screen.sandbox.uiInterface.during).toHaveBeenCalledTimes(1);
    await settle();
    expect(banner()).toBe("Saved");
    expect(ssid()).toMatchObject({ isOpen: false, text: "Harbour" });
    expect(header()).toEqual(["backButton"]);
    expect(events).toEqual(["editing", "editing:stop", "formSave"]);
    // What was saved is what Cancel goes back to.
    await editName("Pier");
    expect(banner()).toBeUndefined();
    tap(".cancel");
    expect(model.get("settings.ssid")).toBe("Harbour");
  });

  it("with an error sends nothing, and leads to the field", async () => {
    screen.formBuilder.editable(["settings.passphrase"]);
    handsOn(screen.el, "settings.passphrase").type("pier");
    model.setAt("settings.ssid", "");
    await settle();
    tap(".save");
    await settle();
    expect(model.save).not.toHaveBeenCalled();
    expect(ssid()).toMatchObject({ isOpen: true, error: "This field can't be empty." });
    expect(document.activeElement).toBe(ssid().element?.querySelector("input"));
    expect(handsOn(screen.el, "settings.channel").isOpen).toBe(false);
    expect(header()).toEqual(["cancel", "save"]);
  });

  it("that the router refuses can be saved again", async () => {
    model.save.mockRejectedValueOnce({ kind: "refused" });
    await editName("Harbour");
    tap(".save");
    await settle();
    expect(banner()).toBe("Your data has not been saved. Please try again.");
    expect(header()).toEqual(["cancel", "save"]);
    expect(ssid().text).toBe("Harbour");
    await vi.advanceTimersByTimeAsync(500);
    tap(".save");
    await settle();
    expect(banner()).toBe("Saved");
  });

  it("of a new member is saved with its collection", async () => {
    const collection = { add: vi.fn(), save: vi.fn(async () => ({})) };
    open({ collection });
    Object.assign(model, { isNewModel: true });
    await editName("Harbour");
    tap(".save");
    await settle();
    expect(collection.add).toHaveBeenCalledWith(model);
    expect(collection.save).toHaveBeenCalledWith({ forceSave: true });
    expect(model.save).not.toHaveBeenCalled();
  });

  it("ends with the screen's drawing: afterwards Save answers the new form alone", async () => {
    await editName("Harbour");
    screen.reinitialize();
    expect(header()).toEqual(["backButton"]);
    await editName("Pier");
    tap(".save");
    await settle();
    expect(model.save).toHaveBeenCalledTimes(1);
  });

  it("shows its bar again on a screen that was drawn afresh", async () => {
    const controller = new FormBuilderController(screen);
    controller.showFormControls();
    screen.reinitialize();
    controller.showFormControls();
    await settle();
    expect(header()).toEqual(["cancel", "save"]);
  });

  it("needs a Save on the screen", async () => {
    screen.isEditable = false;
    screen.updateNow();
    await editName("Harbour");
    expect(events).toEqual([]);
  });
});

it.each([
  { message: undefined, own: undefined, text: "Saved" },
  { message: undefined, own: "Settings successfully saved", text: "Settings successfully saved" },
  { message: ["{name} was added.", { name: "A & B" }] as const, own: "not this", text: "A & B was added." },
])("the success banner says $text", async ({ message, own, text }) => {
  if (own) model.confirmationMessage = own;
  screen.formBuilder.confirm("an earlier one");
  screen.formBuilder.confirm(message);
  await settle();
  expect(
    [...screen.el.querySelectorAll(".confirmationMsg")].map((shown) => shown.textContent?.trim()),
  ).toEqual([text]);
});

describe("two radios on one screen, with fields of the same names", () => {
  let controller: FormBuilderController;
  let radios: { model: RadioModel; view: ReturnType<typeof openScreen>; ssid: ReturnType<typeof handsOn> }[];

  beforeEach(() => {
    controller = new FormBuilderController(screen);
    radios = [1, 2].map(() => {
      open({ onCancel: vi.fn() });
      const view = screen;
      view.isEditable = false;
      view.updateNow();
      controller.addFormBuilder(view.formBuilder);
      return { model, view, ssid: handsOn(view.el, "settings.ssid") };
    });
    screen = controller.view as typeof screen;
    for (const { view } of radios) screen.el.querySelector(".content")?.append(view.el);
  });

  const change = (index: number, name: string) => {
    const radio = radios[index]!;
    radio.ssid.tap();
    radio.ssid.type(name);
    return radio;
  };

  it("a field rests on time, though its namesake is entered", () => {
    const [first, second] = radios as [(typeof radios)[0], (typeof radios)[0]];
    first.ssid.tap();
    second.ssid.tap();
    expect(new Set([...screen.el.querySelectorAll("input")].map(({ id }) => id)).size).toBe(2);
    vi.advanceTimersByTime(1200);
    expect([first.ssid.isOpen, second.ssid.isOpen]).toEqual([false, true]);
  });

  it("share one Cancel, which restores both", async () => {
    const changed = [change(0, "Harbour"), change(1, "Pier")];
    await settle();
    expect(header()).toContain("cancel");
    expect(events).toEqual(["editing"]);
    tap(".cancel");
    await settle();
    expect(changed.map(({ ssid: { text, isOpen } }) => [text, isOpen])).toEqual([
      ["Lighthouse", false],
      ["Lighthouse", false],
    ]);
    expect(events).toEqual(["editing", "editing:stop"]);
  });

  it("say no success when the first has failed and the second succeeded", async () => {
    const [refused] = [change(0, "Harbour"), change(1, "Pier")];
    refused.model.save.mockRejectedValue({ result: "ErrorInvalidSSID" });
    await settle();
    tap(".save");
    await settle();
    expect(screen.el.querySelector(".confirmationMsg")).toBeNull();
    expect(banner()).toBe("Your data has not been saved. Please try again.");
    expect(header()).toContain("cancel");
  });

  it("are saved each for itself: one in error keeps the bar and its message", async () => {
    const wrong = change(0, "");
    const right = change(1, "Pier");
    await settle();
    tap(".save");
    await settle();
    expect([wrong.model.save.mock.calls.length, right.model.save.mock.calls.length]).toEqual([0, 1]);
    expect(right.ssid).toMatchObject({ text: "Pier", isOpen: false });
    expect(wrong.ssid).toMatchObject({ isOpen: true, error: "This field can't be empty." });
    expect(controller.formControlsAreVisible).toBe(true);
    expect(banner()).toBeUndefined();
  });
});

describe("on the router", () => {
  let home: SignedInModels;

  it("a typed number arrives as a number", async () => {
    vi.useRealTimers();
    home = await signedInModels();
    const { lanSettingsModel } = home.sandbox.sharedModels.routerAdmin!;
    await ended(lanSettingsModel.fetch());
    open();
    const form = new FormBuilder(screen, { model: lanSettingsModel, editOnly: true });
    lanSettingsModel.setAt("dhcpSettings.leaseMinutes", "60");
    await ended(form.save());
    const { dhcpSettings } = home.settings().lan;
    expect(dhcpSettings.leaseMinutes).toBe(60);
    expect(lanSettingsModel.get("dhcpSettings.leaseMinutes")).toBe("60");
  });
});

it("a model without a form is a mistake in the code", () => {
  const view = { ...screen, sandbox: testSandbox() } as never;
  expect(() => new FormBuilder(view, { model: {} as never })).toThrow(
    "this model does not have formBuilder attributes. Please add them.",
  );
});
