import * as v from "valibot";
import { routerTimeToDate } from "../../corvex-lib/corvex-util/time";
import type { Answer } from "../../corvex-lib/corvex-vrex/contract";
import type { FieldConfig } from "../../corvex-lib/vrex-field-config/field";
import { create } from "../../runtime/create";
import { conform } from "../../runtime/schema";
import { type MarkupText, markupText } from "../../runtime/text/translate";
import { type FailureFields, failureOf } from "../../vrex-js/failure";
import type { ErrorTable } from "../errorHandler/errorTable";
import { countsAttempts } from "./adminPasswordModels";
import { getLocalTime } from "./localeModel";
import { VantrelModel } from "./vantrelModel";

interface ResetCode {
  resetCode: string;
  isResetCodeValid: boolean;
  isPinComplete: boolean;
  /** From when the end of a lock-out is counted */
  currentTime?: Date;
  digit1?: string;
  digit2?: string;
  digit3?: string;
  digit4?: string;
  digit5?: string;
}

/** What comes with a refused key */
const Lockout = v.object({
  attemptsRemaining: v.optional(v.number()),
  isLockoutIndefinite: v.optional(v.boolean()),
  lockoutExpirationTime: v.optional(v.string()),
});
export const lockoutOf = ({ output }: FailureFields) => conform(Lockout, output) ?? {};

const digits = ["digit1", "digit2", "digit3", "digit4", "digit5"] as const;
const forEachDigit = <T>(value: T) => Object.fromEntries(digits.map((digit) => [digit, value]));
const afterPin = { element: ".pinError", attach: "after" } as const;
const locked = markupText(
  'Access locked. Too many failed attempts.<br><span class="localAccessLocked">How to regain access</span>',
);
const noTriesLeft = markupText("You've run out of tries for now.");

/** The recovery key that is printed on the bottom of the router. */
class ResetCodeModel extends VantrelModel<ResetCode> {
  override readonly setCommand = "/nodes/setup/VerifyRouterResetCode";
  override sendSettings = { noRetries: true };
  /** The recovery screen first has the message written for the failure. */
  override hasCustomErrorHandler = true;
  override defaults = (): ResetCode => ({ resetCode: "", isResetCodeValid: false, isPinComplete: false });
  override formBuilder: FieldConfig = forEachDigit({ maxlength: 1 });
  override validation = {
    ...forEachDigit({ integer: true as const }),
    resetCode: { minLength: digits.length },
  };
  override errorHandlerConfig: ErrorTable = {
    ErrorConsecutiveInvalidResetCodeEntered: {
      ...afterPin,
      message: markupText("You've run out of tries for now. Hours remaining: {numberOfHours}"),
    },
    ErrorInvalidResetCode: { ...afterPin, message: markupText("Tries remaining: {retryLimit}") },
  };

  override initialize(): void {
    super.initialize();
    for (const digit of digits) this.on(`change:${digit}`, this.updateResetCode, this);
    this.on("errorPin", (refusal) => this.handleFailure(failureOf(refusal)));
  }

  updateResetCode(): void {
    const resetCode = digits.map((digit) => this.attributes[digit] ?? "").join("");
    this.set({ resetCode, isPinComplete: resetCode.length === digits.length });
  }

  override parse({ result }: Answer) {
    return { isResetCodeValid: result === "OK" };
  }

  override toJSON() {
    return { resetCode: this.attributes.resetCode };
  }

  /** Writes the message for a failure. `services`: of the router that refused. */
  handleFailure(failure: FailureFields, services?: readonly string[]): void {
    const { attemptsRemaining, isLockoutIndefinite, lockoutExpirationTime } = lockoutOf(failure);
    const name = failure.result?.replace(/^_/, "");
    if (name === "ErrorInvalidResetCode")
      this.#say(name, this.#refusal(attemptsRemaining, countsAttempts(services)), { attemptsRemaining });
    if (name !== "ErrorConsecutiveInvalidResetCodeEntered") return;
    const numberOfHours = lockoutExpirationTime ? this.getExpirationHours(lockoutExpirationTime) : 0;
    if (isLockoutIndefinite) this.#say(name, locked);
    // A router that has just started may not know the time yet.
    else if (!(numberOfHours > 0)) this.#say(name, noTriesLeft);
    else {
      this.#say(name, markupText("You've run out of tries for now. Hours remaining: {numberOfHours}"), {
        numberOfHours,
      });
    }
  }

  /** The hours of a lock-out that are left, begun ones included. */
  getExpirationHours(expiration: string): number {
    const { currentTime = new Date() } = this.attributes;
    return Math.ceil((routerTimeToDate(expiration).getTime() - currentTime.getTime()) / 3_600_000);
  }

  async getCurrentRouterDate(): Promise<void> {
    await getLocalTime.fetch({ isQuiet: true });
    this.set("currentTime", routerTimeToDate(getLocalTime.get("currentTime")));
  }

  #refusal(attemptsRemaining: number | undefined, locksSoon: boolean): MarkupText {
    if (attemptsRemaining === undefined) return markupText("Hmm, that didn't work.");
    if (attemptsRemaining === 0) return locksSoon ? locked : noTriesLeft;
    if (attemptsRemaining === 1 && locksSoon) {
      return markupText(
        "Incorrect recovery key. Access will be locked to protect you if the next attempt is incorrect.",
      );
    }
    return markupText("That key didn't work. Check it and try again. Tries remaining: {attemptsRemaining}");
  }

  #say(name: string, message: MarkupText, replacements: Record<string, unknown> = {}): void {
    this.errorHandlerConfig[name] = { ...this.errorHandlerConfig[name], message, replacements };
  }
}

export const resetCodeModel = create(ResetCodeModel);
