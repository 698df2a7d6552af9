/*
 * Keeps a user's password, failed sign-ins, second factors and preferences, and answers the
 * account requests that read or change them. Handlers that act on an existing account find it by
 * session with `own` or by the name in the path with `namedIn`; both throw a refusal when there is
 * none. New preferences go through `change`, which keeps the phone number and the SMS method in
 * step. Accounts live in `cloud.accounts` under their username, and mails leave through
 * `cloud.write`.
 */
import { randomUUID } from "node:crypto";
import { type CloudCall, type CloudService, refuse } from "./service";

const attempts = 5;
const days = 24 * 3_600_000;

export type CodeMethod = "EMAIL" | "SMS";

/** A way to get a one-time code */
export interface Method {
  id: string;
  method: CodeMethod;
  target: string;
}

/** A phone that needs no code for a while */
interface RememberedPhone {
  secret: string;
  /**
   * A point in time in milliseconds, not a duration.
   */
  until: number;
}

interface Preferences {
  locale: { language: string; country: string };
  newsletterOptIn: boolean | string;
  mobile?: { countryCode: string; phoneNumber: string };
  notifications?: { notification: { type: string; value: string }[] };
  [name: string]: unknown;
}

/** Somebody's account with the maker. */
export class Account {
  readonly username: string;
  password: string;
  firstName = "-";
  lastName = "-";
  /** "ACTIVE", or what keeps its user out: "PENDING", "DISABLED", "SECURITY_LOCK" */
  status = "ACTIVE";
  readonly preferences: Preferences = {
    locale: { language: "en", country: "US" },
    newsletterOptIn: false,
  };
  /** With one of them, a sign-in takes a code too. */
  methods: Method[] = [];
  readonly phones = new Map<string, RememberedPhone>();
  #failures = 0;

  constructor(username: string, password: string) {
    this.username = username;
    this.password = password;
  }

  /**
   * Four wrong passwords and then the right one bring the count back to 0. After a fifth wrong one
   * `check` refuses the right password too and goes on counting, so signing in cannot end the
   * lock; `changePassword` does.
   */
  get isLocked(): boolean {
    return this.#failures >= attempts;
  }

  /** Older passwords are shorter than today's rules want them. */
  get isTooSimple(): boolean {
    // Ten characters or more, with a lower-case letter, a capital, a digit and a special
    // character. An underscore does not count as special, because `\w` includes it.
    return (
      this.password.length < 10 ||
      ![/[a-z]/, /[A-Z]/, /\d/, /[^\w\s]/].every((rule) => rule.test(this.password))
    );
  }

  check(password: unknown): boolean {
    const isRight = !this.isLocked && password === this.password;
    this.#failures = isRight ? 0 : this.#failures + 1;
    return isRight;
  }

  /** Lifts a lock and forgets every remembered phone. */
  changePassword(password: string): void {
    this.password = password;
    this.#failures = 0;
    this.phones.clear();
  }

  addMethod(method: CodeMethod): void {
    // A text message needs a number to go to, so an account without one gets a sample number. One
    // that is already there stays.
    if (method === "SMS") this.preferences.mobile ??= { countryCode: "+1", phoneNumber: "2025550143" };
    const target = method === "EMAIL" ? this.username : (numberOf(this.preferences.mobile) ?? "");
    // The target is copied here and does not follow later changes of the number, which is why
    // `change` drops the SMS method when the number changes. The first method of an account gets
    // an id such as "email-1".
    this.methods.push({ id: `${method.toLowerCase()}-${this.methods.length + 1}`, method, target });
  }

  remember(now: number): { user_agent_id: string; secret: string } {
    const [user_agent_id, secret] = [randomUUID(), randomUUID()];
    this.phones.set(user_agent_id, { secret, until: now + 30 * days });
    return { user_agent_id, secret };
  }

  get record() {
    const { username, firstName, lastName, preferences, methods } = this;
    // Leaves out the password, the status and the remembered phones. `mfaEnabled` is worked out
    // from the methods at each reading and comes last, so it wins over a stored preference of that
    // name.
    return { username, firstName, lastName, preferences: { ...preferences, mfaEnabled: methods.length > 0 } };
  }
}

const numberOf = (mobile: Preferences["mobile"]) => mobile && mobile.countryCode + mobile.phoneNumber;

/** An empty phone number spoils everything that comes with it. Another number ends the codes by text message. */
function change(account: Account, preferences: Partial<Preferences> = {}): void {
  // `mfaEnabled` is taken out because it is derived from the methods and must not be stored.
  // Setting it to false removes the methods; true has no effect here.
  const { mfaEnabled, ...others } = preferences;
  // Comes before the first assignment, so a refused request leaves the account as it was.
  if (others.mobile && !others.mobile.phoneNumber) refuse("INVALID_PARAMETER");
  if (mfaEnabled === false) account.methods = [];
  // Has to run before the new preferences are copied in, or the old number would be gone and the
  // two would always match.
  if (others.mobile && numberOf(others.mobile) !== numberOf(account.preferences.mobile)) {
    account.methods = account.methods.filter(({ method }) => method !== "SMS");
  }
  Object.assign(account.preferences, others);
}

const own = ({ account }: CloudCall): Account => account ?? refuse("INVALID_SESSION_TOKEN", 401);
const namedIn = ({ cloud, params: [username = ""] }: CloudCall): Account =>
  cloud.accounts.get(username) ?? refuse("ACCOUNT_NOT_FOUND", 404);

export const accountService: CloudService = {
  "GET /user-service/rest/accounts/self": (call) => ({ account: own(call).record }),
  "PUT /user-service/rest/accounts/self": (call) => {
    const { firstName, lastName, preferences } = (call.body.account ?? {}) as Partial<Account>;
    const account = own(call);
    // Goes before the names, so that a refused phone number keeps them from being saved too. Names
    // missing from the request become "-".
    change(account, preferences);
    Object.assign(account, { firstName: firstName ?? "-", lastName: lastName ?? "-" });
    return { account: account.record };
  },
  "GET /user-service/rest/accounts/self/preferences": (call) => ({
    preferences: own(call).record.preferences,
  }),
  "PUT /user-service/rest/accounts/self/preferences": (call) => {
    change(own(call), call.body.preferences as Preferences);
    return {};
  },

  "GET /user-service/rest/accounts/*/status": (call) => {
    const { status } = namedIn(call);
    return { account: { status: status === "PENDING" ? "ACTIVE_VERIFICATION_PENDING" : status } };
  },
  /** The rest happens on a web page: see the order `accountGetsPassword`. */
  "POST /user-service/rest/accounts/*/passwordresets": (call) => {
    const { username } = namedIn(call);
    call.cloud.write(username, "Choose a new password");
    return {};
  },
  "POST /user-service/rest/verifications": ({ cloud, body }) => {
    const { parameters = [] } = (body.verification ?? {}) as {
      parameters?: { parameter: { value: string } }[];
    };
    for (const { parameter } of parameters) cloud.write(parameter.value, "Is this your address?");
    return {};
  },

  "POST /user-service/rest/v2/accounts/u": ({ cloud, body }) => {
    const { username, password } = (body.account ?? {}) as Partial<Account>;
    if (!username || !password) return refuse("MISSING_PARAMETER");
    if (!/^\S+@\S+\.\S+$/.test(username)) refuse("INVALID_PARAMETER");
    if (cloud.accounts.has(username)) refuse("ACCOUNT_ALREADY_EXISTS");
    const account = cloud.addAccount(username, password);
    // It works for 48 hours before the address has to be confirmed.
    account.status = "ACTIVE_VERIFICATION_PENDING";
    cloud.write(username, "Welcome! Is this your address?");
    return { account: account.record };
  },
  "POST /user-service/rest/v2/accounts/self/passwordchanges": (call) => {
    const account = own(call);
    const { newPassword = "", currentPassword } = (call.body.passwordChange ?? {}) as Record<string, string>;
    // Compares directly and not through `check`, so a wrong entry here does not count towards the
    // lock.
    if (currentPassword !== account.password) refuse("INVALID_CURRENT_PASSWORD");
    // A throwaway account lends its password rule to the new password. A missing one is the empty
    // string and fails by its length.
    if (new Account("", newPassword).isTooSimple) refuse("PASSWORD_COMPLEXITY_ERROR");
    account.changePassword(newPassword);
    call.cloud.sessions.closeAll(account);
    return {};
  },
  "POST /user-service/rest/accountdeletion": ({ cloud, body }) => {
    const { username = "", password } = (body.account ?? {}) as Partial<Account>;
    const account = cloud.accounts.get(username);
    // Goes through `check`, so wrong passwords here count towards the same lock as those at
    // sign-in. An unknown username gets the same answer as a wrong password.
    if (!account?.check(password)) return refuse("INVALID_ACCOUNT_CREDENTIALS");
    cloud.accounts.delete(username);
    cloud.sessions.closeAll(account);
    return {};
  },
};
