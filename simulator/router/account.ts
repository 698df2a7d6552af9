import type { AdminPasswordAuthStatus } from "../../src/corvex-lib/corvex-vrex/actions/core";
import type { Clock } from "../clock";
import type { Home } from "../home";

/** Of every router as it leaves the factory */
export const factoryPassword = "vexor";

const attempts = 5;
/** Seconds that the router waits after the first, second… wrong password. The last one locks. */
const delays = [5, 10, 30, 60];

/** The router's one account. Wrong passwords make it slower, then lock it. */
export class AdminAccount {
  password: string;
  hint: string;
  isSetByUser = true;
  /** The router has replaced the factory password by one that nobody knows. */
  isRandom = false;
  #failures = 0;
  #blockedUntil = 0;
  /** Milliseconds until the router opens with a new password. After a recovery it always needs a moment. */
  settlingTime = 0;
  #settledAt = 0;
  readonly #clock: Clock;

  constructor({ adminPassword, passwordHint }: Home["router"], clock: Clock) {
    this.#clock = clock;
    this.password = adminPassword;
    this.hint = passwordHint;
  }

  get status(): AdminPasswordAuthStatus {
    return {
      attemptsRemaining: attempts - this.#failures,
      delayTimeRemaining: Math.max(0, Math.ceil((this.#blockedUntil - this.#clock.now()) / 1000)),
    };
  }

  get isDefault(): boolean {
    return !this.isSetByUser && !this.isRandom;
  }

  get isLocked(): boolean {
    return this.#failures >= attempts;
  }

  /** Counts: a wrong password brings the lock nearer, the right one resets it. */
  check(password: string): "right" | "wrong" | "delayed" {
    if (this.isLocked || this.#clock.now() < this.#blockedUntil) return "delayed";
    if (password === this.password) {
      this.#failures = 0;
      return "right";
    }
    this.fail();
    return "wrong";
  }

  fail(): void {
    this.#blockedUntil = this.#clock.now() + (delays[this.#failures] ?? 0) * 1000;
    this.#failures++;
  }

  /** Whether an authorization header opens the account. Does not count. */
  accepts(authorization: string | undefined): boolean {
    const expected = `Basic ${Buffer.from(`admin:${this.password}`).toString("base64")}`;
    return !this.isLocked && this.#clock.now() >= this.#settledAt && authorization === expected;
  }

  change(password: string, hint: string | undefined): void {
    this.password = password;
    if (hint !== undefined) this.hint = hint;
    this.isSetByUser = true;
    this.#settledAt = this.#clock.now() + this.settlingTime;
  }

  /** A new password set with the recovery key: opens a locked account too. */
  recover(password: string, hint: string): void {
    this.change(password, hint);
    this.#failures = 0;
    this.#blockedUntil = 0;
    this.#settledAt = this.#clock.now() + 1500;
  }
}

/** The five digits on the bottom of the router. */
export class RecoveryKey {
  readonly key: string;
  readonly #clock: Clock;
  #failures = 0;
  #lockedUntil = 0;
  /** How long the router refuses every key once the tries are used up */
  lockoutHours = 24;

  constructor(key: string, clock: Clock) {
    this.#clock = clock;
    this.key = key;
  }

  get attemptsRemaining(): number {
    return attempts - this.#failures;
  }

  /** When keys are accepted again; `Infinity` for never, nothing while they are. */
  get lockedUntil(): number | undefined {
    return this.#clock.now() < this.#lockedUntil ? this.#lockedUntil : undefined;
  }

  check(key: string): boolean {
    if (this.lockedUntil !== undefined) return false;
    if (this.attemptsRemaining === 0) this.#failures = 0;
    if (key === this.key) this.#failures = 0;
    else if (++this.#failures === attempts)
      this.#lockedUntil = this.#clock.now() + this.lockoutHours * 3_600_000;
    return key === this.key;
  }
}
