import { onTestFinished, vi } from "vitest";
import type { World } from "../simulator/world";
import type { UserCredentials } from "../src/extensions/connectivity/credentials";
import type { HttpRequest } from "../src/plugins/http-client/definitions";
import type { Sandbox } from "../src/runtime/sandbox";
import { arrangeWorld, firstScreen, type StartOptions, storedBefore } from "./arrange";
import { controls, describeScreen, fill, findControl, isShown, press, textOf, visible } from "./screen";
import { longestWait, type Text, type User } from "./user";
import { WebView } from "./webView";

/** Seconds between two things that a user does: a screen has slid in, and a second tap counts. */
const pause = 0.5;
/** Seconds that a user waits for what should be there at once */
const patience = 5;

/**
 * The whole app on its real services, in this process and on virtual time, in a simulated home. It ends with the
 * test. Each start loads the app's modules anew: get a shared model by `await import()` afterwards.
 */
export async function startApp(options: StartOptions = {}): Promise<App> {
  vi.useFakeTimers({ now: new Date("2026-10-02T18:30:00Z") });
  localStorage.clear();
  sessionStorage.clear();
  for (const { name, value } of storedBefore(options)) localStorage.setItem(name, value);
  const world = arrangeWorld(options);
  const webView = new WebView(world, options);
  onTestFinished(() => {
    webView.unload();
    vi.useRealTimers();
    world.end();
  });

  const app = new App(world, webView);
  await webView.load();
  if (options.atOnce) return app;
  await app.until(() => document.querySelector(firstScreen(options, world)));
  await app.wait(pause);
  const { screen } = options;
  if (screen) await (typeof screen === "string" ? app.open(screen) : app.open(...screen));
  return app;
}

export class App implements User {
  readonly world: World;
  readonly errors: string[] = [];
  /** Everything that the app has written to the console */
  readonly log: string[] = [];
  /** Every request that the phone has sent */
  readonly sent: HttpRequest[] = [];
  readonly #webView: WebView;

  constructor(world: World, webView: WebView) {
    this.world = world;
    this.#webView = webView;
    for (const level of ["error", "warn", "info", "log", "debug"] as const) {
      vi.spyOn(console, level).mockImplementation((...parts: unknown[]) => {
        const line = parts.map(asText).join(" ");
        this.log.push(line);
        if (level === "error") this.errors.push(line);
      });
    }
    const carry = world.carry.bind(world);
    world.carry = (request, via) => {
      this.sent.push(request);
      return carry(request, via);
    };
  }

  /** The app's services; new ones after a restart */
  get sandbox(): Sandbox {
    return window.sandbox as Sandbox;
  }

  /** The view path on the screen */
  get path(): string {
    return localStorage.getItem("currentPath") ?? "";
  }

  /** The view path of each screen that was shown, through all restarts. A test may empty the list. */
  get visited(): string[] {
    return this.#webView.visited;
  }

  /** The sign-in that the app holds */
  get credentials(): UserCredentials {
    return this.sandbox.connectivity.getCredentials();
  }

  /** How often the app was loaded again, by the test or by itself */
  get restarts(): number {
    return this.#webView.loads - 1;
  }

  tap(name: Text): Promise<void> {
    return this.#press(controls.button, name);
  }

  toggle(name: Text): Promise<void> {
    return this.#press(controls.switch, name);
  }

  async type(label: Text, text: string): Promise<void> {
    const found = await this.#find(`${controls.field}, ${controls.closedField}`, label);
    if (found.matches(controls.closedField)) await this.#press(controls.closedField, label);
    fill((await this.#findEnabled(controls.field, label)) as HTMLInputElement, text);
    await this.wait(pause);
  }

  async back(): Promise<void> {
    this.world.phone.pressBack();
    await this.wait(pause);
  }

  async open(path: string, options: object = {}): Promise<void> {
    this.sandbox.globalEvent.emit("navigate", path, { ...options });
    await this.wait(pause);
  }

  async restart(): Promise<void> {
    await this.#webView.load();
    await this.wait(pause);
  }

  sees(text: Text): Promise<void> {
    return this.until(text, patience);
  }

  seesNo(text: Text): Promise<void> {
    return this.#expect(`"${text}" is still there`, () => !isShown(text), patience);
  }

  async isOn(name: Text): Promise<boolean> {
    const control = await this.#find(controls.switch, name);
    return control.matches(":checked, [aria-checked=true]");
  }

  async valueIn(label: Text): Promise<string> {
    return ((await this.#find(controls.field, label)) as HTMLInputElement).value;
  }

  async wait(seconds: number): Promise<void> {
    await this.#webView.run(seconds * 1000);
  }

  until(goal: Text | (() => unknown), seconds = longestWait): Promise<void> {
    return typeof goal === "function"
      ? this.#expect(`${goal} does not hold`, goal, seconds)
      : this.#expect(`"${goal}" is not there`, () => isShown(goal), seconds);
  }

  /** Lets time pass until an operation of the app has ended, and returns its result. */
  async finish<Result>(operation: Promise<Result>, seconds = longestWait): Promise<Result> {
    let isOver = false;
    const end = () => {
      isOver = true;
    };
    operation.then(end, end);
    await this.#expect("The operation has not ended", () => isOver, seconds);
    return operation;
  }

  /** The visible elements that match, for what the verbs do not cover */
  all<Found extends HTMLElement>(selector: string): Found[] {
    return visible<Found>(selector);
  }

  texts(selector: string): string[] {
    return visible(selector).map((element) => textOf(element));
  }

  /** The actions that the router was asked for, the members of a transaction one by one */
  asked(): string[] {
    const pathOf = (member: string | object) => (typeof member === "string" ? [member] : Object.keys(member));
    return this.world.log.entries
      .filter(({ to }) => to === "router")
      .flatMap(({ what, detail }) =>
        what === "/core/Transaction" ? (detail as (string | object)[]).flatMap(pathOf) : [what],
      );
  }

  /** Everything in the web view's storage and the phone's secure store */
  stored(): string {
    return JSON.stringify([{ ...localStorage }, { ...sessionStorage }, [...this.world.phone.secrets]]);
  }

  async #press(selector: string, name: Text): Promise<void> {
    press(await this.#findEnabled(selector, name));
    await this.wait(pause);
  }

  async #find(selector: string, name: Text): Promise<HTMLElement> {
    await this.#expect(`"${name}" is not within reach`, () => findControl(selector, name), patience);
    return findControl(selector, name) as HTMLElement;
  }

  async #findEnabled(selector: string, name: Text): Promise<HTMLElement> {
    const control = await this.#find(selector, name);
    if (!control.matches(":disabled")) return control;
    const isEnabled = () => findControl(selector, name)?.matches(":disabled") === false;
    await this.#expect(`"${name}" is disabled`, isEnabled, patience);
    return findControl(selector, name) as HTMLElement;
  }

  async #expect(failure: string, condition: () => unknown, seconds: number): Promise<void> {
    if (await this.#webView.run(seconds * 1000, condition)) return;
    const errors = this.errors.map((error) => `\nLogged: ${error}`).join("");
    throw new Error(`${failure} after ${seconds} s on ${this.path}.\n${describeScreen()}${errors}`);
  }
}

function asText(part: unknown): string {
  if (typeof part === "string") return part;
  return `${part instanceof Error ? `${part} ` : ""}${JSON.stringify(part)}`;
}
