const pause = 200;

/** When the page has nothing else to do; some web views cannot tell. */
export function whenIdle(work: () => void): void {
  if ("requestIdleCallback" in window) requestIdleCallback(work, { timeout: 5000 });
  else setTimeout(work, pause);
}
