/*
 * Answers questions about past motion without storing a family's days: they are computed again for
 * each request and joined with the engine's own movements. A request passes through `asked`, which
 * finds the engine, checks the span and keeps the motions that overlap it; the two handlers then
 * only shape the result. Because a day's motions depend on its date, the devices and `bustle`,
 * repeated requests agree as long as those stay the same.
 */
import { featureState } from "../../featureState";
import type { Router } from "../../router/router";
import { locationIdOf, motionDevicesOf } from "../../router/sensing";
import { type CloudCall, type CloudService, refuse } from "../service";
import type { Engine } from "./engine";
import type { Movement } from "./movement";
import { askedEngine } from "./service";

type Motion = Omit<Movement, "strength">;

/**
 * Counts today as one of the days, and also bounds the span that may be asked.
 */
const keptDays = 60;

/** When the family is up and about: from hour, to hour, movements */
const rhythms = {
  schoolDay: [
    [6.5, 8.3, 9],
    [12.3, 13, 1],
    [15.5, 17.5, 5],
    [17.5, 20, 11],
    [20, 22.8, 5],
  ],
  weekend: [
    [3, 3.5, 1],
    [8, 10.5, 11],
    [10.5, 14, 8],
    [16.5, 20.5, 13],
    [20.5, 24, 6],
  ],
} as const;

/** With `bustle` the family moves that many times as often, and as much shorter. */
export const historyOf = featureState("motionHistory", (_router: Router) => ({ bustle: 1 }));

/** The same date always gives the same day. Once in four weeks nobody is home for two days. */
function familyOn(day: Date, deviceIDs: readonly string[], bustle: number): Motion[] {
  // Built from the local date's parts, so the hour of `day` and clock changes do not alter the
  // number.
  const number = Math.round(Date.UTC(day.getFullYear(), day.getMonth(), day.getDate()) / 86_400_000);
  if (bustle === 1 && number % 28 < 2) return [];
  let seed = number;
  // Gives the next fraction from 0 up to 1. The sequence depends on the order of calls, so another
  // call in between would change the whole rest of the day.
  const random = () => Math.abs(Math.sin(++seed * 12.9898 + number) * 43_758.5453) % 1;
  // Sunday is 0 and Saturday 6, so the remainder is 0 on just those two days.
  return rhythms[day.getDay() % 6 === 0 ? "weekend" : "schoolDay"].flatMap(([from, to, usual]) => {
    const count = usual * bustle;
    // Seconds for each movement: 6.5 to 8.3 with 9 movements gives 720. A movement begins in the
    // first half of its slot and lasts 72 to 576 seconds; squaring the fraction favours short
    // ones.
    const slot = ((to - from) * 3600) / count;
    return Array.from({ length: count }, (_, index) => ({
      deviceID: deviceIDs[Math.floor(random() * deviceIDs.length)] ?? "",
      start: new Date(day).setHours(0, 0, from * 3600 + (index + random() * 0.5) * slot),
      seconds: Math.round(slot * (0.1 + 0.7 * random() ** 2)),
    }));
  });
}

/** All that the service keeps, up to now */
function motionsOf(engine: Engine, router: Router): Motion[] {
  const now = router.world.clock.now();
  const deviceIDs = motionDevicesOf(router).map(({ deviceID }) => deviceID);
  const days = Array.from({ length: engine.isFamilyHome ? keptDays : 0 }, (_, ago) => {
    const day = new Date(now);
    day.setDate(day.getDate() - ago);
    return day;
  });
  // Future motions are dropped and one still going on is cut at now: begun 90.5 seconds ago with
  // 200 to last, it counts 91. The result is not sorted by time, as the days run from today
  // backwards and the engine's movements come last.
  return [...days.flatMap((day) => familyOn(day, deviceIDs, historyOf(router).bustle)), ...engine.movements]
    .filter(({ start }) => start <= now)
    .map((motion) => ({
      ...motion,
      seconds: Math.min(motion.seconds, Math.ceil((now - motion.start) / 1000)),
    }));
}

/** The asked span in Unix seconds, and the motions that overlap it */
function asked(call: CloudCall) {
  const { engine, router } = askedEngine(call);
  // A missing parameter becomes NaN, which the integer check below refuses.
  const [start, end] = ["start", "end"].map((name) => Number(call.query.get(name) ?? Number.NaN)) as [
    number,
    number,
  ];
  if (
    !Number.isInteger(start) ||
    !Number.isInteger(end) ||
    end < start ||
    end - start > (keptDays + 1) * 86_400
  )
    refuse("INVALID_PARAMETER", 422);
  // The end second belongs to the span: with `end` 100, a motion that starts at 100.4 still
  // counts.
  const motions = motionsOf(engine, router).filter(
    (motion) => motion.start / 1000 < end + 1 && motion.start / 1000 + motion.seconds >= start,
  );
  return { start, end, motions };
}

export const motionHistory: CloudService = {
  "GET /api/engines/*/histories/v2": (call) => {
    const { start, end, motions } = asked(call);
    const ids = call.query.getAll("deviceIds[]");
    if (ids.some((id) => !/^0X0002[0-9A-F]{12}$/.test(id))) refuse("INVALID_PARAMETER", 422);
    const activityLevels = motions.flatMap(({ deviceID, start, seconds }) => {
      const id = locationIdOf(deviceID);
      // A motion gives one row in any case, and a second with its device's id if that was asked
      // for. Ids are compared in upper case, but the row keeps the id's own spelling.
      const places = ids.includes(id.toUpperCase()) ? ["", id] : [""];
      return places.map((place) => [place, new Date(start).toISOString(), seconds]);
    });
    return { start, end, activityLevels };
  },
  "GET /api/engines/*/histories/monthly/v2": (call) => {
    const { start, motions } = asked(call);
    const interval = Number(call.query.get("interval") ?? 86_400);
    // Periods are counted from `start`, not from midnight: with `start` 1000 and a day's interval,
    // a motion at 90,000 falls in period 1, reported as 87,400. One that began before `start`
    // counts for period 0, and the set keeps each period once.
    const periods = new Set(
      motions.map((motion) => Math.max(0, Math.floor((motion.start / 1000 - start) / interval))),
    );
    return {
      summaries: [...periods].map((period) => [new Date((start + period * interval) * 1000).toISOString()]),
    };
  },
};
