/*
 * Checks the order of calls around a lazy load, and the retry after a failed one.
 */
import { expect, test, vi } from "vitest";
import { Lazy } from "./lazy";

test("calls keep their order across the load, and run at once after it", async () => {
  const calls: string[] = [];
  const lazy = new Lazy(async () => calls);
  // No load has begun yet, so this call is dropped.
  lazy.runIfUsed((list) => list.push("close before any use"));
  lazy.run((list) => list.push("open"));
  lazy.runIfUsed((list) => list.push("close"));
  await lazy.use((list) => list.push("read"));
  // The value is loaded now, so the action runs before `run` returns and needs no await.
  lazy.run((list) => list.push("open again"));
  expect(calls).toEqual(["open", "close", "read", "open again"]);
});

test("a failed load is repeated at the next use", async () => {
  const lazy = new Lazy(vi.fn().mockRejectedValueOnce(new Error("no file")).mockResolvedValue(7));
  await expect(lazy.use(String)).rejects.toThrow("no file");
  expect(await lazy.use(String)).toBe("7");
});
