/*
 * Puts a VantrelRouter on an otherwise empty page for a test and takes it down again. Modules
 * built by widget go through startTestRouter into a WidgetLoader, and once the router has made a
 * screen, screenAt finds it in the shared manager. The manager, the shown paths, the stores and
 * the globalEvent handlers belong to modules and not to one router, so forget has to run between
 * tests.
 */
import { quietSandbox } from "../../../extensions/testing";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { globalEvent } from "../../../runtime/globalEvent";
import { manager, shown, type ViewListEntry } from "../../../runtime/screens";
import { local, session } from "../../../runtime/store";
import { WidgetLoader, type WidgetModules } from "../../../runtime/widgets";
import { VantrelRouter } from "./router";

/** A screen that keeps account of its life. */
export class Screen extends PageBaseView {
  readonly life: string[] = [];
  override open() {
    super.open();
    this.life.push("open");
  }
  override close() {
    super.close();
    this.life.push("close");
  }
  override afterTransition = () => this.life.push("afterTransition");
  override beforeRender = () => this.life.push("render");
}

type Views = Record<string, Partial<ViewListEntry>>;

export const widget = (views: Views) => async () => ({
  default: {
    viewList: {
      defaultView: "index",
      views: Object.fromEntries(
        Object.entries(views).map(([key, view]) => [
          key,
          { View: Screen, viewType: "page" as const, ...view },
        ]),
      ),
    },
  },
});

const listeners: (() => void)[] = [];
const listen = document.addEventListener.bind(document);

export function startTestRouter(modules: WidgetModules, sandbox = quietSandbox()) {
  // Notes what the router adds to the document while it is built and starts to listen, so that
  // forget can remove it.
  document.addEventListener = (type: string, listener: EventListenerOrEventListenerObject) => {
    listen(type, listener);
    listeners.push(() => document.removeEventListener(type, listener));
  };
  const container = document.createElement("main");
  document.body.replaceChildren(container);
  const router = new VantrelRouter(sandbox, new WidgetLoader(modules, sandbox), container);
  router.listen();
  document.addEventListener = listen;
  return { router, sandbox, container };
}

export const screenAt = (path: string) => manager.get(path)?.view as Screen;

/** Nothing of a test's app outlives it. */
export function forget(): void {
  // splice(0) empties the list as it hands it over, so a second forget finds nothing to stop.
  for (const stop of listeners.splice(0)) stop();
  manager.clear();
  Object.assign(shown, { path: "", last: "" });
  for (const store of [local, session]) store.clear();
  for (const name of [
    "navigate",
    "load",
    "preloadViews",
    "backButton",
    "refreshCache",
    "finishStartup",
  ] as const)
    globalEvent.off(name);
}
