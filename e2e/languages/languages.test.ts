/*
 * Checks what changes with the language: which text files are loaded, whether any text stays
 * untranslated, and how the app is mirrored in Arabic. Most mirroring checks measure where an
 * element's centre lies, either against the middle of the screen or against another element. The
 * local tap lets animations finish first, so that nothing is measured on its way. Each test starts
 * its own person with the language it needs.
 */
import type { Locator } from "playwright-core";
import { expect, test } from "vitest";
import { madeUpLanguage } from "../../scripts/vite/madeUpLanguage";
import { sharingOf } from "../../simulator/phone/plugins/sharing";
import { animationsEnd } from "../access";
import { type Person, person } from "../person";
import { hostileHome, renameDevices } from "../screens/hostileHome";
import { layoutFaults } from "../screens/layout";
import { untranslated } from "./untranslated";

/**
 * Half of a screen 390 wide. The test that makes the screen narrower does not use it.
 */
const middle = 195;
const find = (user: Person, selector: string) =>
  user.screen.locator(selector).filter({ visible: true }).first();

/**
 * Waits for the app's response and then for running animations, since a position read halfway
 * would be neither the old nor the new one.
 */
async function tap(user: Person, selector: string): Promise<void> {
  await user.tap(find(user, selector));
  await user.wait(1);
  await animationsEnd(user.page);
}

/**
 * An element at x 340 that is 30 wide has its centre at 355, which is right of the middle.
 */
async function centreOf(element: Locator): Promise<number> {
  const { x, width } = (await element.boundingBox()) as DOMRect;
  return x + width / 2;
}

test.each([
  ["en-US", []],
  ["de-DE", ["de-DE"]],
])("in %s the app loads the texts of %j", async (language, loaded) => {
  const user = await person({ signedIn: "local", language });
  const asked: string[] = [];
  // Listens before the restart, so that the files requested at the very start are caught as well.
  user.page.on("request", (request) => asked.push(request.url()));
  await user.restart();
  await user.until(() => user.page.locator(".homescreen.live").count());
  await user.open("vantrel_wireless");
  await user.wait(10);
  // An address ending in de-DE.js yields "de-DE", others yield nothing. A file requested twice
  // would be listed twice and fail the comparison.
  expect(asked.flatMap((url) => /\b([a-z]{2}-[A-Z]{2})\.js/.exec(url)?.[1] ?? [])).toEqual(loaded);
});

test("the menu, dialogs, spinners and messages are translated, and fit a small phone", async () => {
  const user = await person({
    signedIn: "local",
    home: hostileHome(),
    arrange: renameDevices,
    language: madeUpLanguage,
  });
  await user.page.setViewportSize({ width: 320, height: 568 });
  // Faults are gathered along the whole walk and compared once at the end, so one run reports them
  // all.
  const faults = await untranslated(user);
  const step = async (selector: string) => {
    await tap(user, selector);
    faults.push(...(await layoutFaults(user.page)));
  };
  await step(".share");
  await step(".copy");
  await user.wait(5);
  await step(".menu--hamburger");
  await user.back();

  await user.open("vantrel_guest_access");
  await step(".switch");
  await step(".pageHeader .side:last-child button");
  await user.wait(60);

  await user.open("vantrel_router_admin");
  await step(".restart");
  await step(".confirm");
  await user.wait(30);
  expect([...faults, ...(await untranslated(user))]).toEqual([]);
});

test("in Arabic the menu, the slides, arrows and switches are mirrored, and a password is not", async () => {
  const user = await person({ signedIn: "local", home: hostileHome(), language: "ar-SA" });
  const { page, world } = user;
  await tap(user, ".share");
  await tap(user, ".copy");
  // The password is the last word of the copied text and must keep its characters in their usual
  // order.
  expect(sharingOf(world.phone).clipboard.split(" ").at(-1)).toBe(hostileHome().wifi.password);
  await user.wait(5);

  expect(await centreOf(find(user, ".menu--hamburger"))).toBeGreaterThan(middle);
  await tap(user, ".menu--hamburger");
  // With the menu open, the centre of #controller lies beyond the left edge, hence below 0.
  expect(await centreOf(page.locator("#controller"))).toBeLessThan(0);
  await user.back();

  await user.open("vantrel_router_admin");
  await user.until(() => find(user, ".switch:checked").count());
  await animationsEnd(page);
  expect(await centreOf(find(user, ".backButton"))).toBeGreaterThan(middle);
  // Returns the computed transform as numbers: a is the horizontal scale, so -1 means mirrored,
  // and e is the shift, negative towards the left. The optional part reaches pseudo-elements,
  // which a locator cannot select.
  const transformOf = (selector: string, part?: string) =>
    find(user, selector).evaluate(
      (element, part) => new DOMMatrix(getComputedStyle(element, part).transform).toJSON(),
      part,
    );
  expect(await transformOf(".backButton .icon")).toMatchObject({ a: -1 });
  expect((await transformOf(".switch:checked", "::before")).e).toBeLessThan(0);

  // Wraps the page's animate so that the frames of each call are noted before the real one runs.
  // The handle refers to the list inside the page, so reading it later includes what was added
  // after this step.
  const slide = await page.evaluateHandle(() => {
    const starts: unknown[] = [];
    const { animate } = Element.prototype;
    Element.prototype.animate = function (frames, options) {
      starts.push(frames);
      return animate.call(this, frames, options);
    };
    return starts;
  });
  await tap(user, ".timeZone");
  // The first animation after the tap must bring its element in from the left.
  expect(JSON.stringify((await slide.jsonValue())[0])).toMatch(/translateX\(-100%\).*translateX\(0%\)/);
});

test("in Arabic a swipe to the right brings the carousel's next card", async () => {
  const user = await person({ signedIn: "local", scene: ["contentFilter", "bedtime"], language: "ar-SA" });
  const { page } = user;
  await user.open("vantrel_parental_controls");
  await tap(user, ".openRule");
  await user.open("vantrel_parental_controls/setBastionFilters");
  const second = page.locator(".slide").nth(1);
  // The next card waits beyond the left edge, so a drag to the right has to bring it in.
  await user.poll(() => centreOf(second)).toBeLessThan(0);
  await user.wait(1);

  await page.mouse.move(middle, 190);
  await page.mouse.down();
  await page.mouse.move(middle + 60, 190, { steps: 8 });
  await user.wait(0.4);
  await page.mouse.up();
  await user.until(async () => Math.abs((await centreOf(second)) - middle) < 2, 10);
});

test("in Arabic the time axis runs from left to right, and the wheel's buttons change sides", async () => {
  const user = await person({
    signedIn: "cloud",
    scene: "motionQuiet",
    screen: "vantrel_monitoring/historical",
    language: "ar-SA",
  });
  const hours = user.page.locator(".chartHistory text");
  await user.until(() => hours.count());
  await animationsEnd(user.page);
  // Time is not mirrored: the first hour stays left of the last, even though the page around the
  // chart runs the other way.
  expect(await centreOf(hours.first())).toBeLessThan(await centreOf(hours.last()));
  expect(await find(user, ".chartHistory").evaluate((chart) => getComputedStyle(chart).direction)).toBe(
    "ltr",
  );

  await tap(user, ".deviceSelector");
  // The buttons do follow the language, so confirm comes to stand left of cancel.
  expect(await centreOf(find(user, ".confirm"))).toBeLessThan(await centreOf(find(user, ".cancel")));
});
