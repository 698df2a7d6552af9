/*
 * Pauses a tablet by hand and by schedule, and checks the rules that reach the router. The tests
 * work through the app's screens, and isBlocked and weeks read the router anew at each call, so
 * they can be used in waits and after each save.
 */
import { expect, test } from "vitest";
import { schoolNights } from "../simulator/features/parentalControls";
import { accessOf } from "../simulator/router/rules";
import { person } from "./person";

test("a tablet is picked and paused, and resumed from the dashboard", async () => {
  const parent = await person({ signedIn: "local" });
  const isBlocked = () => accessOf(parent.world.router, "Leo's tablet").isBlocked;
  await parent.tap("Menu");
  await parent.tap("Parental Controls");
  // The dashboard has a button of the same name.
  await parent.sees("Manage your kids online");
  await parent.tap("Control a Device");
  await parent.tap(/Leo's tablet/);
  await parent.tap("Pause Internet Access");
  await parent.until(isBlocked);
  await parent.checkAccess();

  await parent.back();
  await parent.sees("Paused");
  await parent.checkAccess();
  await parent.back();
  // Makes sure that the dashboard is back before the tablet is tapped, since the page just left
  // names it as well.
  await parent.sees("Dashboard");
  await parent.tap(/Leo's tablet/);
  await parent.tap("Resume Internet Access");
  await parent.until(() => !isBlocked());
  await parent.back();
  await parent.sees("Dashboard");
  expect(parent.errors).toEqual([]);
});

test("school nights are set, lengthened by a range that touches them, and used for a second device", async () => {
  const parent = await person({ signedIn: "local", screen: "vantrel_parental_controls" });
  const weeks = () =>
    parent.world.router.settings.parentalControl.rules.map(({ wanSchedule }) => wanSchedule);
  await parent.tap("Control a Device");
  await parent.tap(/Leo's tablet/);
  await parent.tap("Schedule a Pause");
  await parent.sees("On these days");
  await parent.checkAccess();
  await parent.tap("Save");
  await parent.until("SAVED");
  await parent.checkAccess();
  expect(weeks()).toEqual([schoolNights]);

  // The editor suggests today from 1:00 to 23:00. Make that Monday.
  await parent.tap("Add internet schedule");
  await parent.sees("11:00 pm");
  // Takes the suggested day off before Monday is put on. On a Monday both taps meet the same
  // button, which goes off and on again.
  await parent.tap(parent.screen.locator('.day[aria-pressed="true"]'));
  await parent.wait(0.6);
  await parent.tap("Mon");
  await parent.tap("Save");
  await parent.sees("Due to overlap, your schedule was updated");
  await parent.tap("Save");
  await parent.until("SAVED");
  // A day is 48 half hours, and 0 means paused. The new range covers 44 of them, from 1:00 to
  // 23:00, and the school nights cover the rest, so Monday becomes one whole pause. The other days
  // stay as they were.
  expect(weeks()).toEqual([{ ...schoolNights, monday: "0".repeat(48) }]);

  await parent.open("vantrel_parental_controls");
  await parent.tap("Add a device");
  await parent.tap(/Game console/);
  await parent.tap("Schedule a Pause");
  await parent.tap("Select from previous schedules");
  await parent.toggle(/8:00 pm/);
  await parent.checkAccess();
  await parent.tap("Save");
  await parent.until("SAVED");
  // The console's rule comes second. It has the school nights as first saved, without the longer
  // Monday of the tablet.
  expect(weeks()[1]).toEqual(schoolNights);
});
