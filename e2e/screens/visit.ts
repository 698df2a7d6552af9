import { join } from "node:path";
import { test } from "vitest";
import type { ScreenPath } from "../../src/runtime/screenPaths";
import { animationsEnd, checkAccess } from "../access";
import { type Person, person } from "../person";
import { contentFaults } from "./content";
import { atHostileHome } from "./hostileHome";
import { layoutFaults } from "./layout";
import type { Row, Tour } from "./row";
import { tours } from "./table";

const sizes = {
  small: { width: 320, height: 568 },
  usual: { width: 390, height: 844 },
  wide: { width: 1024, height: 768 },
};

interface VisitOptions {
  /** One of so many equal parts of the tours: each file takes one, since files run side by side. */
  share?: readonly [number: number, of: number];
  /** The app's `debugLanguage` */
  language?: string;
  /** A screen opens at the first size, and is then measured at each. */
  at?: readonly (keyof typeof sizes)[];
  /** Further faults of the screen that is shown */
  inspect?(user: Person, path: ScreenPath): Promise<string[]>;
}

/** `SHOTS=folder` keeps a picture of each screen at each size. */
const shots = process.env["SHOTS"];

/** Declares one test for each tour. */
export function testTours(options: VisitOptions = {}): void {
  const [number, count] = options.share ?? [1, 1];
  const own = Object.entries(tours).filter((_, index) => index % count === number - 1);
  test.each(own)("%s", { timeout: 600_000 }, (_, tour) => visit(tour, options));
}

/** Opens each screen of the tour, and fails with all that is wrong on any of them. */
async function visit({ start, rows }: Tour, options: VisitOptions): Promise<void> {
  const { language, at = ["small", "usual", "wide"], inspect } = options;
  const user = await person({ ...atHostileHome(start), ...(language && { language }) });
  const { page } = user;
  await page.emulateMedia({ reducedMotion: "reduce" });
  const faults: string[] = [];

  for (const [path, row] of Object.entries(rows) as [ScreenPath, Row][]) {
    const note = (found: string[]) => faults.push(...found.map((fault) => `${path}: ${fault}`));
    // The way out of the last screen may have opened a web page, which would cover this one.
    user.world.phone.closeBrowser();
    try {
      for (const [index, size] of at.entries()) {
        await page.setViewportSize(sizes[size]);
        if (index === 0) await reach(user, rows, path);
        // The title is fitted a moment later.
        await user.wait(0.1);
        await animationsEnd(page);
        note((await layoutFaults(page)).map((fault) => `${size}: ${fault}`));
        // None of the checker's rules depends on the language.
        if (size !== "wide" && !language)
          await checkAccess(page).catch((error) => note([`${size}: ${error}`]));
        if (shots)
          await user.screenshot(join(shots, language ?? "", size, `${path.replaceAll("/", ".")}.png`));
      }
      note(await contentFaults(page));
      note((await inspect?.(user, path)) ?? []);
      if (!(await hasWayOut(user, row, () => reach(user, rows, path)))) note(["no way back"]);
    } catch (error) {
      note([String(error)]);
    }
    note(user.errors.splice(0).map((error) => `logged: ${error}`));
  }
  if (faults.length > 0) throw new Error(faults.join("\n"));
}

/** None while the app restarts */
const currentPath = ({ page }: Person) =>
  page.evaluate(() => localStorage.getItem("currentPath")).catch(() => null);

/** Waits until the screen is shown and has what it reads at its opening. */
async function arrive(user: Person, path: string): Promise<void> {
  const waiting = user.page.locator(".blocker, .waitDialog, .page:not([hidden]) .loading");
  const isThere = async () => (await currentPath(user)) === path;
  await user.until(async () => (await isThere()) && (await waiting.count()) === 0, 20);
}

async function reach(user: Person, rows: Tour["rows"], path: ScreenPath): Promise<void> {
  const { via, options = {}, machine, shows = path, before } = rows[path] ?? {};
  before?.(user.world);
  if (via) {
    const [from, ...taps] = via;
    await reach(user, rows, from);
    for (const selector of taps) {
      await user.tap(user.screen.locator(selector).first());
      await user.wait(0.6);
    }
  } else if (machine) {
    await user.page.evaluate(
      ({ path, options, machine: { events, ...state } }) => {
        const { sandbox } = window;
        const service = { can: (event: string) => events.includes(event), send() {}, follow: () => () => {} };
        const machine = { ...state, service: { ...state, ...service }, event: sandbox?.events };
        sandbox?.globalEvent.emit("navigate", path, { ...options, machine, replace: true });
      },
      { path, options, machine },
    );
    await user.wait(0.5);
  } else {
    await user.open(path, options);
  }
  await arrive(user, shows);
}

/**
 * The back key leaves the screen, and so does a button, for a phone without that key. A machine's screen may only
 * lead on: by a control, or by itself while it shows progress.
 */
async function hasWayOut(
  user: Person,
  { machine, stays }: Row,
  reopen: () => Promise<void>,
): Promise<boolean> {
  const shown = (selector: string) => user.screen.locator(selector).filter({ visible: true });
  const has = async (selector: string) => (await shown(selector).count()) > 0;
  if (stays === "it moves on by itself") return true;
  if (machine || stays) return has(":is(button, input):enabled, .progress-bar, .spinner");

  const path = await currentPath(user);
  const hasLeft = async () => (await currentPath(user)) !== path;
  const leavesBy = async (press: () => Promise<void>) => {
    await press();
    if (await hasLeft()) return true;
    // The press has closed a dialog, or is ignored while a check runs.
    await user.wait(40);
    if (!(await hasLeft())) await press();
    return hasLeft();
  };
  const tap = (selector: string) => async () => {
    await shown(selector).evaluateAll((buttons: HTMLElement[]) => buttons[0]?.click());
    await user.wait(0.5);
  };

  // The arrow sends the back key's own event, so it tests both.
  if (await has(".backButton")) return leavesBy(tap(".backButton"));
  if (!(await leavesBy(tap(".pageHeader button:enabled, .button.primary")))) return false;
  await reopen();
  return leavesBy(() => user.back());
}
