/*
 * Signs users in and keeps their sessions. The token request is checked for its Basic header, then
 * goes by grant type to the password, the code or the refresh token, and success on any of these
 * paths ends in `Sessions.open`. Where a code is needed, the password step refuses with a ticket
 * that `withCode` later checks. Failures leave through `refuse`, which throws, so nothing after it
 * runs.
 */
import { createHmac } from "node:crypto";
import type { Clock } from "../clock";
import type { Account } from "./accounts";
import { type CloudCall, CloudRefusal, type CloudService } from "./service";

interface Session {
  account: Account;
  access: string;
  refresh: string;
  /** When all services of the cloud know the access token */
  knownAt: number;
  expiresAt: number;
}

/**
 * In seconds, as `expires_in` reports it; `open` multiplies by 1000 for the clock.
 */
const lifetime = 2 * 3600;

/** Who is signed in. An access token expires, its refresh token gets a new one. */
export class Sessions {
  readonly #sessions = new Set<Session>();
  #count = 0;
  readonly #clock: Clock;
  /** Milliseconds until the other services know a new access token */
  spreadTime = 0;

  constructor(clock: Clock) {
    this.#clock = clock;
  }

  open(account: Account) {
    // Both kinds share one counter, so no number comes twice: the first session gets access-1 and
    // refresh-2, the next access-3 and refresh-4.
    const [access, refresh] = ["access", "refresh"].map((kind) => `${kind}-${++this.#count}`) as [
      string,
      string,
    ];
    const now = this.#clock.now();
    // The spread time delays the start without moving the end. With 5000, a token works from 5
    // seconds after now until 7200 seconds after now.
    const times = { knownAt: now + this.spreadTime, expiresAt: now + lifetime * 1000 };
    this.#sessions.add({ account, access, refresh, ...times });
    return { access_token: access, refresh_token: refresh, expires_in: lifetime };
  }

  accountOf(token: string | undefined): Account | undefined {
    const session = [...this.#sessions].find(({ access }) => access === token);
    const now = this.#clock.now();
    // The start counts as valid, the end doesn't.
    return session && session.knownAt <= now && now < session.expiresAt ? session.account : undefined;
  }

  /** Ends the session of either token and tells whose it was. */
  close(token: unknown): Account | undefined {
    // Expiry plays no part here, so a refresh token still finds its session after the access token
    // has run out. An undefined token matches none.
    const session = [...this.#sessions].find(({ access, refresh }) => access === token || refresh === token);
    if (session) this.#sessions.delete(session);
    return session?.account;
  }

  closeAll(account: Account): void {
    for (const session of this.#sessions) if (session.account === account) this.#sessions.delete(session);
  }

  /** The refresh tokens stay good. */
  expire(): void {
    // Since the end is exclusive, setting it to now stops the access tokens at once. The sessions
    // stay in the set, where `close` can find them by refresh token.
    for (const session of this.#sessions) session.expiresAt = this.#clock.now();
  }

  /** The cloud forgets everybody. */
  clear(): void {
    this.#sessions.clear();
  }
}

/**
 * Here `error` is a plain string at the top of the body, unlike the nested list that `refuse` in
 * service.ts builds.
 */
const refuse = (error: string, fields: object = {}, status = 400): never => {
  throw new CloudRefusal(status, { error, ...fields });
};

/** Only the app itself may ask for tokens. */
export function requireApp({ headers }: CloudCall): void {
  if (!headers.get("Authorization")?.startsWith("Basic ")) refuse("invalid_client", {}, 401);
}

/** What keeps a user out although the password is right */
const obstacles: Record<string, string> = {
  PENDING: "account_pending",
  DISABLED: "account_disabled",
  SECURITY_LOCK: "account_security_lock",
};

/** A remembered phone signs user name, password and time with the secret that it once got. */
function isSigned({ phones }: Account, { cloud, headers, body }: CloudCall): boolean {
  const now = cloud.world.clock.now();
  const phone = phones.get(headers.get("X-Vantrel-User-Agent-Id") ?? "");
  // Encoding keeps a value from being mistaken for the separators of the message: "a&b" becomes
  // "a%26b".
  const [username, password] = [body.username, body.password].map((value) =>
    encodeURIComponent(String(value)),
  );
  const time = headers.get("X-Vantrel-Timestamp");
  const message = `grant_type=password\nusername=${username}&password=${password}\n${time}`;
  // Up to five minutes off in either direction. An absent time reads as 0 and an unreadable one as
  // NaN, and neither counts as fresh.
  const isFresh = Math.abs(now - Number(time)) < 300_000;
  const signature = phone && createHmac("sha256", phone.secret).update(message).digest("hex");
  return (
    phone !== undefined && now < phone.until && isFresh && signature === headers.get("X-Vantrel-Signature")
  );
}

/**
 * The order decides which error shows: the password comes first, then the account's status, then
 * the password's simplicity, and the second factor last.
 */
function withPassword(call: CloudCall) {
  const { cloud, headers, body } = call;
  const account = cloud.accounts.get(String(body.username)) ?? refuse("invalid_credentials");
  if (!account.check(body.password)) refuse(account.isLocked ? "account_locked_out" : "invalid_credentials");
  const obstacle = obstacles[account.status];
  if (obstacle) refuse(obstacle);
  if (account.isTooSimple) refuse("password_complexity_error");
  const hasSignature = headers.has("X-Vantrel-Signature");
  const needsCode = account.methods.length > 0;
  // A valid signature replaces the code. A bad one is refused even if the account needs no code;
  // if it does need one, the refusal carries a ticket, so the sign-in can go on with a code.
  if (needsCode || hasSignature) {
    if (hasSignature && isSigned(account, call)) return cloud.sessions.open(account);
    const ticket = needsCode ? { verification_token: cloud.tickets.issue(account) } : {};
    refuse(hasSignature ? "invalid_signature" : "mfa_required", ticket);
  }
  return cloud.sessions.open(account);
}

const refusedCodes = {
  expired: "verification_token_expired",
  spent: "otp_retry_exceeded",
  wrong: "invalid_verification_token_or_otp",
};

function withCode({ cloud, body }: CloudCall) {
  const { verification_token, otp, remember_user_agent } = body;
  const { outcome, ticket } = cloud.tickets.check(verification_token, otp);
  if (outcome !== "right") return refuse(refusedCodes[outcome]);
  // Form values are text, hence the comparison with "true". What `remember` returns is added to
  // the tokens in the answer.
  const phone = remember_user_agent === "true" ? ticket.account.remember(cloud.world.clock.now()) : {};
  return { ...cloud.sessions.open(ticket.account), ...phone };
}

export const tokenService: CloudService = {
  "POST /authorization-service/oauth/v2/token": (call) => {
    requireApp(call);
    const { cloud, query, body } = call;
    const grant = query.get("grant_type") ?? "";
    if (grant === "password") return withPassword(call);
    if (/^http:\/\/[^/]+\/grant\/mfa-validate$/.test(grant)) return withCode(call);
    if (grant !== "refresh_token") return refuse("unsupported_grant_type");
    // The old session is closed before the new one opens, so a refresh token works once. One that
    // finds no session is refused.
    return cloud.sessions.open(cloud.sessions.close(body.refresh_token) ?? refuse("invalid_grant"));
  },
  "POST /authorization-service/oauth/revoke": ({ cloud, body }) => {
    // An unknown token gets the same empty answer as a known one.
    cloud.sessions.close(body.refresh_token ?? body.access_token);
    return {};
  },
};
