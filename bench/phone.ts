import { readFileSync } from "node:fs";
import { gzipSync } from "node:zlib";
import { type Browser, type CDPSession, chromium, type Locator, type Page } from "playwright-core";
import { type ServedHome, type ServeOptions, serveHome } from "../simulator/servers";

const slowdown = 4;
let browser: Browser | undefined;

/** What a phone keeps when the app closes: the web view's storage and the key store. */
export interface Memory {
  storage: { name: string; value: string }[];
  secrets: ReadonlyMap<string, string>;
}

/** A slow phone that has just been taken out of the pocket: nothing cached, nothing running. */
export interface SlowPhone {
  page: Page;
  home: ServedHome;
  cdp: CDPSession;
  /** Opens the app, or an empty page, and tells after how many milliseconds the selector was there to use. */
  open(selector: string, path?: string): Promise<number>;
  /** Kilobytes of script that the page has loaded, compressed. */
  script(): number;
  /** Milliseconds by which tasks went past 50 ms, added up since the page was opened. */
  blocked(): Promise<number>;
  /** The longest task since the last call. */
  longestTask(): Promise<number>;
  /** A button of the screen that is shown, found by the name that a screen reader gives it. */
  button(name: string | RegExp): Locator;
  /** Taps, waits some milliseconds, and returns the longest task that the tap caused. */
  tap(target: Locator, wait?: number): Promise<number>;
  /** Megabytes after a garbage collection. */
  heap(): Promise<number>;
  memory(): Promise<Memory>;
  away(): Promise<void>;
}

export interface PhoneOptions extends Partial<ServeOptions> {
  remembers?: Memory;
  /** The phone's language */
  locale?: string;
}

/** Runs in the page before everything else. */
const watch = (selector: string) => {
  let tell = (_time: number) => {};
  const usable = new Promise<number>((resolve) => {
    tell = resolve;
  });
  const seen = { usable, tasks: [] as number[] };
  Object.assign(window, { seen });
  new PerformanceObserver((list) => {
    for (const { duration } of list.getEntries()) seen.tasks.push(duration);
  }).observe({ entryTypes: ["longtask"] });
  // Asks for no frame of its own, which a slow phone would have to draw meanwhile.
  const changes = new MutationObserver(() => {
    if (!document.querySelector(selector)) return;
    changes.disconnect();
    requestAnimationFrame(() => tell(performance.now()));
  });
  changes.observe(document, { subtree: true, childList: true, attributes: true });
  // Somebody holds the phone: the app leads nowhere by itself.
  window.addEventListener("load", () => document.dispatchEvent(new Event("pointerdown")));
};

type Seen = { seen: { tasks: number[] } };

export async function slowPhone({
  remembers,
  locale = "en-US",
  dist = "dist-journeys",
  ...options
}: PhoneOptions = {}): Promise<SlowPhone> {
  browser ??= await chromium.launch({
    executablePath: process.env["CHROMIUM"] ?? "/usr/bin/chromium",
    // Else the first request of a script that is watched makes the browser read that script all over again.
    args: ["--js-flags=--no-enable-lazy-source-positions"],
  });
  const home = await serveHome({ dist, ...options });
  const { secrets } = home.world.phone;
  for (const [key, value] of remembers?.secrets ?? []) secrets.set(key, value);
  const { origin } = new URL(home.url);
  const context = await browser.newContext({
    storageState: { cookies: [], origins: [{ origin, localStorage: remembers?.storage ?? [] }] },
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    isMobile: true,
    locale,
  });
  const page = await context.newPage();
  const cdp = await context.newCDPSession(page);
  await cdp.send("Emulation.setCPUThrottlingRate", { rate: slowdown });
  const scripts: string[] = [];
  page.on("response", (response) => {
    const { pathname } = new URL(response.url());
    if (pathname.endsWith(".js") && !pathname.startsWith("/__home")) scripts.push(pathname);
  });
  // From the disk: asking the browser for a body keeps the measured page's own thread busy.
  const sizeOf = (path: string) => gzipSync(readFileSync(dist + path)).length / 1024;

  const longestTask = () =>
    page.evaluate(() => Math.max(0, ...(window as unknown as Seen).seen.tasks.splice(0)));

  return {
    page,
    home,
    cdp,
    async open(selector, path = "") {
      await page.addInitScript(watch, selector);
      await page.goto(home.url + path, { waitUntil: "commit" });
      // Asked without the helper script that Playwright would load into the page meanwhile.
      const { result } = await cdp.send("Runtime.evaluate", {
        expression: "seen.usable",
        awaitPromise: true,
      });
      return result.value;
    },
    script: () => scripts.reduce((sum, path) => sum + sizeOf(path), 0),
    blocked: () =>
      page.evaluate(() =>
        (window as unknown as Seen).seen.tasks.reduce((sum, task) => sum + Math.max(0, task - 50), 0),
      ),
    longestTask,
    button: (name) => page.locator(".page:not([inert])").getByRole("button", { name }),
    async tap(target, wait = 4000) {
      await target.scrollIntoViewIfNeeded();
      const { x, y, width, height } = (await target.boundingBox()) as DOMRect;
      // The search for the element does not count.
      await page.waitForTimeout(500);
      await longestTask();
      await page.touchscreen.tap(x + width / 2, y + height / 2);
      await page.waitForTimeout(wait);
      return longestTask();
    },
    async heap() {
      await cdp.send("HeapProfiler.collectGarbage");
      return (await cdp.send("Runtime.getHeapUsage")).usedSize / 1024 / 1024;
    },
    async memory() {
      const { origins } = await context.storageState();
      return { storage: origins[0]?.localStorage ?? [], secrets: new Map(secrets) };
    },
    async away() {
      await context.close();
      await home.stop();
    },
  };
}

export async function putAwayPhones(): Promise<void> {
  await browser?.close();
  browser = undefined;
}

export const median = (values: readonly number[]): number => {
  const sorted = [...values].sort((a, b) => a - b);
  return sorted[Math.floor(sorted.length / 2)] ?? Number.NaN;
};
