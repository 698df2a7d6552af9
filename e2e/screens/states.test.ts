import { expect, test } from "vitest";
import type { StartOptions } from "../../testing/arrange";
import { animationsEnd } from "../access";
import { person } from "../person";
import { hostileHome, renameDevices } from "./hostileHome";
import { layoutFaults } from "./layout";

// The tours see each screen in one state. These are further states in which a text was cut off.
test.each<{ state: string; start: StartOptions; path?: string; tap?: string; shows: string }>([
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
])("$state fits a small phone", async ({ start, path, tap, shows }) => {
  const user = await person({ ...start, home: hostileHome(), arrange: renameDevices });
  await user.page.setViewportSize({ width: 320, height: 568 });
  if (path) await user.open(path);
  if (tap) await user.tap(tap);
  await user.sees(shows);
  // A title is fitted a moment after it is drawn.
  const faults = () => animationsEnd(user.page).then(() => layoutFaults(user.page));
  await user.until(async () => (await faults()).length === 0).catch(() => {});
  expect(await faults()).toEqual([]);
});
