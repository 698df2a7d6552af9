/*
 * Passes app events on to the bookkeeping, which is imported on first use and only after the first
 * screen, so that counting doesn't hold up the start.
 */
import type { Application } from "../../runtime/application";
import { globalEvent } from "../../runtime/globalEvent";
import { afterFirstScreen } from "../../runtime/idle";
import { Lazy } from "../../runtime/lazy";
import type { RatingEvent } from "./bookkeeping";

const bookkeeping = new Lazy(() => import("./bookkeeping"));

/**
 * The type rejects unknown names but not omissions: a new reaction must be added here too.
 */
const events: readonly RatingEvent[] = [
  "ratings:enable",
  "ratings:session",
  "formSave",
  "errorHandler",
  "logout",
  "firmwareUnavailable",
];

/** Asks for a rating once the app has served its user for a while. */
export const ratings = {
  initialize({ sandbox }: Application): void {
    for (const event of events) {
      globalEvent.on(event, () =>
        afterFirstScreen(() => bookkeeping.run(({ record }) => record(sandbox, event))),
      );
    }
  },
};
