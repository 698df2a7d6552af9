/*
 * Checks where a step back leads and which paths remain afterwards. The first tests drive a bare
 * history and watch the "navigate" event through one shared mock, while the last ones start the
 * whole app and leave a device's screen by a restart or a log-out. Session storage carries the
 * stack, so it is emptied after each test.
 */
import { afterEach, expect, test, vi } from "vitest";
import { type App, startApp } from "../../testing/startApp";
import { globalEvent } from "../runtime/globalEvent";
import type { ScreenPath } from "../runtime/screenPaths";
import { quietSandbox } from "./testing";

const { history } = quietSandbox();
const navigate = vi.fn();
globalEvent.on("navigate", navigate);
afterEach(() => {
  sessionStorage.clear();
  delete window.Bridge;
  navigate.mockClear();
});

// Pushing "c" again moves it to the end, so the stack is a, b, c. Going back to "b" cuts from its
// place on and leaves a; "elsewhere" is not in the stack, so nothing is cut.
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

// Nothing stored, broken JSON, and valid JSON that is no array all count as an empty stack, and
// the next push writes a good one.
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
  history.back("vantrel_nodes_setup/startSetup");
  expect(clearWebViewData).toHaveBeenCalledWith("clearWebViewPath");
  expect(navigate).not.toHaveBeenCalled();
  // The path is dropped from the stack even though the host, not the app, opens the screen.
  expect(history.getStack()).toEqual([]);
});

test.each([
  { name: "a restart", leave: (app: App) => app.restart(), leads: "vantrel_devicelist" },
  { name: "a log-out", leave: (app: App) => app.sandbox.authentication.logout(), leads: "vantrel_login" },
])("after $name no step back opens a device's screen without its device", async ({ leave, leads }) => {
  const app = await startApp({ signedIn: "local", screen: "vantrel_devicelist" });
  await app.tap("Leo's tablet");
  await app.tap("Change Icon");
  await leave(app);
  await app.until(() => app.restarts === 1 && document.querySelector(".homescreen.live, .vantrel_login"));
  await app.open("vantrel_help", { replace: true });
  app.sandbox.history.back();
  await app.wait(1);
  expect([app.path, app.errors]).toEqual([leads, []]);
});
