const started = new Map<string, number>();

/** A stopwatch that writes to the log. The first call with a key starts it, the next one stops it. */
export function debugTimer(key: string): void {
  if (!window.overrideLog) return;
  const start = started.get(key);
  if (start === undefined) {
    started.set(key, Date.now());
    console.log(`TIMER (${key}) did Start`);
  } else {
    started.delete(key);
    const time = Date.now() - start;
    console.log(`TIMER (${key}) did Finish (${time} ms or ${time / 1000}s)`);
  }
}
