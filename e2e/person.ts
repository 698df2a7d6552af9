import type { Locator, Page } from "playwright-core";
import { expect, inject, onTestFinished } from "vitest";
import { type ServedHome, serveHome } from "../simulator/servers";
import { World } from "../simulator/world";
import { arrangeWorld, firstScreen, type StartOptions, storedBefore } from "../testing/arrange";
import { longestWait, type Text, type User } from "../testing/user";
import { animationsEnd, checkAccess, nextFrame } from "./access";
import { sharedBrowser } from "./browser";
import { Clocks } from "./clocks";

type Role = Parameters<Locator["getByRole"]>[0];
/** A locator is for what no text names. */
type Target = Text | Locator;

const isText = (target: Target) => typeof target === "string" || target instanceof RegExp;

/** A Saturday evening. Schedules and calendars would otherwise make a journey depend on when it is run. */
const startTime = new Date(2026, 11, 26, 18, 30).getTime();

/** Milliseconds within which the app takes a second tap on the same control for the first */
const tapPause = 500;
/** Milliseconds that a user waits for what should be there at once, and between two looks meanwhile */
const patience = 10_000;
const glance = 200;

/** Playwright ignores the case of a string, and would find "Saved" in "has not been saved". */
const sameCase = (text: string) =>
  new RegExp(text.replace(/[.*+?^${}()|[\]\\/]/g, "\\$&").replace(/\s+/g, "\\s+"));

interface PersonOptions extends StartOptions {
  /** The folder of another build than the journeys' own */
  dist?: string;
}

/** Someone with the built app in Chromium, in a simulated home. Both end with the test. */
export async function person(options: PersonOptions = {}): Promise<Person> {
  const browser = await sharedBrowser();
  const world = arrangeWorld({ ...options, world: options.world ?? new World(options.home, startTime) });
  const home = await serveHome({ dist: options.dist ?? inject("dist"), world });
  const viewport = { width: 390, height: 844 };
  const context = await browser.newContext({
    viewport,
    hasTouch: true,
    isMobile: true,
    locale: "en-US",
  });
  await context.clock.install({ time: world.clock.now() });
  await context.addInitScript((isIdle) => {
    // Else errors end up in the app's own log.
    window.keepLogAsObject = true;
    if (isIdle) return;
    // The first touch comes with the first screen: at the page's load the app may not listen yet.
    new MutationObserver((_, observer) => {
      if (!document.querySelector(".page")) return;
      observer.disconnect();
      document.dispatchEvent(new Event("pointerdown"));
    }).observe(document, { childList: true, subtree: true });
  }, options.isIdle ?? false);

  const user = new Person(await context.newPage(), home);
  onTestFinished(() => user.leave());
  world.phone.events.on("keyboard", (keyboard) => {
    if (!world.phone.keyboardResizes) return;
    void user.page.setViewportSize({ ...viewport, height: viewport.height - keyboard }).catch(() => {});
  });
  // Playwright's `storageState` would open a page of its own for this.
  const storing = await user.page.addInitScript((stored) => {
    for (const { name, value } of stored) localStorage.setItem(name, value);
  }, storedBefore(options));
  await user.page.goto(home.url);
  await storing.dispose();
  if (options.atOnce) return user;
  await user.until(() => user.page.locator(firstScreen(options, home.world)).count());
  const { screen } = options;
  if (screen) await (typeof screen === "string" ? user.open(screen) : user.open(...screen));
  return user;
}

export class Person implements User {
  readonly page: Page;
  readonly world: World;
  readonly errors: string[] = [];
  /** The screen, the menu, dialogs and overlays; no screen that slides out. For what the verbs do not cover. */
  readonly screen: Locator;
  /** The same, or only the topmost dialog while one is open */
  readonly #inReach: Locator;
  readonly #home: ServedHome;
  readonly #clocks: Clocks;
  /** When each control was last tapped, on the world's clock */
  readonly #taps = new Map<string, number>();
  #left: Promise<void> | undefined;

  constructor(page: Page, home: ServedHome) {
    this.page = page;
    this.world = home.world;
    this.#home = home;
    this.#clocks = new Clocks(page, home);
    const layers = ".page:not([inert], [inert] *), #menuComponent, [aria-modal]:not(.leaving)";
    this.screen = page.locator(layers);
    this.#inReach = page.locator(
      `body:not(:has(dialog[open])) :is(${layers}), body dialog[open]:not(:has(~ dialog[open]))`,
    );
    page.on("pageerror", (error) => this.errors.push(error.message));
    page.on("console", (message) => message.type() === "error" && this.errors.push(message.text()));
  }

  async tap(target: Target): Promise<void> {
    if (isText(target)) return this.#press(["button", "link", "tab", "radio"], target);
    await this.#appears(target);
    await this.#tap(target);
  }

  toggle(name: Text): Promise<void> {
    return this.#press(["switch", "checkbox"], name);
  }

  async type(label: Text, text: string): Promise<void> {
    const closed = this.#inReach.locator(".field.display").getByRole("button", { name: label });
    const field = this.#field(label);
    const either = field.or(closed.filter({ visible: true })).first();
    await this.#appears(either);
    await this.#tap(either);
    await field.fill(text);
  }

  async back(): Promise<void> {
    this.world.phone.pressBack();
    await this.#clocks.run(500);
  }

  async open(path: string, options: object = {}): Promise<void> {
    await this.page.evaluate(
      (to) => void window.sandbox?.globalEvent.emit("navigate", to.path, { ...to.options }),
      { path, options },
    );
    await this.#clocks.run(500);
  }

  async restart(): Promise<void> {
    // Where the app was closed there is no page of it to load again.
    await this.page.goto(this.#home.url);
  }

  sees(target: Target): Promise<void> {
    return this.#appears(this.#shown(target));
  }

  async seesNo(target: Target): Promise<void> {
    const shown = this.#shown(target);
    if (!(await this.#soon(() => shown.isHidden()))) await shown.waitFor({ state: "detached" });
  }

  async isOn(name: Text): Promise<boolean> {
    return (await this.#control(["switch", "checkbox"], name)).isChecked();
  }

  valueIn(label: Text): Promise<string> {
    return this.#field(label).inputValue();
  }

  async wait(seconds: number): Promise<void> {
    await nextFrame(this.page);
    await this.#clocks.run(seconds * 1000);
  }

  /** Jumps ahead, as for a phone that has slept: quick for minutes and hours. */
  skip(seconds: number): Promise<void> {
    return this.#clocks.jump(seconds * 1000);
  }

  async until(goal: Text | (() => unknown), seconds = longestWait): Promise<void> {
    const isReached = typeof goal === "function" ? goal : () => this.#shown(goal).isVisible();
    if (await this.#clocks.run(seconds * 1000, isReached)) return;
    await this.#explained(Promise.reject(`no ${goal} after ${seconds} s`));
  }

  /** `expect.poll`, with the clocks put forward between two readings */
  poll<Value>(read: () => Value | Promise<Value>) {
    let readings = 0;
    const readLater = async () => {
      await this.#clocks.run(readings++ === 0 ? 0 : glance);
      return read();
    };
    return expect.poll(readLater, { interval: 0, timeout: 30_000 });
  }

  checkAccess(within?: string): Promise<void> {
    return checkAccess(this.page, within);
  }

  /** A picture of the screen once it stands still */
  async screenshot(path?: string): Promise<Buffer> {
    await animationsEnd(this.page);
    return this.page.screenshot(path ? { path } : {});
  }

  /** Before the test's end only for a test that needs a second person. */
  leave(): Promise<void> {
    this.#left ??= this.page.context().close().finally(this.#home.stop);
    return this.#left;
  }

  #shown(target: Target): Locator {
    const pattern = typeof target === "string" ? sameCase(target) : target;
    return (pattern instanceof RegExp ? this.screen.getByText(pattern) : pattern)
      .filter({ visible: true })
      .first();
  }

  #field(label: Text): Locator {
    const byLabel = this.#inReach.getByLabel(label).and(this.page.locator("input, textarea"));
    const fields = byLabel.or(this.#inReach.getByPlaceholder(label)).filter({ visible: true });
    return fields.and(this.page.locator(":not([type=checkbox], [type=radio])")).first();
  }

  async #control(roles: Role[], name: Text): Promise<Locator> {
    const named = (exact: boolean) =>
      roles
        .map((role) => this.#inReach.getByRole(role, { name, exact }))
        .reduce((all, one) => all.or(one))
        .filter({ visible: true })
        .first();
    await this.#appears(named(false));
    return named(await named(true).isVisible());
  }

  async #press(roles: Role[], name: Text): Promise<void> {
    const { now } = this.world.clock;
    if (now() - (this.#taps.get(String(name)) ?? 0) < tapPause) await this.#clocks.run(tapPause);
    await this.#tap(await this.#control(roles, name));
    this.#taps.set(String(name), now());
  }

  /** Skips the end of a slide, and of the time in which the app blocks taps after it. */
  async #tap(control: Locator): Promise<void> {
    await this.#soon(() => this.page.locator("body > .blocker").isHidden());
    await animationsEnd(this.page);
    await this.#explained(control.tap());
  }

  /** What no timer brings (a picture, a frame) is waited for in real time afterwards. */
  async #appears(element: Locator): Promise<void> {
    if (!(await this.#soon(() => element.isVisible()))) await this.#explained(element.waitFor());
  }

  async #soon(isDone: () => Promise<boolean>): Promise<boolean> {
    return (await isDone()) || this.#clocks.run(patience, isDone, glance);
  }

  /** Adds what was on the screen to the message of a wait that fails. */
  async #explained(wait: Promise<void>): Promise<void> {
    try {
      await wait;
    } catch (cause) {
      const shown = (await this.screen.allInnerTexts()).join(" | ").replace(/\s+/g, " ");
      throw new Error(`${cause}\nThe screen says: ${shown}\nLogged: ${this.errors.join("\n")}`);
    }
  }
}
