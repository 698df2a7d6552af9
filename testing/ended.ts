import { vi } from "vitest";

/** Lets time pass until a request has ended. For tests on fake timers without the app, which has `finish`. */
export async function ended<T>(request: Promise<T>): Promise<T> {
  let isOver = false;
  const over = () => {
    isOver = true;
  };
  request.then(over, over);
  while (!isOver) await vi.advanceTimersByTimeAsync(100);
  return request;
}
