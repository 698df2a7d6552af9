export class TimedOut extends Error {}

/** Fails when the answer takes longer than a person would wait for it. */
export function inTime<Answer>(
  answer: Promise<Answer>,
  milliseconds = 3000,
  tooLate = (): Error => new TimedOut("no answer in time"),
): Promise<Answer> {
  let timer: ReturnType<typeof setTimeout>;
  const limit = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(tooLate()), milliseconds);
  });
  return Promise.race([answer, limit]).finally(() => clearTimeout(timer));
}
