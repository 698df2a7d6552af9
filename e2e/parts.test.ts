/*
 * Opens the page of parts and checks that its forms and dialogs keep their place on two screen
 * sizes, the smaller one under all hardships at once. The measuring in misplaced runs in the
 * browser and returns the start of each faulty element's markup, so an empty list means success.
 * The wheel has a test of its own, with finger, keys and a phone held sideways.
 */
import { expect, test } from "vitest";
import { type Person, person } from "./person";

let developer: Person;

/** What reaches over the screen's edge, and words that reach over the edge of what holds them. */
const misplaced = () =>
  developer.page.evaluate(() =>
    [...document.querySelectorAll<HTMLElement>(".page:not([hidden], [inert]) *, dialog *")]
      .filter((element) => {
        const { left, right, width } = element.getBoundingClientRect();
        // Elements without width are not drawn, and the parts named here may reach over an edge.
        if (width === 0 || element.closest(".spinner, .progressBar, .progress-bar, .masked, svg"))
          return false;
        // One pixel of tolerance absorbs rounding: on a screen 320 wide, a right edge at 321
        // passes and one at 321.5 does not.
        const isOutside = left < -1 || right > window.innerWidth + 1;
        // Looks only at the element's own text nodes, so that a container is not blamed for words
        // that a child holds.
        const hasWords = [...element.childNodes].some((node) => node instanceof Text && node.data.trim());
        const isTooFull = element.clientWidth > 0 && element.scrollWidth > element.clientWidth + 1;
        // Too much content counts only where it is drawn over the edge. An element that clips or
        // scrolls may hold more than it shows.
        return isOutside || (hasWords && isTooFull && getComputedStyle(element).overflowX === "visible");
      })
      .map((element) => element.outerHTML.slice(0, 100)),
  );

/**
 * Has to keep the order of the switches on the page, as the index in this list picks the switch.
 */
const hardships = ["Right to left", "Texts 40 % longer", "Hostile names"];

test.each([
  [390, 844, []],
  [320, 568, hardships],
])(
  "at %i × %i with %j every part keeps its place, and every dialog can be read and left",
  async (width, height, chosen) => {
    developer = await person({ screen: "vantrel_parts" });
    const { page } = developer;
    await page.setViewportSize({ width, height });
    // Keeps animations from moving parts while they are measured.
    await page.emulateMedia({ reducedMotion: "reduce" });
    await developer.sees("Right to left");
    for (const hardship of chosen) {
      const isOn = page.getByRole("switch").nth(hardships.indexOf(hardship));
      await isOn.check();
    }

    const look = async (name: string, within?: string) => {
      await developer.checkAccess(within);
      expect(await misplaced(), name).toEqual([]);
    };
    await look("the parts");

    const form = ".formParts:not([inert])";
    for (const view of ["form", "openForm"]) {
      await developer.tap(page.locator(`.partsPage .navigate[data-view="vantrel_parts/${view}"]`).last());
      await developer.sees(page.locator(form));
      await developer.wait(1);
      await look(view, form);
      if (view === "openForm") {
        // Emptied fields make the form refuse to save, which brings up the error messages to be
        // measured.
        for (const field of await page.locator(`${form} :is(input, textarea)`).all()) await field.fill("");
        await developer.wait(1);
        await developer.tap(page.locator(`${form} .save`));
        await developer.sees(page.locator(`${form} .invalid`).first());
        await look("errors", form);
        await developer.tap(page.locator(`${form} .cancel`));
      }
      await developer.wait(1);
      await developer.tap(page.locator(`${form} .backButton`));
      await developer.wait(1);
    }

    const openers = page.locator("[data-open]");
    // The names are read before the first dialog opens, and each opener is then looked up again by
    // its name.
    for (const name of await openers.evaluateAll((all) =>
      all.map((each) => (each as HTMLElement).dataset["open"]),
    )) {
      const opened = page.locator("dialog.showing, .dashboardHerald");
      // Sends the event straight to the opener, without the scrolling and the check for covering
      // elements that a real click would bring.
      await page.locator(`[data-open="${name}"]`).dispatchEvent("click");
      await developer.sees(opened);
      await look(`${name}`, "dialog.showing, .dashboardHerald");
      // With a button in focus from the start, the Enter key could answer a dialog that nobody has
      // read.
      expect(await opened.locator("button:focus").count(), `${name} has chosen a button`).toBe(0);
      const answer = opened.locator(".cancel, .confirm").last();
      if ((await answer.count()) > 0) await developer.tap(answer);
      // The others close by themselves.
      await developer.wait(3);
      // The next part may open only when no dialog is left, or the locator could match two.
      await developer.poll(() => page.locator("dialog").count()).toBe(0);
    }
    expect(developer.errors).toEqual([]);
  },
);

test("the wheel follows a finger and the arrow keys, loops, and never rests on a disabled entry", async () => {
  developer = await person({ screen: "vantrel_parts" });
  const { page } = developer;
  await page.locator('[data-open="Wheel"]').dispatchEvent("click");
  await developer.checkAccess("dialog.showing");
  const { y, height } = (await page.locator(".wheel").boundingBox()) as DOMRect;
  const middle = y + height / 2;

  // The chosen entry has to carry the label and also come to lie within two pixels of the wheel's
  // middle. Both are polled, as the wheel may still be moving.
  const restsOn = async (label: string) => {
    const chosen = page.locator(".wheelEntry:has(:checked)");
    await developer.poll(() => chosen.innerText()).toBe(label);
    const distance = async () => {
      const box = (await chosen.boundingBox()) as DOMRect;
      return Math.abs(box.y + box.height / 2 - middle);
    };
    await developer.poll(distance).toBeLessThan(2);
  };
  await restsOn("20:00");

  await page.mouse.move(195, middle);
  await page.mouse.down();
  // An entry is 44 pixels high, so 88 pixels down go back two hours, from 20:00 to 18:00. That
  // entry is disabled, and the wheel settles on 19:00. ArrowUp then skips it and lands on 17:00.
  await page.mouse.move(195, middle + 88, { steps: 8 });
  // The finger rests, so that the wheel is not flung.
  await developer.wait(0.4);
  await page.mouse.up();
  await restsOn("19:00");
  await page.keyboard.press("ArrowUp");
  await restsOn("17:00");
  // Six steps from 17:00 pass over 18:00 again: 19, 20, 21, 22, 23 and, round the end of the list,
  // 0:00.
  for (let count = 0; count < 6; count++) await page.keyboard.press("ArrowDown");
  await restsOn("0:00");
  // One entry above the middle, which loops back from 0:00 to 23:00.
  await page.touchscreen.tap(195, middle - 44);
  await restsOn("23:00");

  // The phone is held sideways.
  await page.setViewportSize({ width: 568, height: 320 });
  // The button's lower edge has to stay within the 320 pixels of height, or the choice could not
  // be confirmed.
  const done = (await page.locator(".wheelPicker .confirm").boundingBox()) as DOMRect;
  expect(done.y + done.height).toBeLessThanOrEqual(320);
});
