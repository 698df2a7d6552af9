/*
 * Checks where the landing screen leads after a restart and from its log-in button, and which
 * events it sends when it is opened twice. Each test opens the view with `openScreen` and reads
 * what was emitted through `eventsOf`.
 */
import { afterEach, expect, test } from "vitest";
import { local, session } from "../../../runtime/store";
import { NodesLoginView } from "./nodesLogin";
import { forget, openScreen } from "./testing";

afterEach(forget);

const login = "vantrel_login/login2";

test.each([
  ["vantrel_login/cloudLogin", [login, { loginType: "cloud" }]],
  ["/vantrel_login/adminLogin", [login, { loginType: "admin" }]],
  ["vantrel_login/signup", ["vantrel_login/signup"]],
  ["/", undefined],
])("after a restart the app goes on at %s, once", (path, target) => {
  session.set("restartPath", path);
  const { view, eventsOf } = openScreen(NodesLoginView, "vantrel_login");
  view.afterFinishOpen();
  // Both hooks can pick up the stored path. The first to do so removes it, so the second adds no
  // navigation.
  view.afterTransition();
  expect(eventsOf("navigate")).toEqual(target ? [target] : []);
  expect(session.get("restartPath")).toBeNull();
});

test.each([
  [null, ["vantrel_login/selectLogin"]],
  ["", ["vantrel_login/selectLogin"]],
  ["local", [login, { loginType: "local", backButtonPath: "vantrel_login/selectLogin" }]],
])("with the last sign-in %j, the way in is the one that the user knows", (last, target) => {
  // For null the key stays unset, so the view meets a store that knows of no sign-in.
  if (last !== null) local.set("lastLoginType", last);
  const { view, eventsOf } = openScreen(NodesLoginView, "vantrel_login");
  view.$(".logIn")?.click();
  expect(eventsOf("navigate")).toEqual([target]);
});

test("each visit ends a setup, the first one ends the start-up", () => {
  const { view, eventsOf, sandbox } = openScreen(NodesLoginView, "vantrel_login");
  view.close();
  view.reinitialize();
  view.open();
  // `openScreen` and `open` make two visits. The view remembers its first one across `close`,
  // which keeps `finishStartup` at one.
  expect(eventsOf("setupFinished")).toHaveLength(2);
  expect(eventsOf("offlineNodeSetup")).toHaveLength(2);
  expect(eventsOf("finishStartup")).toHaveLength(1);
  view.backButtonCallback();
  expect(sandbox.util.appNavigator.exitApp).toHaveBeenCalled();
});
