import type { UserCredentials } from "../src/extensions/connectivity/credentials";
import type { ScreenPath } from "../src/runtime/screenPaths";
import type { NavigationOptions, Page, PageOptions } from "../src/runtime/screens";
import { admin } from "./connected";
import { type SceneName, scenes } from "./scenes";
import { ended } from "./signedIn";
import { type StartedApp, startApp } from "./startedApp";
import type { World } from "./world";

export interface AppOptions {
  /** The router's administrator when it does not say */
  credentials?: UserCredentials;
  scene?: SceneName;
  /** Runs before the app starts. */
  arrange?(world: World): void;
}

/** For unit tests of screens: the app with somebody signed in, and the router's main settings read. */
export async function signedInApp({
  credentials = admin,
  scene,
  arrange,
}: AppOptions = {}): Promise<StartedApp> {
  const app = await startApp({
    credentials,
    arrange(world) {
      if (scene) scenes[scene](world, 1);
      arrange?.(world);
    },
  });
  void app.discoveredRouters.search();
  await ended(app.authentication.authorize());
  await app.rest();
  const { radioCollection } = await import("../src/extensions/models/wireless/radioCollection");
  await ended(radioCollection.fetch());
  // The dashboard does this after every read.
  if (app.connectivity.isNodesRouter) radioCollection.setDoSplitNodesRadios();
  return app;
}

interface TestPage extends Page {
  initialize(options: PageOptions): void;
}

/** Opens one screen as the navigation would. */
export async function openScreen<P extends TestPage>(
  app: StartedApp,
  path: string,
  View: { prototype: P },
  options: NavigationOptions = {},
): Promise<P> {
  const [{ create }, { widgetSandbox }, { manager, shown }] = await Promise.all([
    import("../src/runtime/create"),
    import("../src/runtime/sandbox"),
    import("../src/runtime/screens"),
  ]);
  const [widget = "", view] = path.split("/");
  const sandbox = widgetSandbox(app.sandbox, widget);
  const entry = { path, sandbox, View, viewType: view ? "internalPage" : "page" } as const;
  const pageOptions = { ...options, sandbox, entry, parentElement: document.body } as PageOptions;
  const screen = create(View as { prototype: TestPage }, pageOptions) as P;
  manager.set(path, { ...entry, view: screen } as never);
  shown.path = path as ScreenPath;
  screen.open();
  await app.rest(1);
  return screen;
}

const textOf = (element: Element | null | undefined) => element?.textContent?.replace(/\s+/g, " ").trim();

/** What the user sees on top of a screen, and around what it is about */
export const seen = {
  spinner: () => textOf(document.querySelector("dialog.waitDialog.showing h2")),
  dialog: () => textOf(document.querySelector("dialog.showing:not(.waitDialog)")),
  banner: ({ el }: Page) => textOf(el.querySelector(".herald")),
  /** There are changes to save. */
  save: ({ el }: Page) => el.querySelector(".pageHeader .cancel") !== null,
};

/** Waits for the end of what the spinner stands for, and gives all that it said. */
export async function spinnerTexts(app: StartedApp): Promise<string[]> {
  const texts = new Set<string>();
  for (let text = seen.spinner(); text !== undefined; text = seen.spinner()) {
    texts.add(text);
    await app.rest(1);
  }
  await app.rest(1);
  return [...texts];
}

/** A tap on the first element that fits, on the screen or in the dialog above it */
export async function tap(app: StartedApp, root: ParentNode, selector: string): Promise<void> {
  root.querySelector<HTMLElement>(selector)?.click();
  await app.rest(0.5);
}
