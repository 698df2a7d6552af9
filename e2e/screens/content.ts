import type { Page } from "playwright-core";
import { brokenText } from "../../testing/user";

/** A screen that is empty, could not read its data or shows a missing value would pass every other check. */
export async function contentFaults(page: Page): Promise<string[]> {
  const { text, hasContent, hasFailed } = await page.evaluate(() => {
    const shown = (selector: string) =>
      [...document.querySelectorAll(`.page:not([hidden]) ${selector}`)].filter((element) =>
        element.checkVisibility({ opacityProperty: true, visibilityProperty: true }),
      );
    return {
      // biome-ignore lint/performance/useDomNodeTextContent: only what is shown counts
      text: document.body.innerText,
      hasContent: shown(":not(.pageHeader, .pageHeader *)").some(
        (element) =>
          element.matches("img, svg, input, .spinner") ||
          [...element.childNodes].some((node) => node instanceof Text && node.data.trim()),
      ),
      hasFailed: shown(":is(.readAgain, [role=alert] > .failMsg)").length > 0,
    };
  });
  const broken = brokenText.exec(text)?.[0];
  return [
    !hasContent && "shows nothing",
    hasFailed && "shows a failure",
    broken && `shows "${broken}"`,
  ].filter((fault) => typeof fault === "string");
}
