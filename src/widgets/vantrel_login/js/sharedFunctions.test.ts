/*
 * Checks the countdown and the texts of PasswordAttempts under fake timers. Most tests let its
 * redraw callback render the template into a detached div and then read that div, so they see what
 * a user would see. Moving the clock drives both the interval and Date.now(), which the countdown
 * compares.
 */
import { render } from "lit-html";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { clockText, PasswordAttempts } from "./sharedFunctions";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test("a wrong password counts down, and then tells how many tries are left", () => {
  const place = document.createElement("div");
  // The callback may name attempts before it is assigned because the constructor only stores it;
  // the first redraw comes later.
  const attempts: PasswordAttempts = new PasswordAttempts(() => render(attempts.template(), place));
  const line = () => place.querySelector(".countDownTimer")?.textContent?.trim();

  attempts.showRefusal({
    result: "ErrorInvalidAdminPassword",
    output: { attemptsRemaining: 3, delayTimeRemaining: 30 },
  });
  vi.advanceTimersByTime(1000);
  expect(line()).toBe("Try again in: 0:29");
  // The tick at 30 seconds finds 0 left and still shows it. Only the tick at 31 seconds goes below
  // zero, stops the timer and brings the number of tries.
  vi.advanceTimersByTime(29_000);
  expect(line()).toBe("Try again in: 0:00");
  vi.advanceTimersByTime(1000);
  expect(line()).toBe("Remaining attempts: 3");
});

test("a password that the router has not looked at is not called wrong", () => {
  const place = document.createElement("div");
  const attempts: PasswordAttempts = new PasswordAttempts(() => render(attempts.template(), place));
  attempts.showRefusal({
    result: "ErrorPasswordCheckDelayed",
    output: { attemptsRemaining: 2, delayTimeRemaining: 30 },
  });
  vi.advanceTimersByTime(1000);
  expect(place.textContent?.replace(/\s+/g, " ").trim()).toBe(
    "You previously entered an incorrect password. Remaining attempts: 2 Try again in: 0:29",
  );
  expect(attempts.areDelayed).toBe(true);
});

test("the line holds its place from the refusal to the next try, so that no button below it moves", () => {
  const place = document.createElement("div");
  const attempts: PasswordAttempts = new PasswordAttempts(() => render(attempts.template(), place));
  const hasPlace = () => !place.querySelector<HTMLElement>(".countDownTimer")?.hidden;

  attempts.showRefusal({
    result: "ErrorInvalidAdminPassword",
    output: { attemptsRemaining: 1, delayTimeRemaining: 2 },
  });
  expect(hasPlace()).toBe(true);
  vi.advanceTimersByTime(10_000);
  // The wait of 2 seconds ended at the third tick, and with one try left no count follows. The
  // empty line stays unhidden until clear().
  expect(place.textContent?.trim()).toBe("");
  expect(hasPlace()).toBe(true);
  attempts.clear();
  expect(hasPlace()).toBe(false);
});

test("the next try is open to a phone that has slept through the whole wait", () => {
  let isClosed = false;
  const attempts: PasswordAttempts = new PasswordAttempts(() => {
    isClosed = attempts.areDelayed;
  });
  attempts.startCountDownTimer(60);
  expect(isClosed).toBe(true);
  // This moves the clock without running the interval. The next tick comes at 91 seconds, finds
  // -31 left and ends the wait at once.
  vi.setSystemTime(Date.now() + 90_000);
  vi.advanceTimersByTime(1000);
  expect(isClosed).toBe(false);
});

// Minutes are not folded into hours: 5400 / 60 gives 90.
test.each([
  [5, "0:05"],
  [5400, "90:00"],
])("%i seconds read %s", (seconds, text) => expect(clockText(seconds)).toBe(text));
