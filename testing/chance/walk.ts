import { onTestFinished, vi } from "vitest";
import type { UserCredentials } from "../../src/extensions/connectivity/credentials";
import { controls, describeScreen, fill, namesOf, press, withinReach } from "../screen";
import { SetupUser, screenName } from "../setupUser";
import { type App, startApp } from "../startApp";
import { type Answer, answer, usualAnswers } from "../throughSetup";
import { Checks, isWithHost } from "./checks";
import { Dice } from "./dice";
import { type Start, startOf } from "./starts";
import { Troubles } from "./troubles";
import { textFor } from "./typing";

/** A release has no tools for developers. */
const tools = "nav.tools *, [data-path=vantrel_debug]";
const enabled = (selector: string) =>
  withinReach(selector).filter((control) => !control.matches(`:disabled, ${tools}`));
const tappable = () => enabled(`${controls.button}, ${controls.switch}`);
const fields = () =>
  enabled(controls.field).filter((field) => !field.matches("[readonly]")) as HTMLInputElement[];
const labelOf = (control: HTMLElement) => namesOf(control)[0]?.slice(0, 60) ?? control.className;

/** Screens that need no way back */
const roots = /^vantrel_(homescreen|login)$/;

/** Starts the app for a walk. Without `start`, the seed also chooses the phone, the home and the first screen. */
export async function startWalk(seed: number, start?: Start): Promise<Walk> {
  const dice = new Dice(seed);
  const { random } = Math;
  const appDice = new Dice(-seed);
  Math.random = () => appDice.next();
  onTestFinished(() => {
    Math.random = random;
  });
  // jsdom lays nothing out, so nothing ever scrolls into view.
  vi.stubGlobal(
    "IntersectionObserver",
    class {
      observe() {}
      disconnect() {}
    },
  );
  const { setupScreen, ...options } = start ?? startOf(dice);
  const app = await startApp(options);
  if (setupScreen) await new SetupUser(app, {}).goTo(setupScreen);
  return new Walk(app, dice, `Seed ${seed}: ${JSON.stringify({ ...options, setupScreen })}`);
}

/** Somebody who taps, types and waits at random, in a home where things go wrong at random. */
export class Walk {
  readonly app: App;
  /** The view paths that were shown */
  readonly screens = new Set<string>();
  readonly #dice: Dice;
  readonly #checks: Checks;
  readonly #troubles: Troubles;
  readonly #story: string[];
  /** How often each control of each screen was tapped */
  readonly #taps = new Map<string, number>();
  /** With these the user signs in again on the iPhone's own screens. */
  readonly #hostCredentials: UserCredentials | undefined;
  #isClosed = false;

  constructor(app: App, dice: Dice, title: string) {
    this.app = app;
    this.#dice = dice;
    this.#story = [title];
    this.#hostCredentials = app.world.phone.host.credentials;
    this.#checks = new Checks(app);
    this.#troubles = new Troubles(app.world, dice);
    app.world.phone.events.on("screen", (path) => void this.screens.add(path));
    app.world.phone.events.on("closed", () => {
      this.#isClosed = true;
    });
  }

  /** Fails with the seed and every step taken. */
  async go(steps: number): Promise<void> {
    try {
      await this.#checks.afterStep();
      for (let step = 0; step < steps; step++) {
        if (this.#isLockedOut) return;
        await this.#take(this.#chooseStep());
      }
      await this.#take(() => this.#rest());
      await this.#leaveScreen();
    } catch (cause) {
      const finding = `${cause instanceof Error ? cause.message : cause} (on ${this.app.path})`;
      throw new Error([finding, ...this.#story, describeScreen()].join("\n"), { cause });
    }
  }

  /** The user has closed the account, with which the iPhone's host would sign in again. */
  get #isLockedOut(): boolean {
    const username = this.#hostCredentials?.username;
    return username !== undefined && !this.app.world.cloud.accounts.has(username);
  }

  async #take(step: () => unknown): Promise<void> {
    await step();
    await this.#checks.wait(this.#dice.pick([0.02, 0.05, 0.2, 0.6, 0.6, 2, 4]));
    // While a screen slides it takes no taps, but the back key works.
    const isSliding = () => document.querySelector("div.blocker") !== null;
    if (isSliding() && !this.app.world.phone.hasHost && this.#dice.chance(0.2)) this.#back();
    if (isSliding()) await this.#checks.wait(0.4);
    if (!this.#isClosed) await this.#checks.afterStep();
  }

  #chooseStep(): () => unknown {
    const { phone } = this.app.world;
    if (this.#isClosed || isWithHost(this.app)) return () => this.#reopen();
    if (phone.browser) return () => this.#do("comes back to the app", () => phone.closeBrowser());
    const [buttons, inputs] = [tappable(), fields()];
    const canTap = buttons.length > 0;
    const usual = (usualAnswers as Record<string, Answer>)[screenName(this.app.path)];
    const isInSetup = this.app.path.startsWith("vantrel_nodes_setup");
    const steps: [weight: number, step: () => unknown][] = [
      [canTap ? 70 : 0, () => this.#tap(buttons)],
      [Math.min(inputs.length * 20, 50), () => this.#type(inputs)],
      [usual && isInSetup ? 120 : 0, () => this.#followSetup(usual as Answer)],
      [phone.hasHost ? 0 : 5, () => this.#back()],
      [canTap ? 3 : 30, () => this.#wait()],
      [canTap ? 2 : 10, () => this.#rest()],
      [2, () => this.#putAway()],
      [1, () => this.#reopen()],
      [4, () => this.#note(this.#troubles.loseRequest())],
      [1.5, () => this.#note(this.#troubles.beginOutage())],
    ];
    return this.#dice.pick(steps, ([weight]) => weight)[1];
  }

  /** Prefers what has not been tried, and goes on rather than back. */
  #tap(all: HTMLElement[]): void {
    const { path } = this.app;
    const tapsOn = (label: string) => this.#taps.get(`${path} ${label}`) ?? 0;
    const control = this.#dice.pick(all, (control) => {
      const label = labelOf(control);
      if (/^(Save|Next|Done|Yes|Log in|Menu)$/.test(label)) return 1;
      const appeal = /^(Back|Cancel|Log out)$/i.test(label) ? 0.1 : 1;
      // The rows of a long list are much alike.
      const alike = all.filter(({ className }) => className === control.className).length;
      return appeal / Math.sqrt(alike) / (1 + tapsOn(label)) ** 2;
    });
    const label = labelOf(control);
    this.#taps.set(`${path} ${label}`, tapsOn(label) + 1);
    this.#checks.noteTap(control);
    this.#do(`taps "${label}"`, () => press(control));
  }

  #type(inputs: HTMLInputElement[]): void {
    const field = this.#dice.pick(inputs, ({ value }) => (value ? 1 : 4));
    const text = textFor(field, this.app.world, this.#dice);
    this.#checks.noteTap(field);
    this.#do(`types ${JSON.stringify(text.slice(0, 30))} into "${labelOf(field)}"`, () => fill(field, text));
  }

  #back(): void {
    this.#do("presses the back key", () => this.app.world.phone.pressBack());
  }

  async #followSetup(usual: Answer): Promise<void> {
    this.#note("does what setup asks");
    this.#checks.allowWrites();
    await answer(this.app, usual).catch((error) => {
      // A dialog may cover the screen, or the screen may offer something else this time.
      if (!/ after \d+ s on /.test(String(error))) throw error;
    });
  }

  #wait(): Promise<void> {
    const seconds = this.#dice.pick([5, 15, 70]);
    this.#note(`waits ${seconds} s`);
    return this.#checks.wait(seconds);
  }

  async #putAway(): Promise<void> {
    const { phone } = this.app.world;
    const seconds = this.#dice.pick([1, 20, 400]);
    this.#do(`puts the app away for ${seconds} s`, () => phone.pause());
    await this.#checks.wait(seconds);
    phone.resume();
  }

  #reopen(): Promise<void> {
    this.#note("opens the app anew");
    this.#isClosed = false;
    this.app.world.phone.host.credentials ??= this.#hostCredentials;
    sessionStorage.clear();
    return this.app.restart();
  }

  async #rest(): Promise<void> {
    this.#do("waits for the app, and all trouble ends", () => this.#troubles.end());
    this.app.world.phone.closeBrowser();
    if (this.#isClosed) await this.#reopen();
    await this.#checks.comesToRest();
  }

  /** Some tap, or the back key, must lead off the screen on which the walk has ended. */
  async #leaveScreen(): Promise<void> {
    const { path, world } = this.app;
    let hasLeft = roots.test(path);
    world.phone.events.once("screen", () => {
      hasLeft = true;
    });
    for (let tries = 0; !hasLeft && this.app.path === path && !this.#isClosed; tries++) {
      if (tries === 60) throw new Error("The screen is stuck: nothing leads away from it");
      const [way] = tappable().filter((control) => /^(Back|Cancel|Close)$/.test(labelOf(control)));
      // The second of two taps may accept what the first has asked, such as a log-out.
      if (tries % 3 > 0 && tappable().length > 0) await this.#take(() => this.#tap(tappable()));
      else if (way) await this.#take(() => this.#do(`taps "${labelOf(way)}"`, () => press(way)));
      else if (!world.phone.hasHost) await this.#take(() => this.#back());
      await this.#take(() => this.#rest());
    }
  }

  #do(what: string, action: () => void): void {
    this.#note(what);
    action();
  }

  #note(what: string): void {
    this.#story.push(`${new Date().toISOString().slice(11, 21)} ${this.app.path}: ${what}`);
  }
}
