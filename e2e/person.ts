import AxeBuilder from "axe-core";
import { type Browser, chromium, type Page } from "playwright-core";
import { serveHome } from "../simulator/servers";
import type { World } from "../simulator/world";

let browser: Browser | undefined;

/** Someone with a phone in a simulated home. */
export interface Person {
  page: Page;
  world: World;
  url: string;
  /** What the page logged as errors. */
  errors: string[];
  tap(name: string | RegExp): Promise<void>;
  sees(text: string | RegExp): Promise<void>;
  /** Fails with what the accessibility checker finds. */
  checkAccess(): Promise<void>;
  leave(): Promise<void>;
}

export async function person(options: Parameters<typeof serveHome>[0] | object = {}): Promise<Person> {
  browser ??= await chromium.launch({ executablePath: process.env["CHROMIUM"] ?? "/usr/bin/chromium" });
  const home = await serveHome({ dist: "dist-journeys", ...options });
  const context = await browser.newContext({
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    isMobile: true,
    locale: "en-US",
  });
  // Else errors end up in the app's own log.
  await context.addInitScript(() => {
    window.keepLogAsObject = true;
  });
  const page = await context.newPage();
  const errors: string[] = [];
  page.on("pageerror", (error) => errors.push(error.message));
  page.on("console", (message) => message.type() === "error" && errors.push(message.text()));
  await page.goto(home.url);

  // What the person can reach: neither a screen that slides out nor one beneath a dialog.
  const inReach = page.locator(".page:not([inert]), .smartPopup, #menuComponent");

  return {
    page,
    world: home.world,
    url: home.url,
    errors,
    tap: (name) => inReach.getByRole("button", { name }).filter({ visible: true }).first().tap(),
    sees: (text) => inReach.getByText(text).filter({ visible: true }).first().waitFor(),
    async checkAccess() {
      await page.evaluate(AxeBuilder.source);
      const found = await page.evaluate(async () => {
        const axe = (window as unknown as { axe: typeof AxeBuilder }).axe;
        const { violations } = await axe.run({ exclude: ["[hidden]"] });
        return violations.map(({ id, nodes }) => `${id}: ${nodes.map((node) => node.html).join(" ")}`);
      });
      if (found.length > 0) throw new Error(found.join("\n"));
    },
    async leave() {
      await context.close();
      await home.stop();
    },
  };
}
