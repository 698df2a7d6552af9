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
