export interface PollOptions {
  /** Milliseconds between an answer and the next request */
  pause: number;
  /** Milliseconds for the whole poll. It ends then even while a request is unanswered. */
  limit: number;
  signal?: AbortSignal;
}

/** Milliseconds that are left for an answer when the limit has passed in the phone's sleep */
const wakingTime = 10_000;

/**
 * Asks at once, and again after each pause, until `isDone` gives true. A failure counts as "not yet". Gives false at
 * the limit and when the signal aborts; an answer that comes after that is ignored.
 */
export function pollUntil(
  isDone: () => boolean | Promise<boolean>,
  { pause, limit, signal }: PollOptions,
): Promise<boolean> {
  if (signal?.aborted) return Promise.resolve(false);
  return new Promise((resolve) => {
    let isOver = false;
    let next: ReturnType<typeof setTimeout> | undefined;
    const end = (result: boolean) => {
      isOver = true;
      clearTimeout(next);
      clearTimeout(timeout);
      signal?.removeEventListener("abort", giveUp);
      resolve(result);
    };
    const giveUp = () => end(false);
    const ask = async () => {
      const result = await (async () => isDone())().catch(() => false);
      if (result) end(true);
      else if (!isOver) next = setTimeout(ask, pause);
    };
    const due = Date.now() + limit;
    // A locked phone stops the page, and all overdue timers fire together when it wakes.
    let timeout = setTimeout(() => {
      if (Date.now() < due + wakingTime) giveUp();
      else timeout = setTimeout(giveUp, wakingTime);
    }, limit);
    signal?.addEventListener("abort", giveUp);
    void ask();
  });
}
