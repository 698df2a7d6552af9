import { setTimeout as sleep } from "node:timers/promises";
import type { Page, Request } from "playwright-core";
import type { ServedHome } from "../simulator/servers";

/**
 * The page's clock and the home's, put forward together. Between two steps everything that is really under way
 * arrives, so a busy machine causes no timeout that a quiet one would not.
 */
export class Clocks {
  readonly #page: Page;
  readonly #home: ServedHome;
  readonly #loading = new Set<Request>();
  /** The calls that the page had made to the phone at the last look */
  #calls = 0;

  constructor(page: Page, home: ServedHome) {
    this.#page = page;
    this.#home = home;
    page.on("request", (request) => request.url().includes("/assets/") && this.#loading.add(request));
    page.on("requestfinished", (request) => this.#loading.delete(request));
    page.on("requestfailed", (request) => this.#loading.delete(request));
    page.on("framenavigated", () => this.#loading.clear());
  }

  /** Lets time pass in steps, until it is up or `isDone`. Returns whether it ended by `isDone`. */
  async run(milliseconds: number, isDone: () => unknown = () => false, step = 1000): Promise<boolean> {
    for (let left = milliseconds; ; left -= step) {
      await this.settle();
      if (await isDone()) return true;
      if (left <= 0) return false;
      // The home goes first: a request for which the app has waited must not arrive too early.
      this.#home.world.clock.advance(Math.min(left, step));
      await this.#page.clock.runFor(Math.min(left, step));
    }
  }

  /** As for a phone that has slept: each of the page's timers runs at most once. */
  async jump(milliseconds: number): Promise<void> {
    await this.settle();
    this.#home.world.clock.advance(milliseconds);
    await this.#page.clock.fastForward(milliseconds);
    await this.settle();
  }

  /** Waits until app and home have nothing more to say to each other without time passing. */
  async settle(): Promise<void> {
    const isBusy = () => this.#loading.size > 0 || this.#home.isInTransit();
    // An app that never stops talking must not stop the clock.
    for (let round = 0; round < 50; round++) {
      while (isBusy()) await sleep(2);
      const before = this.#calls;
      // Fails while the page reloads; the next round asks the new page.
      const calls = await this.#page.evaluate(() => window.pingPhone?.()).catch(() => undefined);
      this.#calls = calls ?? -1;
      if (calls === before + 1 && !isBusy()) return;
    }
  }
}
