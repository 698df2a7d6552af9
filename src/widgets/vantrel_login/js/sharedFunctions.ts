import { html, nothing } from "lit-html";
import * as v from "valibot";
import type { DiscoveredRouter } from "../../../extensions/discoveredRouters/discoveredRouters";
import { requestTo } from "../../../extensions/discoveredRouters/requestTo";
import { checkAdminPasswordModel, getAdminPasswordAuthStatus } from "../../../extensions/models/coreModel";
import { isUnanswered } from "../../../extensions/models/requests";
import { conform } from "../../../runtime/schema";
import { t } from "../../../runtime/text/translate";
import type { FailureFields } from "../../../vrex-js/failure";

/** What comes with a refused password: how many tries are left, and how long the next one has to wait */
const Attempts = v.object({
  attemptsRemaining: v.optional(v.number()),
  delayTimeRemaining: v.optional(v.number()),
});

/** "4:05" */
export const clockText = (seconds: number): string =>
  `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, "0")}`;

/**
 * The router takes a wrong admin password only so many times, and each time it waits longer for the next one. This
 * tells the user both, on whichever screen asks for the password.
 */
export class PasswordAttempts {
  readonly #redraw: () => void;
  #line = "";
  /** The line keeps its place from the refusal to the next try: no button moves under a finger as it comes and goes. */
  #hasPlace = false;
  #warning: unknown;
  #timer: ReturnType<typeof setInterval> | undefined;
  /** The question about earlier tries that still waits for its answer */
  #question: object | undefined;

  constructor(redraw: () => void) {
    this.#redraw = redraw;
  }

  /** The router does not look at any password yet, not even at the right one. */
  get areDelayed(): boolean {
    return this.#timer !== undefined;
  }

  /** The error handler puts its messages before the line, so the line always stands. */
  template() {
    return html`
      ${this.#warning ? html`<div class="errorHandlerMessage" role="alert">${this.#warning}</div>` : nothing}
      <p class="countDownTimer" role="timer" ?hidden=${!this.#hasPlace}>${this.#line || nothing}</p>
    `;
  }

  /** Tells what others have tried before, where the router counts. */
  async checkIfAuthStatusSupported(router: DiscoveredRouter): Promise<void> {
    const status = getAdminPasswordAuthStatus;
    if (!status.isSupported(router.info.services)) return;
    const question = {};
    this.#question = question;
    await status.fetch({ isQuiet: true, vrex: requestTo(router) });
    // A try that has been made meanwhile tells more.
    if (this.#question === question && status.isErrorScenario()) this.showRemainingAttemptsWarning();
  }

  showRemainingAttemptsWarning(): void {
    checkAdminPasswordModel.errorHandler.clear();
    this.#warning = getAdminPasswordAuthStatus.getErrorMessage();
    this.#redraw();
    this.startCountDownTimer(Number(getAdminPasswordAuthStatus.get("delayTimeRemaining")));
  }

  clear(): void {
    this.#question = undefined;
    this.#warning = undefined;
    this.#hasPlace = false;
    this.stopCountdownTimer();
  }

  /** Counts by the clock, for a phone that sleeps meanwhile. */
  startCountDownTimer(secondsRemaining = 0, onFinish?: () => void): void {
    if (!secondsRemaining) return;
    this.stopCountdownTimer();
    this.#hasPlace = true;
    const end = Date.now() + secondsRemaining * 1000;
    this.#timer = setInterval(() => {
      const left = Math.round((end - Date.now()) / 1000);
      if (left >= 0) this.#show(t("Try again in: {timeLeft}", { timeLeft: clockText(left) }));
      else {
        this.stopCountdownTimer();
        onFinish?.();
      }
    }, 1000);
    this.#redraw();
  }

  stopCountdownTimer(): void {
    clearInterval(this.#timer);
    this.#timer = undefined;
    this.#line = "";
    this.#redraw();
  }

  /** Tells why the router did not take the password. */
  showRefusal(failure: FailureFields): void {
    const refusal = { ...failure, output: conform(Attempts, failure.output) };
    const model = checkAdminPasswordModel;
    let { result } = refusal;
    // A broken connection has no message of its own, and nobody is signed in whom a connection check would tell.
    if (isUnanswered(failure)) result = "timeout";
    this.clear();
    if (result === "ErrorPasswordCheckDelayed" && !model.notAttemptsLeft(refusal)) {
      // Others were wrong: the router has not looked at this one.
      getAdminPasswordAuthStatus.set({ ...getAdminPasswordAuthStatus.defaults(), ...refusal.output });
      this.showRemainingAttemptsWarning();
      return;
    }
    if (model.isErrorWithCountDownTimer(refusal)) {
      if (model.isLastAttempt(refusal)) result = "ErrorInvalidAdminPasswordLastAttempt";
      else if (model.notAttemptsLeft(refusal)) result = "ErrorAdminAccountLocked";
      const { attemptsRemaining, delayTimeRemaining } = refusal.output ?? {};
      this.startCountDownTimer(delayTimeRemaining, () => {
        if (model.shouldShowAttemptsRemainingText(refusal)) {
          this.#show(t("Remaining attempts: {attemptsRemaining}", { attemptsRemaining }));
        }
      });
    }
    model.errorHandler.receive({ ...refusal, ...(result && { result }) }, undefined, { source: "loginFail" });
  }

  #show(line: string): void {
    if (line === this.#line) return;
    this.#line = line;
    this.#redraw();
  }
}
