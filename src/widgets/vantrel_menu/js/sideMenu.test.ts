/*
 * Runs the side menu against a fake sandbox and checks which rows it shows, when it may open, and
 * where its rows lead. The tests open it through the global "menu:toggle" event, find rows by
 * title, click them, and read the navigations that "load" events put in a shared list. The
 * connectivity object, that list and the global stores live across tests, so the hooks before and
 * after each test put them back.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { vrex } from "../../../corvex-lib/corvex-vrex";
import { healthCheckModulesModel } from "../../../extensions/models/coreModel";
import { create } from "../../../runtime/create";
import { device } from "../../../runtime/device";
import { globalEvent } from "../../../runtime/globalEvent";
import { applicationSandbox } from "../../../runtime/sandbox";
import { manager, shown, type ViewEntry } from "../../../runtime/screens";
import { local } from "../../../runtime/store";
import { SideMenu } from "./sideMenu";

const connectivity = {
  isNodesRouter: true,
  isBridge: false,
  isBehindRouter: true,
  // Both methods read the object when they are called, so a test can change `isBridge` or
  // `loginType` after the menu was built.
  isInBridgeMode: () => connectivity.isBridge,
  getCredentials: () => ({ loginType: connectivity.loginType }),
  loginType: "local",
  clearAlerts: vi.fn(),
};
const logout = vi.fn();
const loaded: unknown[][] = [];
let menu: SideMenu;

beforeEach(() => {
  // Fake timers come before the menu is created, so that the timers it starts are ones the tests
  // can run.
  vi.useFakeTimers();
  Object.assign(connectivity, {
    isNodesRouter: true,
    isBridge: false,
    isBehindRouter: true,
    loginType: "local",
  });
  const sandbox = Object.assign(applicationSandbox(device), {
    connectivity,
    authentication: { logout },
    productConfig: { modelType: "nimbra" },
    homeKit: { isHomekitCompatible: false },
    util: { keyboard: { hide() {} } },
  });
  const view = { el: document.createElement("div") };
  manager.set("vantrel_homescreen", { path: "vantrel_homescreen", view } as unknown as ViewEntry);
  // The path is set before the menu is created, because its `initialize` ends with `on()`, which
  // returns early on any screen but the dashboard.
  shown.path = "vantrel_homescreen";
  menu = create(SideMenu, { sandbox: sandbox as never });
  // Each navigation is kept as its list of arguments, so an expected entry reads `[path,
  // options]`.
  globalEvent.on("load", (...navigation) => loaded.push(navigation));
  loaded.length = 0;
});

afterEach(() => {
  // Closing ends on a timer, so the timers run while the listeners are still there and before real
  // time returns.
  menu.closeMenu();
  vi.runAllTimers();
  for (const event of ["login", "menu:on", "menu:off", "menu:toggle", "load", "menu:close"] as const) {
    globalEvent.off(event);
  }
  vrex.cache.clear();
  manager.clear();
  local.clear();
  vi.useRealTimers();
});

/**
 * Plants a device info answer that lists these services. The table below calls it before opening
 * the menu, since the rows depend on it.
 */
const offers = (...services: string[]) =>
  vrex.cache.keep("/core/GetDeviceInfo", { result: "OK", output: { serialNumber: "1", services } });
const rows = () => menu.$$(".menuItem .title").map((title) => title.textContent);
/**
 * Gives undefined if no row has the title. A click through `?.` then does nothing, and the
 * expectation after it fails.
 */
const row = (title: string) => menu.$$(".menuItem").find((item) => item.dataset["title"] === title);
const open = () => globalEvent.emit("menu:toggle");

// A case names only what matters to it; the rest falls back to a local login, no services and
// empty lists. `arrayContaining` checks presence alone, so further rows in the menu do not fail a
// case.
test.each([
  {
    who: "at home",
    has: ["Log Out", "Parental Controls"],
    lacks: ["My Account", "Vantrel Vigil", "Priority"],
  },
  { who: "by account", loginType: "cloud", has: ["My Account"], lacks: ["Log Out", "Notifications"] },
  { who: "with motion sensing", services: ["/motionsensing/MotionSensing"], has: ["Vantrel Vigil"] },
  { who: "with old security", services: ["/networksecurity/NetworkSecurity"], lacks: ["Network Security"] },
  {
    who: "with new security",
    services: ["/networksecurity/NetworkSecurity", "/networksecurity/NetworkSecurity3"],
    has: ["Network Security"],
  },
  { who: "with priority for devices", services: ["/qos/QoS"], has: ["Priority"] },
  { who: "with priority for video calls", services: ["/lvvp/LVVP"], has: ["Priority"] },
  { who: "of a gamer", services: ["/gamingprioritization/GamingPrioritization"], has: ["Mobile Gaming"] },
])("the menu $who", ({ loginType = "local", services = [], has = [], lacks = [] }) => {
  connectivity.loginType = loginType;
  offers(...services);
  open();
  expect(rows()).toEqual(expect.arrayContaining(has));
  for (const title of lacks) expect(rows()).not.toContain(title);
});

test("an account on a suitable phone is offered Apple Home", () => {
  connectivity.loginType = "cloud";
  // The `homeKit` object is made anew before each test, so this change does not reach the others.
  // It works after creation because the rows are computed on demand.
  Object.assign(menu.sandbox.homeKit, { isHomekitCompatible: true });
  open();
  row("Apple Home Integration")?.click();
  vi.runAllTimers();
  expect(loaded[0]?.[0]).toContain("vantrel_homekit");
});

test("rows of its own show below a row, and only a mesh has internet settings there", () => {
  connectivity.isNodesRouter = false;
  open();
  const settings = row("Advanced Settings");
  settings?.click();
  menu.updateNow();
  expect(settings?.getAttribute("aria-expanded")).toBe("true");
  expect(rows()).toContain("Port Settings");
  expect(rows()).not.toContain("Internet Settings");
  expect(menu.isOpen).toBe(true);
});

test("it opens on the dashboard alone, and whatever takes the screen closes it", () => {
  const closes = vi.fn();
  globalEvent.on("menu:close", closes);
  open();
  expect(menu.isOpen).toBe(true);
  expect(manager.get("vantrel_homescreen")?.view?.el.inert).toBe(true);

  shown.path = "vantrel_wireless";
  // The listener judges the path in the event, while `on()` judges `shown.path`, so the test sets
  // both.
  globalEvent.emit("goTo:triggered", { path: "vantrel_wireless" } as ViewEntry);
  expect(menu.isOpen).toBe(false);
  vi.advanceTimersByTime(300);
  // Counted from before the menu was opened until 300 ms after the screen changed.
  expect(closes).toHaveBeenCalledTimes(2);
  expect(menu.el.hidden).toBe(true);

  // On the wireless page `on()` returns without switching the menu on, so the toggle after it has
  // no effect. The same two events work once the path is the dashboard again.
  globalEvent.emit("menu:on");
  open();
  expect(menu.isOpen).toBe(false);
  shown.path = "vantrel_homescreen";
  globalEvent.emit("menu:on");
  open();
  expect(menu.isOpen).toBe(true);
});

test("in bridge mode a resting feature leads to the reason", () => {
  connectivity.isBridge = true;
  open();
  expect(row("Parental Controls")?.className).toContain("disabled_menu_item");
  expect(row("Guest Access")?.className).not.toContain("disabled_menu_item");
  // The row only looks disabled: it still takes the click, and its title goes along so that the
  // page can name the feature.
  row("Parental Controls")?.click();
  expect(loaded).toEqual([["vantrel_bridgemode/index", { title: "Parental Controls" }]]);
  expect(menu.isOpen).toBe(false);
});

// The cases pair both kinds of speed check with both places. With the "SpeedTest" module the check
// is not external, which gives "selection" behind the router and "intro" elsewhere.
test.each([
  { modules: ["SpeedTest"], isBehindRouter: true, view: "selection" },
  { modules: [], isBehindRouter: true, view: "introThirdParty" },
  { modules: ["SpeedTest"], isBehindRouter: false, view: "intro" },
  { modules: [], isBehindRouter: false, view: "selection" },
])("a speed check with modules $modules, at home: $isBehindRouter", ({ modules, isBehindRouter, view }) => {
  healthCheckModulesModel.set({ supportedHealthCheckModules: modules });
  connectivity.isBehindRouter = isBehindRouter;
  open();
  row("Speed Check")?.click();
  const options = { troubleshooting: false, backButtonPath: "vantrel_homescreen" };
  expect(loaded).toEqual([[`vantrel_nodes_speed_test/${view}`, options]]);
});

test("a running speed check holds its rows", () => {
  const ids = ["vantrel_nodes_speed_test"];
  // The state is set while the menu is closed and must still hold when the rows are drawn.
  // `:disabled` matches only a truly disabled button, unlike the class used in bridge mode.
  globalEvent.emit("menu:setNavState", { ids, action: "disable" });
  open();
  expect(row("Speed Check")?.matches(":disabled")).toBe(true);
  globalEvent.emit("menu:setNavState", { ids, action: "enable" });
  menu.updateNow();
  expect(row("Speed Check")?.matches(":disabled")).toBe(false);
});

test("who signs out signs out once; who has several networks can change", () => {
  open();
  expect(menu.$(".routerSettings")).toBeNull();
  row("Log Out")?.click();
  expect(logout).toHaveBeenCalledOnce();

  // The name contains tags on purpose. Finding them in `textContent` shows that the name is
  // inserted as text and not parsed as HTML.
  vrex.cache.keep("/devicelist/allDevices", {
    result: "OK",
    output: [{ isAuthority: true, deviceName: "<i>Attic</i>" }],
  });
  // The count is set by hand. With the count the menu starts with, the button was absent above.
  menu.networks = 2;
  open();
  expect(menu.$(".routerSettings")?.textContent).toContain("<i>Attic</i>");
  menu.$(".routerSettings")?.click();
  expect(loaded).toEqual([["vantrel_login/networkSelectPage", {}]]);
});
