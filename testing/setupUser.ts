import type { World } from "../simulator/world";
import type { SetupContext } from "../src/shared/machines/setup/context";
import type { StartOptions } from "./arrange";
import { describeScreen } from "./screen";
import { type App, startApp } from "./startApp";
import { type Answer, answer, usualAnswers } from "./throughSetup";
import type { Text } from "./user";

/** By the screen's name. On a screen without an answer the user waits. */
type Answers = Record<string, Answer | undefined>;

export const withoutAccount: Answers = { signUp: "Log in", login: "Skip for now" };

export const screenName = (path: string) => path.replace(/^vantrel_nodes_setup\/(\w+).*/, "$1");

/** Seconds that the user looks at a screen before answering it */
const readingTime = 2;

/** Somebody who answers whichever screen of setup comes next, in process: for roads that fork or go wrong. */
export class SetupUser {
  readonly app: App;
  readonly answers: Answers;
  /** The screens that were shown, in their order */
  readonly screens: string[] = [];

  constructor(app: App, answers: Answers) {
    this.app = app;
    this.answers = { ...usualAnswers, ...answers };
    app.world.phone.events.on("screen", (path) => void this.screens.push(screenName(path)));
  }

  get world(): World {
    return this.app.world;
  }

  /** The router of the first new node */
  get parent() {
    return (this.world.newNodes[0] as World["newNodes"][number]).router;
  }

  get screen(): string {
    return screenName(this.app.path);
  }

  async context(): Promise<SetupContext> {
    return (await import("../src/shared/machines/setupMachine")).setupMachine.context;
  }

  /** `step` is a machine's id and a state: "setupMachine:success". */
  hasEntered(step: string): boolean {
    return this.app.log.includes(`loading view:${step}`) || this.app.log.includes(`no view for ${step}`);
  }

  startFromMenu(...choices: Text[]): Promise<void> {
    return answer(this.app, ["Menu", "Set Up a New Product", ...choices]);
  }

  /** Taps the control that sends this event. */
  async press(event: string): Promise<void> {
    const control = () => this.app.all(`[data-event=${event}], [data-link=${event}] > [role=button]`)[0];
    await this.app.until(control, 5);
    control()?.click();
    await this.app.wait(1);
  }

  /** Closes the app and opens it again. */
  async reopen(): Promise<void> {
    sessionStorage.clear();
    await this.app.restart();
    await this.app.wait(5);
  }

  /** Answers screens until the goal is reached: a screen's name, or a condition. */
  async goTo(goal: string | (() => unknown)): Promise<void> {
    const isThere = typeof goal === "string" ? () => this.screen === goal : goal;
    for (let steps = 0; steps < 80; steps++) {
      let shown = { screen: "", since: 0 };
      const isRead = () => {
        const screen = this.#due() ? this.screen : "";
        if (screen !== shown.screen) shown = { screen, since: Date.now() };
        return screen && Date.now() - shown.since >= readingTime * 1000;
      };
      await this.app
        .until(() => isThere() || isRead(), 900)
        .catch((cause) => {
          throw new Error(`Setup stands still on ${this.screen}: ${this.#history()}`, { cause });
        });
      if (isThere()) return;
      await answer(this.app, this.answers[this.screen] as Answer);
    }
    throw new Error(`Setup goes in circles: ${this.#history()}\n${describeScreen()}`);
  }

  /** To the restart at the end of setup, and on to the dashboard. */
  async finish(): Promise<void> {
    const { restarts } = this.app;
    await this.goTo(() => this.app.restarts > restarts);
    await this.app.until(() => document.querySelector(".homescreen.live"));
  }

  #due(): boolean {
    return this.answers[this.screen] !== undefined && !this.#isWaiting();
  }

  #isWaiting(): boolean {
    const { app } = this;
    return (
      app.all("dialog, [aria-modal], [aria-busy=true]").length > 0 || app.all(".page button").length === 0
    );
  }

  #history(): string {
    const states = this.app.log.flatMap(
      (line) => /^(?:loading view:|no view for )(.*)/.exec(line)?.[1] ?? [],
    );
    return [...states.slice(-25), ...this.app.errors].join("\n");
  }
}

export async function startSetup({
  answers = {},
  ...options
}: StartOptions & { answers?: Answers } = {}): Promise<SetupUser> {
  return new SetupUser(await startApp({ scene: "newHomePluggedIn", ...options }), answers);
}
