/*
 * Runs the second factor: it issues verification tokens, sends codes for them, checks what the
 * user enters and manages an account's methods. `Tickets` holds the state between the steps. A
 * token has to be issued first, then the challenge puts a code on its ticket, then `check`
 * compares the entry and uses the ticket up. Adding a method follows the same path and ends in
 * `addMethod`.
 */
import type { Clock } from "../clock";
import type { Account, CodeMethod } from "./accounts";
import { type CloudCall, CloudRefusal, type CloudService } from "./service";
import { requireApp } from "./tokens";

const attempts = 5;
const lifetime = 15 * 60_000;

/** One attempt at a second factor, named by its verification token */
interface Ticket {
  account: Account;
  expiresAt: number;
  failures: number;
  /**
   * Missing until a challenge has been asked for, and so is the method.
   */
  code?: string;
  method?: CodeMethod;
}

/**
 * Split so that the outcome "right" guarantees a ticket to the caller, while an expired one has
 * none to give.
 */
type Checked =
  { outcome: "right"; ticket: Ticket } | { outcome: "expired" | "spent" | "wrong"; ticket?: Ticket };

export class Tickets {
  readonly #tickets = new Map<string, Ticket>();
  #count = 0;
  readonly #clock: Clock;

  constructor(clock: Clock) {
    this.#clock = clock;
  }

  issue(account: Account): string {
    const token = `verification-${++this.#count}`;
    this.#tickets.set(token, { account, expiresAt: this.#clock.now() + lifetime, failures: 0 });
    return token;
  }

  /** Nothing once it has expired */
  find(token: unknown): Ticket | undefined {
    const ticket = this.#tickets.get(String(token));
    // At exactly `expiresAt` the ticket no longer counts.
    return ticket && this.#clock.now() < ticket.expiresAt ? ticket : undefined;
  }

  /** Too many wrong codes spend the ticket; the right one uses it up. */
  check(token: unknown, code: unknown): Checked {
    const ticket = this.find(token);
    if (!ticket) return { outcome: "expired" };
    if (ticket.failures >= attempts) return { outcome: "spent", ticket };
    // Without the check for undefined, a request that has no code would match a ticket that has
    // none yet.
    if (ticket.code !== undefined && code === ticket.code) {
      // Entering the same code again therefore gives "expired".
      this.#tickets.delete(String(token));
      return { outcome: "right", ticket };
    }
    ticket.failures++;
    // The fifth wrong code already reports "spent", not "wrong".
    return { outcome: ticket.failures >= attempts ? "spent" : "wrong", ticket };
  }

  /**
   * The count goes on, so a token from before is not issued a second time.
   */
  expire(): void {
    this.#tickets.clear();
  }
}

/** These services name their errors without a list around them. */
const refuse = (code: string): never => {
  throw new CloudRefusal(400, { code });
};

/**
 * Pads with zeros at the front, so 42 becomes "000042".
 */
const newCode = (): string => String(Math.floor(Math.random() * 1_000_000)).padStart(6, "0");

const masked = (target: string): string =>
  target.includes("@") ? target.replace(/^(.)[^@]*/, "$1***") : target.slice(-4);

const refusedCodes = {
  expired: "INVALID_VERIFICATION_EXPIRED",
  spent: "EXCEED_MAX_RETRIES",
  wrong: "INCORRECT_OTP",
};

const own = ({ account }: CloudCall): Account => account ?? refuse("INVALID_SESSION_TOKEN");

export const codeService: CloudService = {
  /** Sends a code. The home's log is the mailbox, and the phone's messages too. */
  "POST /authorization-service/oauth/challenge": (call) => {
    requireApp(call);
    const { cloud, body } = call;
    const ticket = cloud.tickets.find(body.verificationToken) ?? refuse("INVALID_VERIFICATION_TOKEN");
    // A new code does not reset the failures, so a spent ticket gets none.
    if (ticket.failures >= attempts) refuse("EXCEED_MAX_RETRIES");
    ticket.method = body.communicationMethod === "sms" ? "SMS" : "EMAIL";
    // Replaces an earlier code: just the latest one works.
    ticket.code = newCode();
    const { username, preferences } = ticket.account;
    const phone = preferences.mobile?.phoneNumber ?? "phone";
    cloud.write(ticket.method === "SMS" ? phone : username, "Your verification code", { code: ticket.code });
    return {};
  },

  "GET /user-service/rest/accounts/*/masked-mfa-methods": ({ cloud, params: [username = ""] }) => {
    // An unknown username gets an empty list, not an error.
    const account = cloud.accounts.get(username);
    return (account?.methods ?? []).map(({ method, target }) => ({ method, target: masked(target) }));
  },
  "GET /user-service/rest/accounts/self/mfa-methods": (call) => {
    const { methods } = own(call);
    return methods.length > 0 ? methods : refuse("MFA_NOT_ENABLED");
  },
  "POST /user-service/rest/accounts/self/mfa-methods": (call) => ({
    verificationToken: call.cloud.tickets.issue(own(call)),
  }),
  "DELETE /user-service/rest/accounts/self/mfa-methods/*": (call) => {
    const account = own(call);
    const others = account.methods.filter(({ id }) => id !== call.params[0]);
    // Equal lengths mean that no method had this id.
    if (others.length === account.methods.length) refuse("MFA_METHOD_NOT_FOUND");
    account.methods = others;
    return {};
  },
  "POST /user-service/rest/accounts/self/mfa-validate": (call) => {
    const account = own(call);
    const { outcome, ticket } = call.cloud.tickets.check(call.body.verificationToken, call.body.otp);
    if (outcome !== "right") return refuse(refusedCodes[outcome]);
    const { method = "EMAIL" } = ticket;
    // Runs after `check`, so a duplicate has used up its ticket all the same.
    if (account.methods.some((known) => known.method === method)) refuse("DUPLICATED_MFA_METHOD");
    account.addMethod(method);
    return {};
  },
};
