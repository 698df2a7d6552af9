import { readFileSync } from "node:fs";
import type AxeBuilder from "axe-core";
import type { Page } from "playwright-core";

const axeScript = new URL("../node_modules/axe-core/axe.min.js", import.meta.url);

/** Takes fades and slides to their end. Spinners and progress bars go on. */
export async function animationsEnd(page: Page): Promise<void> {
  await page.waitForFunction(() => {
    const running = document
      .getAnimations()
      .filter(
        ({ playState, effect }) =>
          playState === "running" && Number(effect?.getComputedTiming().endTime) <= 2000,
      );
    for (const animation of running) animation.finish();
    // The end of one may start another.
    return running.length === 0;
  });
}

/** Waits until the browser has drawn: scroll events and observers come with a frame, not with the page's clock. */
export async function nextFrame(page: Page): Promise<void> {
  await page
    // The page's `requestAnimationFrame` runs on its clock; an observer's first report does not.
    .evaluate(
      () =>
        new Promise<void>((resolve) => {
          const observer = new IntersectionObserver(() => resolve(observer.disconnect()));
          observer.observe(document.documentElement);
        }),
    )
    // Fails while the page reloads.
    .catch(() => {});
}

/** Fails with what the accessibility checker finds on the page, or within the selector. */
export async function checkAccess(page: Page, within = "html"): Promise<void> {
  // What still fades in has no contrast yet.
  await animationsEnd(page);
  if (!(await page.evaluate(() => "axe" in window))) {
    // Much quicker than `page.evaluate` for a script of this size.
    const session = await page.context().newCDPSession(page);
    await session.send("Runtime.evaluate", { expression: readFileSync(axeScript, "utf8") });
    await session.detach();
  }
  const found = await page.evaluate(async (include) => {
    const axe = (window as unknown as { axe: typeof AxeBuilder }).axe;
    const { violations } = await axe.run(
      { include: [include], exclude: ["[hidden]"] },
      { resultTypes: ["violations"], preload: false },
    );
    return violations.map(({ id, nodes }) => `${id}: ${nodes.map((node) => node.html).join(" ")}`);
  }, within);
  if (found.length > 0) throw new Error(found.join("\n"));
}
