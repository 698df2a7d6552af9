import type { Account } from "./accounts";
import { CloudRefusal, type CloudService } from "./service";

interface Session {
  account: Account;
  access: string;
  refresh: string;
  expiresAt: number;
}

const lifetime = 2 * 3600;

/** Who is signed in. An access token expires, its refresh token gets a new one. */
export class Sessions {
  readonly #sessions = new Set<Session>();
  #count = 0;

  open(account: Account) {
    const [access, refresh] = ["access", "refresh"].map((kind) => `${kind}-${++this.#count}`) as [
      string,
      string,
    ];
    this.#sessions.add({ account, access, refresh, expiresAt: Date.now() + lifetime * 1000 });
    return { access_token: access, refresh_token: refresh, expires_in: lifetime };
  }

  accountOf(token: string | undefined): Account | undefined {
    const session = [...this.#sessions].find(({ access }) => access === token);
    return session && Date.now() < session.expiresAt ? session.account : undefined;
  }

  /** Ends the session of either token and tells whose it was. */
  close(token: unknown): Account | undefined {
    const session = [...this.#sessions].find(({ access, refresh }) => access === token || refresh === token);
    if (session) this.#sessions.delete(session);
    return session?.account;
  }

  /** The cloud forgets everybody, as it does when a password changes. */
  clear(): void {
    this.#sessions.clear();
  }
}

const refuse = (error: string): never => {
  throw new CloudRefusal(400, { error });
};

export const tokenService: CloudService = {
  "POST /authorization-service/oauth/v2/token": ({ cloud, query, body }) => {
    const grant = query.get("grant_type");
    if (grant === "refresh_token") {
      return cloud.sessions.open(cloud.sessions.close(body.refresh_token) ?? refuse("invalid_grant"));
    }
    if (grant !== "password") return refuse("unsupported_grant_type");
    const account = cloud.accounts.get(String(body.username)) ?? refuse("invalid_credentials");
    if (!account.check(body.password))
      refuse(account.isLocked ? "account_locked_out" : "invalid_credentials");
    return cloud.sessions.open(account);
  },
  "POST /authorization-service/oauth/revoke": ({ cloud, body }) => {
    cloud.sessions.close(body.refresh_token ?? body.access_token);
    return {};
  },
};
