/*
 * Checks that a world's clock runs its timers in order of their due times, and that outages and
 * token lifetimes in one world leave another alone. Fake timers start at 0, so the expected times
 * can be read off directly.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { Clock } from "./clock";
import { World } from "./world";

beforeEach(() => vi.useFakeTimers({ now: 0 }));
afterEach(() => vi.useRealTimers());

test("timers run in order and once, each at its own time, also those that others have set", () => {
  const clock = new Clock();
  const ran: number[] = [];
  const note = () => ran.push(clock.now());
  clock.after(3000, note);
  clock.after(1000, () => clock.after(500, note));
  clock.after(2000, note)();
  clock.after(9000, note);

  // Runs what is due at 1000, 1500 and 3000. The timer for 9000 is left with a timeout of 4000 ms,
  // which the fake timers then use up.
  clock.advance(5000);
  expect(ran).toEqual([1500, 3000]);
  vi.advanceTimersByTime(60_000);
  expect(ran).toEqual([1500, 3000, 9000]);
});

test("outages, locks and tokens of one world end by its clock, and no other world's do", () => {
  const states = [new World(), new World()].map(({ router, cloud, clock }, index) => {
    router.restart();
    router.account.fail();
    const token = cloud.sessions.open(cloud.addAccount("a@example.com", "")).access_token;
    if (index === 0) clock.advance(3 * 3_600_000);
    return [router.state, router.account.status.delayTimeRemaining, Boolean(cloud.sessions.accountOf(token))];
  });
  expect(states).toEqual([
    ["on", 0, false],
    ["off", 5, true],
  ]);
});
