import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { pollUntil } from "./poll";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const times = { pause: 1000, limit: 4500 };

test("a poll goes on through failures, with a pause after each, until the answer is yes", async () => {
  const ask = vi
    .fn()
    .mockRejectedValueOnce(new Error("lost"))
    .mockResolvedValueOnce(false)
    .mockResolvedValue(true);
  const poll = pollUntil(ask, times);
  await vi.advanceTimersByTimeAsync(1999);
  expect(ask).toHaveBeenCalledTimes(2);
  await vi.advanceTimersByTimeAsync(1);
  expect(await poll).toBe(true);
  expect(vi.getTimerCount()).toBe(0);
});

test.each(["limit", "abort"])(
  "the %s ends a poll whose request is unanswered, and it asks no more",
  async (end) => {
    const stop = new AbortController();
    const ask = vi.fn(() => new Promise<boolean>((resolve) => setTimeout(resolve, 9000, false)));
    const ended = vi.fn();
    void pollUntil(ask, { ...times, signal: stop.signal }).then(ended);
    if (end === "abort") stop.abort();
    await vi.advanceTimersByTimeAsync(end === "abort" ? 0 : times.limit);
    expect(ended).toHaveBeenCalledWith(false);
    await vi.advanceTimersByTimeAsync(60_000);
    expect(ask).toHaveBeenCalledTimes(1);
  },
);

test.each([true, false])("a poll whose limit passed in the phone's sleep still asks: %s", async (answer) => {
  let isDone = false;
  const poll = pollUntil(async () => isDone, times);
  await vi.advanceTimersByTimeAsync(500);
  isDone = answer;
  vi.setSystemTime(Date.now() + 200_000);
  // The overdue timers fire without an answer between them.
  vi.advanceTimersByTime(times.limit);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(await poll).toBe(answer);
});
