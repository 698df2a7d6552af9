/**
 * Runs one at a time. Everybody who asks while it runs shares the next run: only that one sees what they did before
 * they asked.
 */
export function oneAtATime<Result>(run: () => Promise<Result>): () => Promise<Result> {
  let current: Promise<unknown> | undefined;
  let next: Promise<Result> | undefined;
  const start = (): Promise<Result> => {
    const started = run();
    const over = started.then(
      () => {},
      () => {},
    );
    current = over;
    void over.then(() => {
      if (current === over) current = undefined;
    });
    return started;
  };
  return () => {
    if (!current) return start();
    next ??= current.then(() => {
      next = undefined;
      return start();
    });
    return next;
  };
}
