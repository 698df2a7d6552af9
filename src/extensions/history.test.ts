import { afterEach, expect, test, vi } from "vitest";
import { globalEvent } from "../runtime/globalEvent";
import type { ScreenPath } from "../runtime/screenPaths";
import { History } from "./history";

const history = new History();
const navigate = vi.fn();
globalEvent.on("navigate", navigate);
afterEach(() => {
  sessionStorage.clear();
  delete window.Bridge;
  navigate.mockClear();
});

test.each([
  { to: undefined, leads: "c", leaves: ["a", "b"] },
  { to: "b", leads: "b", leaves: ["a"] },
  { to: "elsewhere", leads: "elsewhere", leaves: ["a", "b", "c"] },
])("back to $to leads to $leads and leaves $leaves", ({ to, leads, leaves }) => {
  for (const path of ["c", "a", "b", "c"]) history.push(path);
  history.back(to as ScreenPath);
  expect(navigate.mock.calls).toEqual([[leads, undefined]]);
  expect(history.getStack()).toEqual(leaves);
});

test.each([undefined, "{", '"text"', "{}"])("with %s stored there is nowhere to go back to", (stored) => {
  vi.spyOn(console, "error").mockReturnValue();
  if (stored) sessionStorage.setItem("navigationHistory", stored);
  history.back();
  expect(navigate).not.toHaveBeenCalled();
  history.push("a");
  expect(history.getStack()).toEqual(["a"]);
});

test("under the iOS host the start of a setup is a screen of the host's own", () => {
  const clearWebViewData = vi.fn();
  window.Bridge = { clearWebViewData } as never;
  history.push("vantrel_nodes_setup/startSetup");
  history.back();
  expect(clearWebViewData).toHaveBeenCalledWith("clearWebViewPath");
  expect(navigate).not.toHaveBeenCalled();
  expect(history.getStack()).toEqual([]);
});
