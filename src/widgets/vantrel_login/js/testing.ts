/*
 * Opens a single sign-in screen for a test, on a sandbox whose services are stubs. openScreen()
 * creates the view, registers it as the shown screen, opens it and records the global events that
 * follow. The screen manager, the stores, the event listeners and the document body are shared
 * between tests, so forget() has to run after each test that opens a screen.
 */
import { vi } from "vitest";
import { bleFace } from "../../../extensions/ble";
import { quietSandbox } from "../../../extensions/testing";
import { create } from "../../../runtime/create";
import { globalEvent } from "../../../runtime/globalEvent";
import { type Sandbox, widgetSandbox } from "../../../runtime/sandbox";
import type { ScreenPath } from "../../../runtime/screenPaths";
import {
  manager,
  type NavigationOptions,
  type Page,
  type PageOptions,
  shown,
} from "../../../runtime/screens";
import { local, session } from "../../../runtime/store";

/** The services that the sign-in screens call, with nobody behind them. */
function loginSandbox(): Sandbox {
  // One mock serves several services, so its calls add up across all of them. exitApp has a mock
  // of its own and can be counted alone.
  const nothing = vi.fn();
  const later = async () => undefined;
  const services = {
    ble: bleFace,
    util: { keyboard: { hide: nothing, stop: nothing }, appNavigator: { exitApp: vi.fn() } },
    connectivity: {
      ...{
        getCredentials: () => ({}),
        clearOffline: nothing,
        restoreCredentials: nothing,
        checkConnection: () => true,
      },
      ...{ hasCustomDNSSettings: later, checkIfBehindRouter: later },
    },
    discoveredRouters: { search: later, getLocal: () => undefined, getAdminable: () => [] },
  };
  return widgetSandbox(quietSandbox(services), "vantrel_login");
}

/** A screen as it is when the app has opened it, and where it has led since. */
export function openScreen<View extends Page>(
  View: { prototype: View },
  path: string,
  options: NavigationOptions = {},
) {
  const sandbox = loginSandbox();
  const entry = { View, viewType: "page" as const, path: path as ScreenPath, sandbox };
  const heard: [name: string, ...args: unknown[]][] = [];
  // Listening starts before the view is created, so events sent while it is created or opened are
  // recorded too.
  for (const name of ["navigate", "finishStartup", "setupFinished", "offlineNodeSetup"] as const) {
    globalEvent.on(name, (...args: unknown[]) => heard.push([name, ...args]));
  }
  const pageOptions: PageOptions = { ...options, entry, sandbox, parentElement: document.body };
  const view = create(View, ...([pageOptions] as Parameters<View["initialize"]>));
  // The view is registered and named as shown before it opens, so code that runs during open()
  // already finds it there.
  manager.set(path, { ...entry, view });
  shown.path = path as ScreenPath;
  view.open();
  // Gives one list of arguments per event, without the name: a heard ["navigate", "a", "b"] comes
  // back as ["a", "b"].
  const eventsOf = (name: string) =>
    heard.filter(([heardName]) => heardName === name).map(([, ...args]) => args);
  return { view, sandbox, eventsOf };
}

/** Nothing of a test's app outlives it. */
export function forget(): void {
  manager.clear();
  Object.assign(shown, { path: "", last: "" });
  for (const store of [local, session]) store.clear();
  // These names have to match the list in openScreen(); a name added only there would keep its
  // listener into the next test.
  for (const name of ["navigate", "finishStartup", "setupFinished", "offlineNodeSetup"] as const) {
    globalEvent.off(name);
  }
  document.body.replaceChildren();
}
