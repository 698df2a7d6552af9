import { afterEach, expect, test } from "vitest";
import { type Person, person } from "./person";

let developer: Person;
afterEach(() => developer.leave());

/** What reaches over the screen's edge, or scrolls sideways. */
const outside = () =>
  developer.page.evaluate(() =>
    [...document.querySelectorAll<HTMLElement>(".page:not([hidden]) *, dialog *")]
      .filter((element) => {
        const { left, right, width } = element.getBoundingClientRect();
        const isCut = element.closest(".spinner, .progressBar, .progress-bar, .unseen") !== null;
        return width > 0 && !isCut && (left < -1 || right > window.innerWidth + 1);
      })
      .map((element) => element.outerHTML.slice(0, 100)),
  );

const hardships = ["Right to left", "Texts 40 % longer", "Hostile names"];

test.each([
  [390, 844, []],
  [320, 568, hardships],
])(
  "at %i × %i with %j every part keeps its place, and every dialog can be read and left",
  async (width, height, chosen) => {
    developer = await person();
    const { page } = developer;
    await page.setViewportSize({ width, height });
    await developer.tap("Parts of the screens");
    await developer.sees("Right to left");
    for (const hardship of chosen) {
      const isOn = page.getByRole("switch").nth(hardships.indexOf(hardship));
      await isOn.check();
    }
    await developer.checkAccess();
    expect(await outside()).toEqual([]);

    const openers = page.locator("[data-open]");
    for (const name of await openers.evaluateAll((all) =>
      all.map((each) => (each as HTMLElement).dataset["open"]),
    )) {
      await page.locator(`[data-open="${name}"]`).tap();
      const dialog = page.locator("dialog.showing");
      const herald = page.locator(".dashboardHerald");
      await dialog.or(herald).first().waitFor();
      // Until it has arrived.
      await page.waitForTimeout(500);
      expect(await outside(), name).toEqual([]);
      await developer.checkAccess();
      if ((await dialog.count()) === 0) continue;
      // The others close by themselves.
      const answer = dialog.locator(".cancel, .confirm").last();
      if ((await answer.count()) > 0) await answer.tap();
      await dialog.waitFor({ state: "detached" });
    }
    expect(developer.errors).toEqual([]);
  },
  180_000,
);
