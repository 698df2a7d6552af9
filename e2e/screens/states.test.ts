import { expect, test } from "vitest";
import { orders } from "../../simulator/orders";
import type { StartOptions } from "../../testing/arrange";
import { animationsEnd } from "../access";
import { person } from "../person";
import { atHostileHome } from "./hostileHome";
import { layoutFaults } from "./layout";

interface State {
  state: string;
  start: StartOptions;
  path?: string;
  tap?: string;
  shows: string;
  /** That of a small phone when it does not say */
  width?: number;
}

// The tours see each screen in one state. These are further states in which a text was cut off.
test.each<State>([
  {
    state: "a title beside a screen's own Cancel",
    start: { signedIn: "local" },
    path: "vantrel_mac_filtering",
    tap: "Edit",
    shows: "Cancel",
  },
  {
    state: "a name as the title of a sheet",
    start: { signedIn: "cloud", scene: "motionQuiet" },
    path: "vantrel_monitoring/manageDevices",
    tap: "Office",
    shows: "See details",
  },
  {
    state: "the dashboard of a single router",
    start: { signedIn: "local", scene: "plainRouter" },
    shows: "Living room",
  },
  {
    state: "the reminder to confirm a long address",
    start: {
      signedIn: "cloud",
      arrange: (world) => orders.accountBecomes(world, { status: "ACTIVE_VERIFICATION_PENDING" }),
    },
    shows: "Your account has not been verified.",
    // On a smaller one the sentence itself ends in an ellipsis, as headings of banners do.
    width: 390,
  },
])("$state fits the phone", async ({ start, path, tap, shows, width = 320 }) => {
  const user = await person(atHostileHome(start));
  await user.page.setViewportSize({ width, height: 568 });
  if (path) await user.open(path);
  if (tap) await user.tap(tap);
  await user.sees(shows);
  // A title is fitted a moment after it is drawn.
  const faults = () => animationsEnd(user.page).then(() => layoutFaults(user.page));
  await user.until(async () => (await faults()).length === 0).catch(() => {});
  expect(await faults()).toEqual([]);
});
