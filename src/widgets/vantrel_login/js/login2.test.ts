/*
 * Checks which tab the sign-in opens on, and that this tab is then stored as the last one used.
 * The cases follow the order in `Login2View.afterOpen`: the type asked for, then the stored one,
 * then the path.
 */
import { afterEach, expect, test } from "vitest";
import { local } from "../../../runtime/store";
import { Login2View } from "./login2";
import { forget, openScreen } from "./testing";

afterEach(forget);

test.each([
  { path: "login2", last: null, loginType: undefined, tab: "Email" },
  { path: "login2", last: "cloud", loginType: "admin", tab: "Router Password" },
  { path: "login2", last: "local", loginType: undefined, tab: "Router Password" },
  { path: "adminLogin", last: null, loginType: undefined, tab: "Router Password" },
  { path: "adminLogin", last: "cloud", loginType: undefined, tab: "Email" },
])("$path opens on $tab (asked for: $loginType, last: $last)", ({ path, last, loginType, tab }) => {
  // With null nothing is stored, so the path decides.
  if (last) local.set("lastLoginType", last);
  const { view } = openScreen(Login2View, `vantrel_login/${path}`, loginType ? { loginType } : {});
  expect(view.$("[aria-selected=true]")?.textContent?.trim()).toBe(tab);
  expect(local.get("lastLoginType")).toBe(tab === "Email" ? "cloud" : "local");
});
