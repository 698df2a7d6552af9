import { globalEvent } from "./globalEvent";
import { shown } from "./screens";

const pause = 200;

/** Idle work that waits for the end of a hold */
let held: (() => void)[] | undefined;

/** Runs `work` when the page is idle, or after a short delay in web views without `requestIdleCallback`. */
export function whenIdle(work: () => void): void {
  if (held) held.push(work);
  else if ("requestIdleCallback" in window) requestIdleCallback(work, { timeout: 5000 });
  else setTimeout(work, pause);
}

/**
 * Keeps idle work back until `releaseIdleWork`, for `limit` milliseconds at most. The page counts as idle between two
 * requests, and work begun then delays the next answer.
 */
export function holdIdleWork(limit: number): void {
  held ??= [];
  setTimeout(releaseIdleWork, limit);
}

export function releaseIdleWork(): void {
  const waiting = held ?? [];
  held = undefined;
  for (const work of waiting) whenIdle(work);
}

/** Milliseconds allowed for drawing a new screen. A timer, because a hidden web view gets no animation frames. */
const drawTime = 50;
/** Timeout for the first screen: the iPhone's host may show its own instead. */
const longestWait = 3000;

/** Defers work until the first screen is drawn. */
export function afterFirstScreen(work: () => void): void {
  if (shown.path) {
    setTimeout(work, drawTime);
    return;
  }
  const begin = () => {
    stop();
    clearTimeout(limit);
    setTimeout(work, drawTime);
  };
  const stop = globalEvent.once("goTo:triggered", begin);
  const limit = setTimeout(begin, longestWait);
}

/** Yields to the event loop, so that taps are handled between the steps of long work. */
export const nextTask = (): Promise<void> => new Promise((resolve) => setTimeout(resolve));

/**
 * Runs a tap's heavy work in the next task. The browser ends a real tap by laying out whatever has changed, so drawing
 * and layout would otherwise block the page together. Not for what needs the user's gesture, such as focus.
 * The work is dropped if another screen is shown by then.
 */
export function afterTap({ isTrusted }: Event, work: () => void): void {
  const { path } = shown;
  if (isTrusted) setTimeout(() => shown.path === path && work());
  else work();
}
