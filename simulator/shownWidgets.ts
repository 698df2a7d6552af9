/*
 * Builds a signed-in home, starts the real navigation in an emptied document, and returns the home
 * with actions that open, tap and read screens. Each action that changes something ends in rest,
 * which moves fake time on, so fake timers must already be in force. A test calls end when it is
 * done, because the document and the timers are shared with whatever runs next.
 */
import { vi } from "vitest";
import type { WidgetModules } from "../src/runtime/widgets";
import type { SceneName } from "./scenes";
import { signedInHome } from "./signedIn";

/** For unit tests: real screens on the phone of somebody who is signed in, with the router that changes them. */
export async function shownWidgets(modules: WidgetModules, scene?: SceneName) {
  const home = await signedInHome(scene);
  const { sandbox, vrex } = home;
  // Matched by position: the first five are taken apart by name, and whatever follows lands in
  // services and needs an initialize method.
  const [
    { VantrelRouter },
    { WidgetLoader },
    { getActiveView, manager, shown },
    { backButtonController },
    { devicelist },
    ...services
  ] = await Promise.all([
    import("../src/widgets/vantrel_router/js/router"),
    import("../src/runtime/widgets"),
    import("../src/runtime/screens"),
    import("../src/libs/backButtonController"),
    import("../src/extensions/models/devicelist"),
    import("../src/extensions/ui/dialogs/dialogs").then(({ dialogs }) => dialogs),
    import("../src/extensions/uiInterface").then(({ uiInterface }) => uiInterface),
    import("../src/extensions/ui/ui").then(({ uiAids }) => uiAids),
    import("../src/extensions/history").then(({ history }) => history),
    import("../src/extensions/vrexOverrides").then(({ vrexOverrides }) => vrexOverrides),
  ]);
  const nothing = () => {};
  // Stubs without effect, put in place before the services receive the home.
  Object.assign(sandbox, {
    util: { keyboard: { hide: nothing, forceHide: nothing, stop: nothing }, blurActiveInput: nothing },
  });
  Object.assign(sandbox.connectivity, { isNodesRouter: vrex.isFeatureSupported("Node") });
  Object.assign(sandbox, { authentication: { loggedIn: "local" } });
  Object.assign(sandbox.mintReport, { logView: nothing });
  for (const service of services) service.initialize(home);

  const listeners: (() => void)[] = [];
  // Bound before the spy replaces the method; otherwise the mock would call itself without end.
  const listen = document.addEventListener.bind(document);
  // Has to precede both listen calls below, since only listeners added from here on are recorded
  // for end to remove.
  vi.spyOn(document, "addEventListener").mockImplementation((type: string, listener: unknown) => {
    listen(type, listener as EventListener);
    listeners.push(() => document.removeEventListener(type, listener as EventListener));
  });
  const container = document.createElement("main");
  document.body.replaceChildren(container);
  new VantrelRouter(sandbox, new WidgetLoader(modules, sandbox), container).listen();
  backButtonController.listen();

  const page = () => {
    // Looked up at each call, because navigation replaces the view.
    const view = getActiveView()?.view;
    if (!view) throw new Error("there is no screen");
    return view.el;
  };
  /** Lets time pass, with everything that happens behind the screens. */
  const rest = async (seconds = 1) => {
    // Imports do not run on fake time, so they are awaited first; then timers can advance, 1000 ms
    // by default.
    await vi.dynamicImportSettled();
    await vi.advanceTimersByTimeAsync(seconds * 1000);
  };

  return {
    ...home,
    devicelist,
    shown,
    page,
    rest,
    /** The texts of the matching elements of the present screen */
    texts: (selector: string) =>
      [...page().querySelectorAll(selector)].map(({ textContent }) =>
        textContent?.replace(/\s+/g, " ").trim(),
      ),
    /** Opens a screen by its path. */
    async open(path: string, options = {}) {
      sandbox.globalEvent.emit("navigate", path, options);
      await rest();
    },
    /** Taps the first element of the present screen, or of the dialog over it, that has the text. */
    async tap(selector: string, text = "") {
      // While a dialog is in the document, the screen beneath it cannot be tapped.
      const root = document.querySelector("dialog") ?? page();
      // The text may be just a part of the element's text. The default "" is contained in any
      // text, so the selector alone decides.
      const found = [...root.querySelectorAll<HTMLElement>(selector)].find((element) =>
        element.textContent?.includes(text),
      );
      if (!found) throw new Error(`nothing to tap: ${selector} "${text}"`);
      found.click();
      await rest();
    },
    async pressBack() {
      document.dispatchEvent(new CustomEvent("backbutton"));
      await rest();
    },
    end() {
      // Listeners left on the document would react to the next home's events. Real timers return
      // last, after the home has ended.
      for (const stop of listeners) stop();
      manager.clear();
      document.body.replaceChildren();
      home.end();
      vi.useRealTimers();
    },
  };
}

export type ShownWidgets = Awaited<ReturnType<typeof shownWidgets>>;
