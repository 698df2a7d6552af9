import type { UserCredentials } from "../../src/extensions/connectivity/credentials";
import type { Account } from "../cloud/accounts";
import { findRouters } from "./hostSearch";
import type { Phone } from "./phone";

interface Message {
  type?: string;
  key?: string;
  data?: unknown;
  id?: number;
  path?: string;
}

/** The iPhone's native host: it keeps every message that it gets in the log and can be made to send any event. */
export class NativeHost {
  readonly #phone: Phone;
  /** It has screens of its own, and says itself when the web view is to move. */
  hasScreens = false;
  /** Who has signed in on the host's own screens: handed to the web view at each start. */
  credentials: UserCredentials | undefined;
  /** Milliseconds until it has a new token for one that has run out; `Infinity` for never */
  renewalTime = 0;
  /** The page has found a router that is not set up yet, and restarts. */
  #goesToSetup = false;

  constructor(phone: Phone) {
    this.#phone = phone;
  }

  receive(action: string, message: unknown): void {
    const { type, key = "", data, id, path } = (message ?? {}) as Message;
    // An iPhone has the kit for usage reports in its host.
    if (type === "mint") {
      this.#phone.exec("MintPlugin", key, data as unknown[]).catch(() => {});
      return;
    }
    this.#phone.world.log.add("host", action, message);
    if (this.hasScreens) return;
    if (action === "navigateNativeView") this.send("navigateFromNative", { path });
    else if (message === "deviceReady") this.#chooseFirstScreen();
    else if (message === "clearCredentials") this.credentials = undefined;
    else if (message === "updateCredentials") this.#takeChanges();
    else if (message === "unknownSessionToken") this.renewToken();
    else if (message === "setupCompleted") this.credentials = this.#storedCredentials();
    else if (type === "session" && key === "nativeGoToSetup") this.#goesToSetup = data === "true";
    else if (type === "discovery") void this.#search(id);
  }

  /** The host shares the secure store with the web view, which may have set up a router or changed its password. */
  #storedCredentials(): UserCredentials {
    return JSON.parse(this.#phone.secrets.get("usercredentials") ?? "{}");
  }

  #takeChanges(): void {
    const stored = this.#storedCredentials();
    const { adminPassword, username, password, token, refresh_token } = stored;
    // The user may have signed in on a screen of the web view.
    if (!this.credentials) {
      if (stored.loginType) this.credentials = stored;
      return;
    }
    if (adminPassword) this.credentials = { ...this.credentials, adminPassword };
    if (token && username === this.credentials.username)
      this.credentials = { ...this.credentials, password, token, refresh_token };
  }

  #chooseFirstScreen(): void {
    const { credentials } = this;
    const goesToSetup = this.#goesToSetup;
    this.#goesToSetup = false;
    const { cloud, newNodes, router: homeRouter } = this.#phone.world;
    if (goesToSetup) this.send("Setup");
    else if (!credentials) this.send("navigateFromNative", { path: "page/vantrel_login" });
    else if (credentials.loginType === "local") {
      const newNode = newNodes.find(({ router }) => router.node.serialNumber === credentials.serialNumber);
      const { networkName: routerFriendlyName, address: ip } = newNode?.router ?? homeRouter;
      this.send("showLocalLoginDashboard", { ...credentials, routerFriendlyName, ip });
    } else {
      this.#openSession(cloud.accounts.get(credentials.username ?? ""));
      this.send("showCloudLoginDashboard", { ...this.credentials });
    }
  }

  #openSession(account: Account | undefined): void {
    const { sessions } = this.#phone.world.cloud;
    const { access_token: token, refresh_token } = account ? sessions.open(account) : {};
    this.credentials = { ...this.credentials, token, refresh_token };
  }

  /** Signs in again. Where that fails it says nothing. */
  renewToken(): void {
    const { cloud, clock } = this.#phone.world;
    clock.after(this.renewalTime, () => {
      const { username = "", password, token, refresh_token } = this.credentials ?? {};
      if (!token || !cloud.isUp || !this.#phone.isOnline) return;
      const named = cloud.accounts.get(username);
      const account = cloud.sessions.close(refresh_token) ?? (named?.check(password) ? named : undefined);
      if (!account) return;
      this.#openSession(account);
      this.send("updateCredentials", { ...this.credentials });
    });
  }

  async #search(id: number | undefined): Promise<void> {
    this.send("discoveryResults", { id, results: await findRouters(this.#phone.routers) });
  }

  send(name: string, fields: Record<string, unknown> = {}): void {
    this.#phone.events.emit("hostEvent", name, fields);
  }
}
