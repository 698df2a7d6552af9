/*
 * Checks how `Emitter` deals with failing, repeated and changing listeners, judged by what the
 * listeners record.
 */
import { expect, test, vi } from "vitest";
import { Emitter } from "./emitter";

test("a listener that fails is logged, stays, and keeps nobody from hearing", () => {
  const log = vi.spyOn(console, "error").mockReturnValue();
  const news = new Emitter();
  const heard = vi.fn();
  news.on("news", () => {
    throw new Error("no");
  });
  news.on("news", heard);
  news.emit("news", 1);
  news.emit("news", 2);
  expect(heard.mock.calls).toEqual([[1], [2]]);
  // One entry per emit shows that the failing listener was still registered the second time.
  expect(log).toHaveBeenCalledTimes(2);
});

test("a listener counts once for each name and context, and only its own registration is taken off", () => {
  const news = new Emitter();
  const heard: unknown[] = [];
  // An arrow function would ignore the context that `emit` applies as `this`.
  function listen(this: unknown) {
    heard.push(this);
  }
  news.on("news", listen, "a");
  // The repeat adds nothing, but its stop function still matches the first registration by
  // listener and context.
  const stop = news.on("news", listen, "a");
  news.on("news", listen, "b");
  news.emit("news");
  expect(heard).toEqual(["a", "b"]);
  stop();
  news.emit("news");
  expect(heard).toEqual(["a", "b", "b"]);
  news.off("news");
  news.emit("news");
  expect(heard).toHaveLength(3);
});

test("who comes or goes while an event is told counts from the next one on", () => {
  const news = new Emitter();
  const late = vi.fn();
  // `emit` walks a copy of the list, so `late` first hears the second emit.
  const once = vi.fn(() => news.on("news", late));
  news.once("news", once);
  news.emit("news");
  expect(late).not.toHaveBeenCalled();
  news.emit("news");
  expect([once.mock.calls.length, late.mock.calls.length]).toEqual([1, 1]);
});
