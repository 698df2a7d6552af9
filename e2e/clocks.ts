import { setTimeout as sleep } from "node:timers/promises";
import type { Page, Request } from "playwright-core";
import type { ServedHome } from "../simulator/servers";

const isFile = (request: Request) => request.isNavigationRequest() || /\/assets\/|\.js$/.test(request.url());

/**
 * The page's clock and the home's, put forward together. Between two steps everything that is really under way
 * arrives, so a busy machine causes no timeout that a quiet one would not.
 */
export class Clocks {
  readonly #page: Page;
  readonly #home: ServedHome;
  readonly #loading = new Set<Request>();
  /** A file has arrived since the last look at the page. */
  #hasLoaded = false;

  constructor(page: Page, home: ServedHome) {
    this.#page = page;
    this.#home = home;
    page.on("request", (request) => isFile(request) && this.#loading.add(request));
    page.on("requestfinished", (request) => {
      if (this.#loading.delete(request)) this.#hasLoaded = true;
    });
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
      // A ping costs a round trip, so the first look goes without. After a load it gives the new code time to run.
      const pings = round > 0 || this.#hasLoaded;
      this.#hasLoaded = false;
      const traffic = await this.#page
        .evaluate(async (pings) => {
          if (pings) await window.pingPhone?.();
          return window.phoneTraffic?.();
        }, pings)
        // Fails while the page reloads; the next round asks the new page.
        .catch(() => undefined);
      if (traffic && this.#home.hasDelivered(traffic) && !this.#hasLoaded && !isBusy()) return;
    }
  }
}
