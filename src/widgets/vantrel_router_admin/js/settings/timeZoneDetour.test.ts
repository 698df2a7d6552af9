/*
 * Plays a conflict between a phone in Paris and a router in Fiji: creating a schedule leads to the
 * time zone page, and saving there leads on to the schedule editor.
 */
import { afterEach, expect, test, vi } from "vitest";
import { startApp } from "../../../../../testing/startApp";

afterEach(() => void vi.unstubAllEnvs());

test("a zone picked from the conflict popup leads on to the motion schedule editor", async () => {
  vi.stubEnv("TZ", "Europe/Paris");
  const list = "vantrel_monitoring/scheduleList";
  const app = await startApp({
    signedIn: "cloud",
    scene: "motionQuiet",
    screen: list,
    arrange: ({ router }) => void Object.assign(router.settings.clock, { timeZoneID: "FJT-12-NO-DST" }),
  });
  await app.wait(5);
  await app.tap("Create New Schedule");
  await app.tap("Pick a different time");
  await app.until("Arizona");
  await app.tap("Arizona");
  await app.tap("Save");
  await app.until(() => app.path === "vantrel_monitoring/scheduleEdit");
  expect(app.world.router.settings.clock.timeZoneID).toBe("MST7-NO-DST");
  await app.wait(60);
  // One step back must reach the list, because the editor took the place of the time zone page in
  // the history.
  await app.back();
  await app.until(() => app.path === list);
  expect(app.errors).toEqual([]);
});
