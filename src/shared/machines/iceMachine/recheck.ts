import { shown } from "../../../runtime/screens";
import { type IceMachineContext, isAtHome } from "./context";
import { flags } from "./flags";

const usualPause = 30_000;
/** The user goes on without internet and waits for it. */
const offlinePause = 15_000;

/**
 * What a check finds may cover the screen, so it begins by itself only where there is nothing to disturb. From afar
 * each would travel through the cloud, so there is one only after a failed poll.
 */
const isDue = (context: IceMachineContext): boolean =>
  (context.hasSeenOffline ? context.isBehindRouter === true : isAtHome(context) || flags.hasPollFailed) &&
  !(context.isSetup || flags.isEditing || flags.isInterrupted || flags.isAway) &&
  (shown.path === "" || shown.path.toLowerCase().includes("vantrel_homescreen"));

/** The check that follows the last one by itself. There is never more than one to come. */
export class Recheck {
  #timer: ReturnType<typeof setTimeout> | undefined;

  plan(context: IceMachineContext, check: () => void): void {
    this.drop();
    this.#timer = setTimeout(
      () => (isDue(context) ? check() : this.plan(context, check)),
      context.hasSeenOffline ? offlinePause : usualPause,
    );
  }

  drop(): void {
    clearTimeout(this.#timer);
  }
}
