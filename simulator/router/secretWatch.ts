import type { Member } from "./protocol";
import type { Router } from "./router";

/** Tests load the simulator anew and again, so the list lives outside its modules. */
const shared = globalThis as { strayedSecrets?: string[] };
shared.strayedSecrets ??= [];

/** Every secret that has reached a router of another home. Each test fails that leaves an entry here. */
export const strayedSecrets = shared.strayedSecrets;

/** Notices when a router receives the password, recovery key or account token of another home. */
export class SecretWatch {
  readonly #router: Router;
  /** A password that it has had is its own, also after a change. */
  readonly #passwords = new Set<string>();

  constructor(router: Router) {
    this.#router = router;
  }

  checkHeader(authorization = ""): void {
    const [kind, value = ""] = authorization.split(" ");
    if (kind === "Token") this.#checkToken(value);
    else
      this.#checkPassword(
        Buffer.from(value, "base64")
          .toString()
          .replace(/^admin:/, ""),
      );
  }

  checkBody(members: readonly Member[]): void {
    for (const { path, request } of members) {
      const { adminPassword, resetCode } = (request ?? {}) as { adminPassword?: string; resetCode?: string };
      // A new password may well be that of the router before.
      if (path === "/core/CheckAdminPassword") this.#checkPassword(adminPassword ?? "");
      if (resetCode === this.#router.recovery.key) continue;
      if (this.#router.world.routers.some(({ recovery }) => recovery.key === resetCode))
        this.#note("recovery key");
    }
  }

  #checkPassword(password: string): void {
    const { account, world } = this.#router;
    if (this.#passwords.add(account.password).has(password)) return;
    if (world.routers.some((other) => other.account.password === password)) this.#note("admin password");
  }

  /** The home's own router may have left the account without the app's knowing. */
  #checkToken(token: string): void {
    const { world, networkId } = this.#router;
    if (this.#router === world.router) return;
    const owner = world.cloud.networks.find((network) => network.networkId === networkId)?.owner;
    const account = world.cloud.sessions.accountOf(token);
    if (!owner || (account && account !== owner)) this.#note("account token");
  }

  #note(secret: string): void {
    const what = `router ${this.#router.node.serialNumber} got the ${secret} of another home`;
    strayedSecrets.push(what);
    this.#router.world.log.add("alarm", what);
  }
}
