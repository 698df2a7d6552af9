/*
 * Drives a form with an admin password and a hint through simulated focus, keys and saves, and
 * checks when the password checklist appears, turns into an error and goes away. Each test gets a
 * fresh screen and a faked clock, so the waits of the validation pass only when a test advances
 * the time. The `checklist` helper reduces the drawn list to the names of the met requirements and
 * an error flag, which the tests compare after each step.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { ruleSetInterop } from "../../../corvex-lib/validation";
import { passwordRequirementsTemplate } from "../../../partials/passwordRequirements";
import { create } from "../../../runtime/create";
import { FormModel } from "../../models/formModel";
import type { ValidationOptions } from "./dynamicValidation";
import { handsOn, openScreen } from "./testScreen";

const email = "ann@example.com";

/**
 * The password has both kinds of rules: the four listed under `dynamicValidation` show only as
 * checklist lines, while `fn` yields a message. The hint is not listed there and is covered by
 * `forceDynamicValidation`.
 */
class AdminPassword extends FormModel<{ adminPassword: string; passwordHint: string }> {
  override defaults = () => ({ adminPassword: "", passwordHint: "" });
  override validation = {
    adminPassword: {
      ...ruleSetInterop.adminPassword(),
      fn: (value: unknown) => (String(value).includes(email) ? "Don't use your email." : undefined),
    },
    passwordHint: {
      fn: (hint: unknown) => {
        // An empty password must be let through first, since every string includes the empty
        // string and any hint would fail.
        const password = this.get("adminPassword");
        return password && String(hint).includes(password) ? "Your hint tells your password." : undefined;
      },
    },
  };
  override validationOptions: ValidationOptions = {
    dynamicValidation: {
      adminPassword: [
        "hasUpperAndLowerCase",
        "hasAtLeastOneNumber",
        "minLength",
        "hasPasswordSpecialCharacter",
      ],
    },
    validationTemplate: { adminPassword: passwordRequirementsTemplate },
    forceDynamicValidation: true,
    validateOtherAttributes: { adminPassword: { attributesToValidate: ["passwordHint"] } },
  };
  override formBuilder = { adminPassword: {}, passwordHint: {} };
}

let screen: ReturnType<typeof openScreen>;
let password: ReturnType<typeof handsOn>;
let hint: ReturnType<typeof handsOn>;

beforeEach(() => {
  // Comes before the screen is opened, so that timers and times taken by the form already belong
  // to the faked clock.
  vi.useFakeTimers();
  screen = openScreen(create(AdminPassword), { editOnly: true });
  password = handsOn(screen.el, "adminPassword");
  hint = handsOn(screen.el, "passwordHint");
});
afterEach(() => {
  document.body.replaceChildren();
  vi.useRealTimers();
});

/**
 * Short names for the checklist lines, in the order in which the template draws them; `checklist`
 * relies on that order.
 */
const items = {
  "At least 10 characters": "length",
  "Upper and lowercase letters": "case",
  "1 number": "number",
  "1 special character": "special",
};

/** What the checklist says, or nothing when it is put away. */
function checklist() {
  const list = screen.el.querySelector(".passwordRequirementsContainer");
  if (!list) return undefined;
  const lines = [...list.querySelectorAll("li")];
  const nameOf = (line: Element) =>
    Object.entries(items).find(([text]) => line.textContent?.includes(text))?.[1];
  // Runs with each call, so a missing, extra or reordered line fails the test that asked, whatever
  // it was about.
  expect(lines.map(nameOf)).toEqual(Object.values(items));
  // An error here means that the list is marked as left or submitted and that some requirement is
  // still unmet.
  return {
    met: lines.filter((line) => line.classList.contains("valid")).map(nameOf),
    isError: list.classList.contains("isBlur") && !list.classList.contains("isValid"),
  };
}

/**
 * As long as the typing pause of the validation, so a check that is waiting has just run.
 */
const pause = () => vi.advanceTimersByTime(250);

describe("the requirements of a password", () => {
  it("show in an empty field at once, and as an error only after it was left", () => {
    password.enter();
    expect(checklist()).toEqual({ met: [], isError: false });
    expect(password.isInvalid).toBe(false);
    password.leave();
    pause();
    expect(checklist()).toEqual({ met: [], isError: true });
    // The message is empty although the field is invalid, because unmet checklist rules count as
    // invalid without giving a text.
    expect(password).toMatchObject({ isInvalid: true, error: "" });
  });

  // "lettersonly" has 11 characters and meets the length alone; "Sh0rt&Swe" has 9, one short of
  // the 10 needed, and meets all but the length.
  it.each([
    { typed: "lettersonly", met: ["length"] },
    { typed: "Sh0rt&Swe", met: ["case", "number", "special"] },
    { typed: "Sh0rt&Sweet", met: ["length", "case", "number", "special"] },
  ])("are marked 250 ms after the last key: $typed meets $met", ({ typed, met }) => {
    password.enter();
    password.type(typed);
    vi.advanceTimersByTime(249);
    // One millisecond early the list is still the one drawn on entering the empty field.
    expect(checklist()?.met).toEqual([]);
    vi.advanceTimersByTime(1);
    expect(checklist()).toEqual({ met, isError: false });
  });

  it("go when a good password is left, and are back when the field is entered", () => {
    password.enter();
    password.type("Sh0rt&Sweet");
    password.leave();
    pause();
    expect(checklist()).toBeUndefined();
    expect(password.isInvalid).toBe(false);
    password.enter();
    // No pause is needed, since entering the field runs the rules and draws the list at once.
    expect(checklist()?.met).toHaveLength(4);
  });

  it("stay beside any other message of the field", () => {
    password.enter();
    password.type(`Sh0rt&Sweet${email}`);
    password.leave();
    pause();
    expect(password).toMatchObject({ error: "Don't use your email.", isInvalid: true });
    // All four requirements are met, so the list itself is no error; it stays because the message
    // of `fn` keeps the field from passing.
    expect(checklist()).toEqual({ met: Object.values(items), isError: false });
  });

  it.each([
    { submit: "Enter", act: () => password.press("Enter") },
    { submit: "a save", act: () => screen.formBuilder.validate() },
  ])("become an error with $submit, though the field was not left", ({ act }) => {
    password.enter();
    password.type("short");
    pause();
    expect(checklist()?.isError).toBe(false);
    // Nothing has left the field, so only the submit can turn the unmet length of "short" into an
    // error.
    act();
    pause();
    expect(checklist()?.isError).toBe(true);
  });

  it("are put away by every save of a good password, also after the form was cleared", () => {
    screen.formBuilder.clearValidation();
    // Moves well past the 200 ms after a clear in which a blur is ignored.
    vi.advanceTimersByTime(1000);
    password.enter();
    password.type("Sh0rt&Sweet");
    pause();
    expect(screen.formBuilder.validate()).toBeUndefined();
    expect(checklist()).toBeUndefined();
  });

  it("ignore that the tap which clears the form also leaves the field", () => {
    password.enter();
    password.type("short");
    pause();
    screen.formBuilder.clearValidation();
    // The blur comes 100 ms after the clear, within those 200 ms, so it neither marks the field as
    // left nor starts a check that would bring the list back.
    vi.advanceTimersByTime(100);
    password.leave();
    vi.advanceTimersByTime(1000);
    expect(checklist()).toBeUndefined();
    password.enter();
    expect(checklist()?.isError).toBe(false);
  });
});

// The hint is typed once and never touched again: it contains "Sh0rt&Sweet" but not
// "Sh0rt&Sweets", so its error comes and goes through `validateOtherAttributes` alone.
it("a hint is checked again with every change of the password", () => {
  hint.type("It is Sh0rt&Sweet");
  password.enter();
  password.type("Sh0rt&Sweet");
  pause();
  expect(hint).toMatchObject({ error: "Your hint tells your password.", isInvalid: true });
  password.type("Sh0rt&Sweets");
  pause();
  expect(hint).toMatchObject({ error: "", isInvalid: false });
});
