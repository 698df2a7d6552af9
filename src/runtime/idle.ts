import { globalEvent } from "./globalEvent";
import { shown } from "./screens";

const pause = 200;

/** When the page has nothing else to do; some web views cannot tell. */
export function whenIdle(work: () => void): void {
  if ("requestIdleCallback" in window) requestIdleCallback(work, { timeout: 5000 });
  else setTimeout(work, pause);
}

/** For what the first screen does not need: once that has been drawn, at once when one stands. */
export function afterFirstScreen(work: () => void): void {
  if (shown.path) work();
  else globalEvent.once("goTo:triggered", () => setTimeout(work));
}

/** For long work: between its parts a finger on the screen is answered. */
export const nextTask = (): Promise<void> => new Promise((resolve) => setTimeout(resolve));
