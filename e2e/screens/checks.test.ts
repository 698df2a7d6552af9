/*
 * Tests the screen checks themselves: each planted case replaces the content of one open screen,
 * then the layout and content checks run and their joined findings must match the case's pattern.
 * The first case is sound and must yield nothing.
 */
import { expect, test } from "vitest";
import { animationsEnd } from "../access";
import { person } from "../person";
import { contentFaults } from "./content";
import { tag } from "./hostileHome";
import { layoutFaults } from "./layout";

const small = { width: 320, height: 568 };
const sentence = "A sentence that is long enough to need two lines on any phone at all.";

/** The styles and texts of the elements that replace a screen's content, and what must be found */
const planted: [elements: [name: string, style: string, text: string][], finding: RegExp][] = [
  [[["p", "", sentence]], /^$/],
  [[["p", "height: 20px; overflow: hidden", sentence]], /^cut off by p/],
  [[["p", "white-space: nowrap; overflow: hidden; text-overflow: ellipsis", sentence]], /^cut off by p/],
  [[["p", "width: 500px; overflow: auto; white-space: pre", sentence.repeat(2)]], /scrolls sideways/],
  [
    [
      ["p", "height: 0; margin: 0", sentence],
      ["p", "margin: 0", sentence],
    ],
    /^overlaps p/,
  ],
  [[[tag, "", "Office"]], /^a name became markup/],
  [[["p", "", "Channel undefined"]], /^shows "undefined"/],
  [[], /^shows nothing/],
];

test("the checks find planted faults, and none on a sound screen", async () => {
  const { page } = await person({ signedIn: "local", screen: "vantrel_guest_access/helpInfo" });
  await page.setViewportSize(small);
  await animationsEnd(page);
  for (const [elements, finding] of planted) {
    await page.locator(".page:not([hidden], [inert]) .content").evaluate((content, elements) => {
      // Assigning a string to `style` sets the element's whole inline style.
      const make = ([name, style, textContent]: (typeof elements)[number]) =>
        Object.assign(document.createElement(name), { style, textContent });
      // Replacing clears the previous case, so faults do not add up. The last case has no elements
      // and leaves the content empty.
      content.replaceChildren(...elements.map(make));
    }, elements);
    // Layout findings come first, and without the m flag `^` matches only at the very start:
    // `/^shows nothing/` therefore also demands that the layout has no fault, and `/^$/` that
    // there is no finding at all.
    expect([...(await layoutFaults(page)), ...(await contentFaults(page))].join("\n")).toMatch(finding);
  }
});
