/*
 * Plays the browser in which a phone works the web wizard of an older router. A load waits on the
 * home's clock, takes the HTML straight from the router's wizard code and runs it in a jsdom
 * window, whose navigation, form and interval functions are supplied from here. Each new page
 * replaces the last and ends its timers. The cookie jar and the open window are held per phone,
 * and closing drops only the window. Whatever page is shown has its labels, buttons and texts
 * passed on to the phone.
 */
import { createRequire } from "node:module";
import type { DOMWindow } from "jsdom";
import { featureState } from "../featureState";
import type { Router } from "../router/router";
import { serveWizard, submitToWizard, wizardModels } from "../router/wizard";
import type { Phone } from "./phone";

/** Loaded at first use: it takes a second, and few homes have an older router. */
const jsdom = (): typeof import("jsdom") => createRequire(import.meta.filename)("jsdom");

/**
 * Milliseconds on the home's clock between "loadstart" and the event that ends the load.
 */
export const loadTime = 100;

/**
 * Weak keys, so that neither map keeps a phone alive once nothing else refers to it.
 */
const jars = new WeakMap<Phone, import("jsdom").CookieJar>();
const windows = new WeakMap<Phone, WizardWindow>();

/** The cookies of the in-app browser outlast its windows. */
export function cookiesOf(phone: Phone) {
  const jar = jars.get(phone) ?? new (jsdom().CookieJar)();
  jars.set(phone, jar);
  return jar;
}

/**
 * Asks without making a jar; `cookiesOf` would create one, and load jsdom for it.
 */
export const hasCookies = (phone: Phone): boolean => jars.has(phone);

export function wizardOf(phone: Phone): WizardWindow {
  const open = windows.get(phone);
  if (!open) throw new Error("the phone shows no wizard");
  return open;
}

/** What the phone's glass draws of the page, so that a person can work it */
export const controlsOf = featureState("browserControls", (_: Phone) => ({
  fields: [] as string[],
  buttons: [] as string[],
}));

/** The in-app browser on a router's wizard. The pages' scripts and the app's really run, on the home's clock. */
export class WizardWindow {
  readonly #phone: Phone;
  readonly #tell: (event: { type: string; url: string }) => void;
  readonly #keepsCookies: boolean;
  /**
   * From the id that a page got for an interval to the function that stops its pending tick.
   */
  readonly #timers = new Map<number, () => void>();
  #page: DOMWindow | undefined;
  /**
   * Cancels the load under way. It starts as a function that does nothing, so `load` and `close`
   * can call it at any time.
   */
  #stopLoading = () => {};

  constructor(phone: Phone, options: string, tell: (event: { type: string; url: string }) => void) {
    this.#phone = phone;
    this.#tell = tell;
    this.#keepsCookies = !/clear(session)?cache=yes/.test(options);
    windows.set(phone, this);
  }

  load(url: string): void {
    // A load that is overtaken within the 100 ms tells neither "loadstop" nor "loaderror".
    this.#stopLoading();
    this.#tell({ type: "loadstart", url });
    this.#stopLoading = this.#phone.world.clock.after(loadTime, () => {
      // Looked up after the wait, so a router switched off in the meantime gives "loaderror".
      const router = this.#routerAt(url);
      const { html } = router ? serveWizard(router, new URL(url), this.#keepsCookies) : {};
      // The page is in place before "loadstop" is told, so a listener can call `run` or
      // `addStyles` at once. After a failure the earlier page stays.
      if (html) this.#show(url, html);
      this.#tell({ type: html ? "loadstop" : "loaderror", url });
    });
  }

  run(script: string): unknown {
    if (!this.#page) throw new Error("no page has loaded");
    const result = this.#page.eval(script);
    return typeof result === "string" ? result : undefined;
  }

  addStyles(css: string): void {
    const document = this.#page?.document;
    document?.head.append(Object.assign(document.createElement("style"), { textContent: css }));
  }

  /** Types into the fields with these labels, then taps a button. */
  use(button: string, typed: Record<string, string> = {}): void {
    // Fields whose label is not in `typed` keep their value. Setting the value this way fires no
    // input event.
    for (const field of this.#all("input"))
      field.value = typed[field.getAttribute("aria-label") ?? ""] ?? field.value;
    const found = this.#all("button").find(({ textContent }) => textContent === button);
    if (!found) throw new Error(`the wizard's page has no button "${button}"`);
    found.click();
    // An objection leaves the same page standing, so no load would bring the changed text to the
    // phone.
    if (this.#page?.document.getElementById("objection")?.textContent) this.#draw();
  }

  close(): void {
    // Comes first, or a pending load would still show its page after the window has closed.
    this.#stopLoading();
    this.#unload();
    Object.assign(controlsOf(this.#phone), { fields: [], buttons: [] });
    windows.delete(this.#phone);
  }

  #routerAt(url: string): Router | undefined {
    const { hostname, protocol } = new URL(url);
    const { wifi, world } = this.#phone;
    const router = world.routersOn(wifi).find(({ address }) => address === hostname) as Router | undefined;
    const serves = router?.state === "on" && wizardModels.test(router.node.modelNumber);
    return serves && protocol === "http:" ? router : undefined;
  }

  #show(url: string, html: string): void {
    // Read before `#unload` drops the old page. For the first page it is undefined, and going back
    // does nothing.
    const from = this.#page?.location.href;
    this.#unload();
    // jsdom calls this before it parses the HTML, so even the first inline script finds these
    // functions.
    const beforeParse = (page: DOMWindow) => {
      Object.assign(page, {
        go: (path: string) => this.load(new URL(path, url).href),
        send: (form: string, fields: string[]) => {
          // Looked up again for each form, as the router may have gone since the page was loaded.
          const router = this.#routerAt(url);
          return router ? submitToWizard(router, form, fields) : "The router does not answer.";
        },
        setInterval: (task: () => void, pause: number) => this.#repeat(task, pause),
        clearInterval: (id: number) => this.#timers.get(id)?.(),
      });
      page.history.back = () => void (from && this.load(from));
    };
    const cookieJar = cookiesOf(this.#phone);
    this.#page = new (jsdom().JSDOM)(html, { url, cookieJar, runScripts: "dangerously", beforeParse }).window;
    this.#draw();
  }

  /**
   * Stopped intervals stay in the map until the page is unloaded, so its size never shrinks while
   * a page lives and no id is given twice: the first interval gets 1, the next 2, even if 1 was
   * stopped.
   */
  #repeat(task: () => void, pause: number, id = this.#timers.size + 1): number {
    const tick = () => {
      // The next tick is booked before the task runs, so a task that clears its own interval stops
      // the new tick and not the one just spent.
      this.#repeat(task, pause, id);
      task();
    };
    this.#timers.set(id, this.#phone.world.clock.after(pause, tick));
    return id;
  }

  #draw(): void {
    Object.assign(controlsOf(this.#phone), {
      fields: this.#all("input").map((field) => field.getAttribute("aria-label")),
      buttons: this.#all("button").map(({ textContent }) => textContent),
    });
    const texts = [...this.#all("h1"), ...this.#all("p")].map(({ textContent }) => textContent);
    this.#phone.showBrowser(`the router's wizard:\n\n${texts.join("\n")}`);
  }

  #all<Tag extends keyof HTMLElementTagNameMap>(tag: Tag): HTMLElementTagNameMap[Tag][] {
    return [...(this.#page?.document.querySelectorAll(tag) ?? [])];
  }

  #unload(): void {
    for (const stop of this.#timers.values()) stop();
    this.#timers.clear();
    this.#page?.close();
    this.#page = undefined;
  }
}
