import { sleep } from "../../runtime/sleep";
import { Failure, hasMemberResult, isFailure } from "../../vrex-js/failure";
import type { VrexAnswer } from "./actions";
import { isRefusedPassword } from "./answer";
import type { ClientOptions, SendSettings } from "./contract";
import { holdsPassword, isRead, isRepeatable } from "./reads";

/** How often a request is retried, and after what delay. */
export interface Tries {
  afterLoss: number;
  /** No more retries once the request has gone unanswered for this many milliseconds in total. */
  longestLoss: number;
  /** Retries after a refusal, or after an answer that is not the awaited one */
  afterAnswer: number;
  pause: (tries: number) => number;
}

export function triesFor(
  action: string,
  request: unknown,
  settings: SendSettings,
  options: Pick<ClientOptions, "retry" | "retryDelay">,
): Tries {
  const isQuick = isRead(action, request);
  // A lost write may itself have restarted the Wi-Fi, so the last retry waits until that should be over.
  const usual = !isRepeatable(action, request) ? 0 : options.retry || (isQuick ? 2 : 3);
  const awaited = settings.rejectResponse || settings.requiredResponse ? 3 : 0;
  const none = settings.noRetries || holdsPassword(action, request);
  const fixed = settings.retryDelay ?? options.retryDelay;
  return {
    afterLoss: none ? 0 : (settings.maxRetries ?? usual),
    // Many retries are meant for a router that answers "not yet", not for one that is gone.
    longestLoss: settings.maxRetries === undefined ? 20_000 : 240_000,
    afterAnswer: none ? 0 : (settings.maxRetries ?? awaited),
    pause: (tries) => fixed || (isQuick ? 500 : 2000) * 2 ** tries,
  };
}

/** A full list, and a question for which the router tries the internet, can take it longer than other reads. */
const slowReads = ["/devicelist/GetDevices", "/nodes/setup/GetInternetConnectionStatus"];

/** What has no answer in the usual time was most likely lost. The next try waits for a slow router. */
export const wayOfTry = <Way extends { timeout?: number }>(action: string, way: Way, tries: number): Way =>
  tries === 1 && slowReads.includes(action) ? { timeout: 30_000, ...way } : way;

/** Whether the request is to be repeated because of `rejectResponse` or `requiredResponse`. */
const isUnfinished = (answer: VrexAnswer, settings: SendSettings): boolean =>
  (settings.rejectResponse !== undefined && holds(answer.output, settings.rejectResponse)) ||
  (settings.requiredResponse !== undefined && !holds(answer.output, settings.requiredResponse));

const holds = (output: unknown, values: Record<string, unknown>): boolean =>
  Object.entries(values).every(([name, value]) => (output as Record<string, unknown>)?.[name] === value);

/** Sends a request until it gets the awaited answer or runs out of retries. Each attempt waits for `ready`. */
export async function repeat<A extends VrexAnswer>(
  send: (tries: number) => Promise<A>,
  ready: () => Promise<void>,
  settings: SendSettings,
  { afterLoss, longestLoss, afterAnswer, pause }: Tries,
): Promise<A> {
  let spent = 0;
  let answered: Failure | undefined;
  for (let tries = 0; ; tries++) {
    await ready();
    const start = Date.now();
    try {
      const answer = await send(tries);
      if (!isUnfinished(answer, settings)) return answer;
      answered = new Failure("refused", answer);
      if (tries >= afterAnswer) throw answered;
    } catch (error) {
      if (!(error instanceof Failure) || error.kind === "interrupted" || isRefusedPassword(error))
        throw error;
      spent += Date.now() - start;
      const isLost = error.kind === "lost";
      // What was answered before counts more than that the last try was lost.
      if (tries >= (isLost ? afterLoss : afterAnswer) || (isLost && spent >= longestLoss))
        throw isLost ? (answered ?? error) : error;
    }
    await sleep(pause(tries));
  }
}

/** Milliseconds for which a router that has just started may put off a read, and until it is asked again */
const longestStart = 40_000;
const startPause = 3000;

const isNotReady = (failure: unknown): boolean =>
  (isFailure(failure) && failure.result === "_ErrorNotReady") || hasMemberResult(failure, "_ErrorNotReady");

/** Asks until the router has started all its services. */
export async function whenStarted<Answer>(ask: () => Promise<Answer>): Promise<Answer> {
  const end = Date.now() + longestStart;
  for (;;) {
    try {
      return await ask();
    } catch (failure) {
      if (!isNotReady(failure) || Date.now() >= end) throw failure;
    }
    await sleep(startPause);
  }
}
