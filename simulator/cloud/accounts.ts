import { type CloudService, refuse } from "./service";

const attempts = 5;

/** Somebody's account with the maker. */
export class Account {
  readonly username: string;
  password: string;
  status = "ACTIVE";
  preferences: Record<string, unknown> = {
    locale: { language: "en", country: "US" },
    newsletterOptIn: false,
    mfaEnabled: false,
  };
  #failures = 0;

  constructor(username: string, password: string) {
    this.username = username;
    this.password = password;
  }

  get isLocked(): boolean {
    return this.#failures >= attempts;
  }

  check(password: unknown): boolean {
    const isRight = !this.isLocked && password === this.password;
    this.#failures = isRight ? 0 : this.#failures + 1;
    return isRight;
  }

  get record() {
    return { username: this.username, firstName: "-", lastName: "-", preferences: this.preferences };
  }
}

export const accountService: CloudService = {
  "GET /user-service/rest/accounts/self": ({ account }) => ({ account: account?.record }),
  "GET /user-service/rest/accounts/self/preferences": ({ account }) => ({
    preferences: account?.preferences,
  }),
  "PUT /user-service/rest/accounts/self/preferences": ({ account, body }) => {
    Object.assign(account?.preferences ?? {}, body.preferences);
    return {};
  },
  "GET /user-service/rest/accounts/*/status": ({ cloud, params: [username = ""] }) => {
    const account = cloud.accounts.get(username) ?? refuse("ACCOUNT_NOT_FOUND", 404);
    return { account: { status: account.status } };
  },
  "POST /user-service/rest/accounts/*/passwordresets": ({ cloud, params: [username = ""] }) =>
    cloud.accounts.has(username) ? {} : refuse("ACCOUNT_NOT_FOUND", 404),
  "POST /user-service/rest/verifications": () => ({}),
};
