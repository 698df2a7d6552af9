/*
 * Drives the one shared controller through the document events that screens use, and reads from
 * `ran` which commands answered and in what order. The controller answers in a timer, so the tests
 * run on fake timers and `press` runs them out.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { addBackButtonCommand, pressBack, removeBackButtonCommand } from "../runtime/backButton";
import { backButtonController } from "./backButtonController";

const ran: string[] = [];
const add = (key: string, isShown?: () => boolean) => addBackButtonCommand(key, () => ran.push(key), isShown);
const press = () => {
  pressBack();
  vi.runAllTimers();
};

// Called once for the file: it adds listeners to the document, and a second call would make each
// press answer twice.
backButtonController.listen();
beforeEach(() => {
  vi.useFakeTimers();
  ran.length = 0;
});
afterEach(() => {
  // The controller outlives each test, so leftover commands would answer in the next one. A key
  // that ends in a hyphen clears all of that view's commands.
  for (const key of ["router", "openDialog", "vantrel_a-view1-", "vantrel_router_admin-view2-"]) {
    removeBackButtonCommand(key);
  }
  vi.useRealTimers();
});

test("the open dialog answers first, then the newest command, and each is used up", () => {
  add("router");
  add("openDialog");
  add("vantrel_a-view1-back-list");
  for (let presses = 0; presses < 3; presses++) press();
  expect(ran).toEqual(["openDialog", "vantrel_a-view1-back-list", "router"]);
});

test("a command stays while its screen does: a declined question loses no step back", () => {
  add("router");
  let isShown = true;
  add("vantrel_a-view1-back-form", () => isShown);
  press();
  press();
  isShown = false;
  press();
  press();
  // The first two presses find the screen still shown, and its command is put back. The third runs
  // it for the last time, so the fourth reaches `router`.
  expect(ran.map((key) => key.split("-")[0])).toEqual(["vantrel_a", "vantrel_a", "vantrel_a", "router"]);
});

// A bare key matches whole or after a hyphen: `cancel` removes the command from both views, while
// `router` leaves `vantrel_router_admin-view2-cancel` alone.
test.each([
  {
    removed: "router",
    left: ["vantrel_a-view1-back-list", "vantrel_a-view1-cancel", "vantrel_router_admin-view2-cancel"],
  },
  { removed: "vantrel_a-view1-", left: ["router", "vantrel_router_admin-view2-cancel"] },
  {
    removed: "vantrel_a-view1-cancel",
    left: ["router", "vantrel_a-view1-back-list", "vantrel_router_admin-view2-cancel"],
  },
  { removed: "cancel", left: ["router", "vantrel_a-view1-back-list"] },
])("removing $removed", ({ removed, left }) => {
  for (const key of [
    "router",
    "vantrel_a-view1-back-list",
    "vantrel_a-view1-cancel",
    "vantrel_router_admin-view2-cancel",
  ]) {
    add(key);
  }
  removeBackButtonCommand(removed);
  for (let presses = 0; presses < 4; presses++) press();
  // Presses run the newest command first, so the reversed list is in order of registration.
  // Presses beyond the last command add nothing.
  expect(ran.reverse()).toEqual(left);
});

test("while a speed check runs, the key does nothing", () => {
  add("router");
  backButtonController.suspend(true);
  press();
  expect(ran).toEqual([]);
  // The press during the suspension has not used the command up, so it answers now.
  backButtonController.suspend(false);
  press();
  expect(ran).toEqual(["router"]);
});

test("two quick presses run one command", () => {
  add("router");
  add("openDialog");
  pressBack();
  // Both presses choose `openDialog` before a timer runs; the second timer finds it gone and does
  // not fall through to `router`.
  pressBack();
  vi.runAllTimers();
  expect(ran).toEqual(["openDialog"]);
});

test("a key that finds no command ends after every listener has heard it", () => {
  const heard: string[] = [];
  for (const name of ["backbutton", "backbutton:finished"]) {
    document.addEventListener(name, () => heard.push(name), { once: true });
  }
  press();
  expect(heard).toEqual(["backbutton", "backbutton:finished"]);
});
