import { type Sandbox, widgetSandbox } from "./sandbox";
import { manager, type ViewList, viewPath } from "./screens";

/** What a widget's `main.ts` exports as its default. */
export interface WidgetDefinition {
  viewList: ViewList;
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

  /** Whoever asks while a widget loads waits for that load; after a failed one the next call tries again. */
  load(name: string): Promise<Sandbox> {
    let loading = this.#loading.get(name);
    if (!loading) {
      loading = this.#load(name);
      loading.catch(() => this.#loading.delete(name));
      this.#loading.set(name, loading);
    }
    return loading;
  }

  async #load(name: string): Promise<Sandbox> {
    const module = this.#modules[name];
    if (!module) throw new Error(`there is no widget ${name}`);
    const { default: definition } = await module();
    const sandbox = widgetSandbox(this.#sandbox, name);
    const { defaultView, views } = definition.viewList;
    for (const [key, view] of Object.entries(views)) {
      const path = viewPath(name, key, defaultView);
      manager.set(path, { ...view, path, sandbox });
    }
    definition.init?.(sandbox);
    this.#sandbox.globalEvent.emit("router:loaded", { widget: name });
    return sandbox;
  }
}
