import AxeBuilder from "axe-core";
import { type Browser, chromium, type Page } from "playwright-core";
import { inject } from "vitest";
import { type ServeOptions, serveHome } from "../simulator/servers";
import type { World } from "../simulator/world";

let browser: Browser | undefined;

/** A second tap on the same button comes no sooner from a finger, and the app takes no notice of one that does. */
const tapPause = 500;

/** Someone with a phone in a simulated home. */
export interface Person {
  page: Page;
  world: World;
  url: string;
  /** What the page logged as errors. */
  errors: string[];
  tap(name: string | RegExp): Promise<void>;
  sees(text: string | RegExp): Promise<void>;
  /** Fails with what the accessibility checker finds on the page, or within the selector. */
  checkAccess(within?: string): Promise<void>;
  leave(): Promise<void>;
}

interface Options extends Partial<ServeOptions> {
  /** Has not touched the phone yet: the app may lead the way. */
  isIdle?: boolean;
}

export async function person({ isIdle = false, ...options }: Options = {}): Promise<Person> {
  browser ??= await chromium.launch({ executablePath: process.env["CHROMIUM"] ?? "/usr/bin/chromium" });
  const home = await serveHome({ dist: inject("dist"), ...options });
  const context = await browser.newContext({
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    isMobile: true,
    locale: "en-US",
  });
  await context.addInitScript((isIdle) => {
    // Else errors end up in the app's own log.
    window.keepLogAsObject = true;
    if (!isIdle) window.addEventListener("load", () => document.dispatchEvent(new Event("pointerdown")));
  }, isIdle);
  const page = await context.newPage();
  const errors: string[] = [];
  page.on("pageerror", (error) => errors.push(error.message));
  page.on("console", (message) => message.type() === "error" && errors.push(message.text()));
  await page.goto(home.url);

  // What the person can reach: neither a screen that slides out nor one beneath a dialog.
  const inReach = page.locator(".page:not([inert], [inert] *), .smartPopup, #menuComponent");

  const taps = new Map<string, number>();

  return {
    page,
    world: home.world,
    url: home.url,
    errors,
    async tap(name) {
      const since = Date.now() - (taps.get(String(name)) ?? 0);
      if (since < tapPause) await page.waitForTimeout(tapPause - since);
      await inReach.getByRole("button", { name }).filter({ visible: true }).first().tap();
      taps.set(String(name), Date.now());
    },
    sees: (text) => inReach.getByText(text).filter({ visible: true }).first().waitFor(),
    async checkAccess(within = "html") {
      // What still fades in has no contrast yet. Spinners and progress bars go on.
      await page.waitForFunction(() =>
        document
          .getAnimations()
          .every(
            ({ playState, effect }) =>
              playState !== "running" || Number(effect?.getComputedTiming().endTime) > 2000,
          ),
      );
      if (!(await page.evaluate(() => "axe" in window))) await page.evaluate(AxeBuilder.source);
      const found = await page.evaluate(async (include) => {
        const axe = (window as unknown as { axe: typeof AxeBuilder }).axe;
        const { violations } = await axe.run({ include: [include], exclude: ["[hidden]"] });
        return violations.map(({ id, nodes }) => `${id}: ${nodes.map((node) => node.html).join(" ")}`);
      }, within);
      if (found.length > 0) throw new Error(found.join("\n"));
    },
    async leave() {
      await context.close();
      await home.stop();
    },
  };
}
