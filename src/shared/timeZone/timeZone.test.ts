/*
 * Tests the time zone question from the comparison of the clocks, through the choice of a zone for
 * the phone, to the popup in a running app with a simulated router. The phone's zone is set
 * through the TZ variable, and modules are imported inside the tests, after it is set. The popup
 * tests share withPhoneIn, which opens the popup directly.
 */
import { afterEach, expect, test, vi } from "vitest";
import { orders } from "../../../simulator/orders";
import { type ClockSettings, routerTime, supportedTimeZones } from "../../../simulator/router/clock";
import { startApp } from "../../../testing/startApp";

afterEach(() => void vi.unstubAllEnvs());

/**
 * The router starts in a zone far from the phone's in the Paris tests, and one that differs from
 * Chatham's too.
 */
async function withPhoneIn(zone: string) {
  vi.stubEnv("TZ", zone);
  const app = await startApp({
    signedIn: "local",
    arrange: ({ router }) => void Object.assign(router.settings.clock, { timeZoneID: "FJT-12-NO-DST" }),
  });
  await app.wait(3);
  const callbacks = { onConfirm: vi.fn(), onPickTimeZone: vi.fn() };
  (await import("./conflictPopup")).updateTimeZonePopup(callbacks);
  const { checkRouterTimeOffset } = await import("./routerTime");
  return {
    app,
    ...callbacks,
    // The router time is decades old, so the clocks always disagree. Only a remembered choice for
    // the given id can make this false.
    isConflict: (id: string) => checkRouterTimeOffset("2001-01-01T00:00:00+1200", id),
  };
}

// The limit is 30.5 minutes. 13:29:50 is 30 minutes and 10 seconds behind and passes; 13:29:00 is
// 31 minutes behind and does not. The first row shows that the offset is ignored: 14:30 counts as
// half an hour ahead, whatever follows it.
test.each([
  ["2026-07-01T14:30:00-0700", false],
  ["2026-07-01T13:30:00+0200", false],
  ["2026-07-01T13:29:50+0200", false],
  ["2026-07-01T14:31:00+0200", true],
  ["2026-07-01T13:29:00+0200", true],
  ["", false],
])("at 14:00 on the phone a router at %s is a conflict: %s", async (routerTime, isConflict) => {
  vi.stubEnv("TZ", "Europe/Paris");
  vi.useFakeTimers({ now: new Date("2026-07-01T12:00:00Z") });
  expect((await import("./routerTime")).checkRouterTimeOffset(routerTime, "CET-1")).toBe(isConflict);
  vi.useRealTimers();
});

// Several of the router's zones can fit one place, so the list is also tried in reverse: the
// answer must not depend on which comes first.
test.each([
  ["America/Santiago", "CLT4", true],
  ["America/Halifax", "AST4", true],
  ["America/Caracas", "VET4-NO-DST", false],
  ["Australia/Sydney", "AEST-10", true],
  ["Australia/Brisbane", "GST-10-NO-DST", false],
  ["Europe/Paris", "CET-1", true],
  // An hour less in Ramadan alone
  ["Africa/Casablanca", "CET-1-NO-DST", false],
  ["Atlantic/Cape_Verde", "AZOT1", false],
])(
  "a phone in %s gives the router the zone %s, however the router orders them",
  async (place, timeZoneID, autoAdjustForDST) => {
    vi.stubEnv("TZ", place);
    const { getLocalTZInfo } = await import("../sharedFunctions/phoneZone");
    for (const zones of [supportedTimeZones, supportedTimeZones.toReversed()])
      expect(getLocalTZInfo(zones)).toEqual({ timeZoneID, autoAdjustForDST });
  },
);

test.each(["Australia/Adelaide", "Asia/Kathmandu", "Asia/Tehran"])(
  "a phone in %s, of which the router lists no zone, gives it one that is half an hour off at most",
  async (place) => {
    vi.stubEnv("TZ", place);
    const { getLocalTZInfo } = await import("../sharedFunctions/phoneZone");
    const zone = getLocalTZInfo(supportedTimeZones) as ClockSettings;
    // One month from each half of the year, so a zone that fits only in summer or only in winter
    // fails.
    for (const month of ["01", "07"]) {
      const now = Date.parse(`${new Date().getFullYear()}-${month}-15T12:00Z`);
      // Cutting the text to 19 characters drops the offset. The rest is read as the phone's local
      // time, so the difference is between wall clocks.
      const shown = new Date(routerTime(zone, now).slice(0, 19)).getTime();
      expect(Math.abs(shown - now)).toBeLessThanOrEqual(30 * 60_000);
    }
  },
);

// The first save is answered with an error. The popup must stay open, since the same button is
// tapped again, and onConfirm must run just once, with true.
test("a failed update says so, and the next one moves the router to the phone's zone", async () => {
  const { app, onConfirm } = await withPhoneIn("Europe/Paris");
  await app.sees("GMT+01:00 France, Germany, Italy");
  orders.answer(app.world, { action: "/locale/SetTimeSettings", result: "_ErrorUnexpected" });
  await app.tap("Update router time");
  await app.until("Your data has not been saved");
  expect(onConfirm).not.toHaveBeenCalled();

  await app.tap("Update router time");
  await app.until(() => onConfirm.mock.calls.length > 0);
  expect(onConfirm.mock.calls).toEqual([[true]]);
  expect(app.world.router.settings.clock).toEqual({ timeZoneID: "CET-1", autoAdjustForDST: true });
});

test("without a matching zone the router's time can only be kept, which settles the question for that zone", async () => {
  const { app, onConfirm, isConflict } = await withPhoneIn("Pacific/Chatham");
  await app.until(/Keep current time: \d\d:\d\d/);
  const [time = ""] = app.texts(".routerTime");
  // The phone sleeps, and with it the app's timers.
  vi.setSystemTime(Date.now() + 2 * 60 * 60_000);
  await app.wait(61);
  // Modulo 12 makes the hours comparable across noon and midnight: 11 and two hours later 1 agree,
  // as (11 + 2) % 12 is 1.
  const hourOf = (text = "") => Number.parseInt(text, 10) % 12;
  expect(hourOf(app.texts(".routerTime")[0])).toBe((hourOf(time) + 2) % 12);
  await app.seesNo("Update router time");
  await app.tap("Keep current time");
  await app.wait(1);
  expect(onConfirm.mock.calls).toEqual([[false]]);
  // The choice is kept per zone: the router's own zone is settled, while another id would still
  // raise the question.
  expect([isConflict("FJT-12-NO-DST"), isConflict("GMT0")]).toEqual([false, true]);
});

// The key comes within the half second between choice and callback. The wait of two seconds
// outlasts that pause, so a callback still pending would show up. Nothing is remembered either.
test("the back key answers nothing, also right after a choice", async () => {
  const { app, onConfirm, onPickTimeZone, isConflict } = await withPhoneIn("Europe/Paris");
  app.all(".keepRouterTime")[0]?.click();
  await app.back();
  await app.wait(2);
  expect([...onConfirm.mock.calls, ...onPickTimeZone.mock.calls]).toEqual([]);
  expect(isConflict("FJT-12-NO-DST")).toBe(true);
});
