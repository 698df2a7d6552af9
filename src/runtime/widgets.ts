import { type Sandbox, widgetSandbox } from "./sandbox";
import { manager, type ViewList, type ViewListEntry, viewPath } from "./screens";

/** What a widget's `main.ts` exports as its default. */
export interface WidgetDefinition {
  viewList: ViewList;
  /** Views that the first ones do without: their code comes when one of them is opened. */
  laterViews?(): Promise<{ default: ViewList["views"] }>;
  /** Views with a heavy package of their own, by key: each loads alone, when it is opened. */
  lazyViews?: Readonly<Record<string, () => Promise<ViewListEntry>>>;
  /** Runs once, when the widget has loaded. */
  init?(sandbox: Sandbox): void;
}

export type WidgetModules = Readonly<Record<string, () => Promise<{ default: WidgetDefinition }>>>;

declare module "./globalEvent" {
  interface GlobalEvents {
    "router:loaded": [loaded: { widget: string }];
  }
}

/** Loads widgets on demand; their code, styles and texts come with them. */
export class WidgetLoader {
  readonly #modules: WidgetModules;
  readonly #sandbox: Sandbox;
  readonly #loading = new Map<string, Promise<Sandbox>>();
  readonly #later = new Map<string, () => Promise<void>>();

  /** The modules are keyed by their path, `…/widgets/<name>/main.ts`. */
  constructor(modules: WidgetModules, sandbox: Sandbox) {
    this.#modules = Object.fromEntries(
      Object.entries(modules).map(([path, load]) => [path.split("/").at(-2) ?? "", load]),
    );
    this.#sandbox = sandbox;
  }

  has(name: string): boolean {
    return Object.hasOwn(this.#modules, name);
  }

  /** Concurrent callers share one load; after a failed one the next call tries again. */
  load(name: string): Promise<Sandbox> {
    let loading = this.#loading.get(name);
    if (!loading) {
      loading = this.#load(name);
      loading.catch(() => this.#loading.delete(name));
      this.#loading.set(name, loading);
    }
    return loading;
  }

  /** Loads the widget, with its later views when the path is among them. */
  async loadScreen(name: string, path: string): Promise<void> {
    await this.load(name);
    if (!manager.has(path)) await (this.#later.get(path) ?? this.#later.get(name))?.();
  }

  async #load(name: string): Promise<Sandbox> {
    const module = this.#modules[name];
    if (!module) throw new Error(`there is no widget ${name}`);
    const { default: definition } = await module();
    const sandbox = widgetSandbox(this.#sandbox, name);
    const { viewList, laterViews, lazyViews = {} } = definition;
    const { defaultView } = viewList;
    register(sandbox, viewList);
    for (const [key, load] of Object.entries(lazyViews)) {
      this.#later.set(`${name}/${key}`, async () =>
        register(sandbox, { defaultView, views: { [key]: await load() } }),
      );
    }
    if (laterViews) {
      this.#later.set(name, async () =>
        register(sandbox, { defaultView, views: (await laterViews()).default }),
      );
    }
    definition.init?.(sandbox);
    this.#sandbox.globalEvent.emit("router:loaded", { widget: name });
    return sandbox;
  }
}

function register(sandbox: Sandbox, { defaultView, views }: ViewList): void {
  for (const [key, view] of Object.entries(views)) {
    const path = viewPath(sandbox.name, key, defaultView);
    if (manager.has(path)) continue;
    const entry = { ...view, path, sandbox };
    manager.set(path, entry);
    // The default view can also be opened by its own key.
    if (key === defaultView) manager.set(`${sandbox.name}/${key}`, entry);
  }
}
