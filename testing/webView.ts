import { vi } from "vitest";
import indexPage from "../index.html?raw";
import { installShell } from "../simulator/phone/inProcess";
import { inProcessWebSocket } from "../simulator/phone/webSocket";
import type { World } from "../simulator/world";

// jsdom does not know `inert`, by which the app takes a screen out of reach.
Object.defineProperty(HTMLElement.prototype, "inert", {
  configurable: true,
  get(this: HTMLElement) {
    return this.hasAttribute("inert");
  },
  set(this: HTMLElement, isInert: boolean) {
    this.toggleAttribute("inert", isInert);
  },
});

// The shell's page may have no secure origin, and lacks this then.
Reflect.deleteProperty(Object.getPrototypeOf(crypto), "randomUUID");

/** Taken before any test fakes it */
const { setImmediate } = globalThis;
const loading = new Set<Promise<unknown>>();

/** Milliseconds of the app's clock that a module takes at its first import */
let loadTime = 0;
const loaded = new WeakSet<object>();

async function takingTime(load: Promise<object>): Promise<object> {
  const module = await load;
  if (loadTime > 0 && !loaded.has(module)) await new Promise((resolve) => setTimeout(resolve, loadTime));
  loaded.add(module);
  return module;
}

// Called for each `import()` of the app: see `scripts/vite/trackedImports.ts`.
Object.assign(globalThis, {
  trackImport(load: Promise<object>) {
    const end = () => loading.delete(load);
    loading.add(load);
    load.then(end, end);
    return takingTime(load);
  },
});

/** `vi.dynamicImportSettled` would sleep a real millisecond, once for every virtual timer. */
async function importsSettled(): Promise<void> {
  do {
    await Promise.allSettled(loading);
    await new Promise((resolve) => setImmediate(resolve));
  } while (loading.size > 0);
}

/** The phone's web view in jsdom, on fake timers. It loads the real `main.ts`, and again when the app restarts. */
export class WebView {
  readonly #world: World;
  readonly #isIdle: boolean;
  /** Undo what the present load has left on the page. */
  #cleanups: (() => void)[] = [];
  #wantsReload = false;
  /** How often the app has been loaded */
  loads = 0;
  /** The view path of each screen that was shown */
  readonly visited: string[] = [];

  constructor(world: World, { isIdle = false, hasSlowPhone = false }) {
    this.#isIdle = isIdle;
    loadTime = hasSlowPhone ? 1000 : 0;
    this.#world = world;
    world.phone.events.on("closed", () => {
      this.unload();
      sessionStorage.clear();
      document.body.replaceChildren();
    });
  }

  async load(): Promise<void> {
    this.unload();
    this.loads++;
    vi.resetModules();
    const { documentElement, body } = document;
    for (const element of [documentElement, body]) {
      for (const name of element.getAttributeNames()) element.removeAttribute(name);
    }
    body.replaceChildren(...new DOMParser().parseFromString(indexPage, "text/html").body.children);
    this.#cleanups = [installShell(this.#world.phone)];
    vi.stubGlobal("WebSocket", inProcessWebSocket(this.#world));
    for (const target of [window, document]) this.#trackListeners(target);

    await import("../src/main");
    const { page } = await import("../src/extensions/connectivity/leaving");
    page.reload = () => {
      this.#wantsReload = true;
    };
    const { globalEvent } = await import("../src/runtime/globalEvent");
    globalEvent.on("goTo:triggered", ({ path }) => this.visited.push(path));
    document.dispatchEvent(new Event("deviceready"));
    // The app listens for a first touch once it has read its storage.
    await vi.advanceTimersByTimeAsync(0);
    if (!this.#isIdle) document.dispatchEvent(new Event("pointerdown"));
  }

  /** Ends the app's listeners and timers. The world's timers go on. */
  unload(): void {
    this.#wantsReload = false;
    for (const cleanup of this.#cleanups.splice(0)) cleanup();
    for (const flag of ["mockData", "shouldUseMock", "shouldWriteResponses", "noPolling"] as const)
      delete window[flag];
    // Clearing the timers also turns the clock back to the start of the test.
    const now = Date.now();
    vi.clearAllTimers();
    vi.setSystemTime(now);
    this.#world.clock.reschedule();
  }

  /**
   * Runs one timer after the other until the time is up or `isDone`. No time passes while the app loads code, so a
   * busy machine changes nothing. Returns whether it ended by `isDone`.
   */
  async run(milliseconds: number, isDone: () => unknown = () => false): Promise<boolean> {
    const end = Date.now() + milliseconds;
    for (;;) {
      if (this.#wantsReload) await this.load();
      await importsSettled();
      if (await isDone()) return true;
      if (Date.now() >= end) return false;
      // Something to stop at, also when no timer is due
      const stop = setTimeout(() => {}, Math.min(end - Date.now(), 60_000));
      await vi.advanceTimersToNextTimerAsync();
      clearTimeout(stop);
    }
  }

  #trackListeners(target: EventTarget): void {
    const add = target.addEventListener;
    target.addEventListener = (type, listener, options) => {
      add.call(target, type, listener, options);
      this.#cleanups.push(() => target.removeEventListener(type, listener, options));
    };
    this.#cleanups.push(() => {
      target.addEventListener = add;
    });
  }
}
