interface Timer {
  due: number;
  action(): void;
  handle?: ReturnType<typeof setTimeout>;
}

/**
 * The time of one world. It runs with `Date` and `setTimeout`, so a unit test's fake timers rule it, and a journey
 * can put it forward. Everything in the simulator that waits or reads the time asks here.
 */
export class Clock {
  /** Milliseconds by which it has been put forward */
  #ahead = 0;
  readonly #timers = new Set<Timer>();

  readonly now = (): number => Date.now() + this.#ahead;

  /** `setTimeout` on this clock. Returns the function that cancels it. */
  readonly after = (milliseconds: number, action: () => void): (() => void) => {
    const timer: Timer = { due: this.now() + milliseconds, action };
    this.#timers.add(timer);
    this.#schedule(timer);
    return () => this.#cancel(timer);
  };

  readonly sleep = (milliseconds: number): Promise<void> =>
    new Promise((resolve) => this.after(milliseconds, resolve));

  /** Sets the time, before anything has read it or waits for it. */
  startAt(time: number): void {
    this.#ahead = time - Date.now();
  }

  /** Puts the clock forward. Timers that fall due run in order, each at its own time. */
  advance(milliseconds: number): void {
    const target = this.#ahead + milliseconds;
    for (let next = this.#next(); next && next.due <= Date.now() + target; next = this.#next()) {
      this.#ahead = Math.max(this.#ahead, next.due - Date.now());
      this.#run(next);
    }
    this.#ahead = target;
    this.reschedule();
  }

  /** Sets the timeouts behind the timers anew: needed after a test has cleared all fake timers. */
  reschedule(): void {
    for (const timer of this.#timers) this.#schedule(timer);
  }

  /** Cancels every timer. */
  stop(): void {
    for (const timer of this.#timers) this.#cancel(timer);
  }

  #next(): Timer | undefined {
    return [...this.#timers].sort((one, other) => one.due - other.due)[0];
  }

  #schedule(timer: Timer): void {
    clearTimeout(timer.handle);
    if (Number.isFinite(timer.due)) timer.handle = setTimeout(() => this.#run(timer), timer.due - this.now());
  }

  #run(timer: Timer): void {
    this.#cancel(timer);
    timer.action();
  }

  #cancel(timer: Timer): void {
    clearTimeout(timer.handle);
    this.#timers.delete(timer);
  }
}
