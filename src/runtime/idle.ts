import { globalEvent } from "./globalEvent";
import { shown } from "./screens";

const pause = 200;

/** When the page has nothing else to do; some web views cannot tell. */
export function whenIdle(work: () => void): void {
  if ("requestIdleCallback" in window) requestIdleCallback(work, { timeout: 5000 });
  else setTimeout(work, pause);
}

/** Until a screen that was just made is also drawn. A web view that is hidden draws nothing, so it cannot tell. */
const drawTime = 50;
/** The iPhone's host may show a screen of its own instead. */
const longestWait = 3000;

/** For what the first screen does not need. */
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

/** For long work: between its parts a finger on the screen is answered. */
export const nextTask = (): Promise<void> => new Promise((resolve) => setTimeout(resolve));
