import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { Application } from "../runtime/application";
import { device } from "../runtime/device";
import { applicationSandbox } from "../runtime/sandbox";
import { manager, shown, type ViewEntry } from "../runtime/screens";
import { Alert } from "./ui/dialogs/alert";
import { uiInterface } from "./uiInterface";

const sandbox = applicationSandbox(device);
const connectivity = { inErrorState: false };
sandbox.connectivity = connectivity as never;
uiInterface.initialize({ sandbox } as Application);

const spinner = () => document.querySelector("dialog.waitDialog");
const title = () => spinner()?.querySelector("h2")?.textContent;

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, "info").mockReturnValue();
});

afterEach(() => {
  uiInterface.holdSpinner = false;
  uiInterface.unblockSpinner().hideSpinner(true);
  connectivity.inErrorState = false;
  shown.path = "";
  document.body.replaceChildren();
});

test("there is one spinner, with the first title", () => {
  uiInterface.showSpinner("Saving...").showSpinner("Loading...");
  expect([document.querySelectorAll("dialog").length, title()]).toEqual([1, "Saving..."]);
  uiInterface.hideSpinner();
  expect(spinner()).toBeNull();
});

test.each([
  ["is held", true, {}],
  ["ends by itself", false, { autoClose: 60_000 }],
])("a spinner that %s outlives an ordinary hide", (_, isHeld, options) => {
  uiInterface.showSpinner("Saving...", options);
  uiInterface.holdSpinner = isHeld;
  uiInterface.hideSpinner();
  vi.advanceTimersByTime(120_000);
  expect(title()).toBe("Saving...");
  if (isHeld) uiInterface.forceHideSpinner();
  else uiInterface.hideSpinner(true);
  expect(spinner()).toBeNull();
});

test("a finished spinner shows its new title for its time, and no other spinner meanwhile", () => {
  uiInterface.showSpinner("Removing...");
  uiInterface.finishSpinner("", { autoClose: 5000 });
  expect(title()).toBe("Removing...");
  vi.advanceTimersByTime(5000);

  uiInterface.showSpinner("Removing...");
  uiInterface.finishSpinner("Removed", { autoClose: 5000 });
  uiInterface.hideSpinner();
  uiInterface.showSpinner("Saving...");
  expect([document.querySelectorAll("dialog").length, title()]).toEqual([1, "Removed"]);
  vi.advanceTimersByTime(5000);
  expect(spinner()).toBeNull();
});

test("nothing opens while spinners are blocked, over the offline overlay or over a dialog", () => {
  uiInterface.blockSpinner().showSpinner("blocked").unblockSpinner();
  expect(spinner()).toBeNull();
  connectivity.inErrorState = true;
  uiInterface.showSpinner("offline");
  expect(spinner()).toBeNull();
  connectivity.inErrorState = false;

  const alert = new Alert({ title: "Sure?" }).open();
  uiInterface.showSpinner("under the dialog");
  expect([spinner(), alert.isOpen]).toEqual([null, true]);
  alert.clear();
  uiInterface.showSpinner("still counts as open");
  expect(spinner()).toBeNull();
  uiInterface.hideSpinner();
  uiInterface.showSpinner("now");
  expect(title()).toBe("now");
});

test.each([
  ["vantrel_nodes_setup/placeNode", "middle", "SetUpSpinner"],
  ["vantrel_wifi", "whiteTheme", "SetUpSpinner"],
  ["vantrel_wifi", "threeRowLayout", "SetUpSpinnerSecure"],
])("on %s with an element '%s' it has the theme %s", (path, className, theme) => {
  const el = document.createElement("div");
  el.append(Object.assign(document.createElement("section"), { className }));
  manager.set(path, { path, view: { el } } as unknown as ViewEntry);
  shown.path = path;
  uiInterface.showSpinner("Saving...", { classes: { main: "SetUpSpinnerSecure" } });
  expect(spinner()?.classList.contains(theme)).toBe(true);
});
