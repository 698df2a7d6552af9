import { getLocalTime } from "../../../extensions/models/localeModel";
import { currentRouter } from "../../../extensions/models/requests";
import { globalEvent } from "../../../runtime/globalEvent";

const halfHour = 30 * 60_000;
const day = 48 * halfHour;
const retryDelay = 60_000;

/** `lead`: milliseconds by which the router's wall clock, read as UTC, is ahead of the phone's time */
let reading: { router: string; lead: number } | undefined;

/** Reads the clock past the cache: the model may hold one from the last run. */
async function readRouterClock(): Promise<void> {
  const router = currentRouter();
  await getLocalTime.reread();
  const lead = Date.parse(`${getLocalTime.get("currentTime").slice(0, 19)}Z`) - Date.now();
  if (!Number.isNaN(lead)) reading = { router, lead };
}

/** The router's wall clock in the UTC fields of a date, so that the phone's zone plays no part. */
export const routerNow = (): Date | undefined =>
  reading?.router === currentRouter() ? new Date(Date.now() + reading.lead) : undefined;

/** Redraws at each half hour of the router, and reads its clock then: it may have changed to daylight saving. */
export class ClockWatch {
  readonly #redraw: () => void;
  #timer: ReturnType<typeof setTimeout> | undefined;
  #stopListening: (() => void) | undefined;
  #run = 0;

  constructor(redraw: () => void) {
    this.#redraw = redraw;
  }

  /** Reads the clock now, and from then on. Never rejects: a failed read is repeated. */
  async start(): Promise<void> {
    this.stop();
    const run = this.#run;
    // Timers stand still in the background, and after a short absence the app does not refresh its screen.
    this.#stopListening = globalEvent.on("onResume", () => void this.start());
    await readRouterClock().catch(() => {});
    if (run !== this.#run) return;
    this.#redraw();
    const now = routerNow()?.getTime();
    const next = () => {
      this.#redraw();
      void this.start();
    };
    // A router that has just started thinks that it is years ago until it has asked for the time.
    const knowsTime = now !== undefined && now > Date.now() - day;
    this.#timer = setTimeout(next, knowsTime ? halfHour - (now % halfHour) : retryDelay);
  }

  stop(): void {
    this.#run++;
    this.#stopListening?.();
    clearTimeout(this.#timer);
  }
}
