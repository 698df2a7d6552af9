import type { World } from "../world";
import type { Account, CodeMethod } from "./accounts";
import { newNetwork } from "./networks";

/** Whose account an order is about; the home's owner's when it does not say */
interface Whose {
  username?: string;
}

function accountOf({ cloud }: World, { username }: Whose): Account {
  const account = username ? cloud.accounts.get(username) : [...cloud.accounts.values()][0];
  if (!account) throw new Error(`the cloud has no account "${username ?? ""}"`);
  return account;
}

/** What can be ordered of the cloud and its accounts while the home runs. */
export const cloudOrders = {
  cloudGoesDown: ({ cloud }: World) => {
    cloud.isUp = false;
  },
  /**
   * The gateway answers with a page of its own, for all services or for those whose paths begin with `service`. The
   * pictures are still there.
   */
  cloudIsMaintained: ({ cloud }: World, { service = "/", status = 503 } = {}) => {
    cloud.outage = { service, status };
  },
  cloudComesBack: ({ cloud }: World) => {
    cloud.isUp = true;
    cloud.outage = undefined;
  },
  /** From now on the other services know a new token only after so many seconds. */
  tokensSpread: ({ cloud }: World, { seconds }: { seconds: number }) => {
    cloud.sessions.spreadTime = seconds * 1000;
  },
  /** All tokens of the signed-in users, or only those that can be refreshed */
  tokensExpire: ({ cloud }: World, { refreshToo = false }: { refreshToo?: boolean } = {}) => {
    if (refreshToo) cloud.sessions.clear();
    else cloud.sessions.expire();
  },
  /** From now on a mail or text message, such as one with a code, takes so long to arrive. */
  mailsTake: ({ cloud }: World, { seconds }: { seconds: number }) => {
    cloud.deliveryTime = seconds * 1000;
  },
  /** Codes that were sent before are too old. */
  codesExpire: ({ cloud }: World) => cloud.tickets.expire(),

  accountIsMade({ cloud }: World, { username, password }: { username: string; password: string }) {
    cloud.addAccount(username, password);
  },
  /** Its user has chosen a new password elsewhere, perhaps after a reset: everybody is signed out. */
  accountGetsPassword(world: World, { password, ...whose }: Whose & { password: string }) {
    const account = accountOf(world, whose);
    account.changePassword(password);
    world.cloud.sessions.closeAll(account);
  },
  /** "ACTIVE", "PENDING", "DISABLED" or "SECURITY_LOCK" */
  accountBecomes(world: World, { status, ...whose }: Whose & { status: string }) {
    accountOf(world, whose).status = status;
  },
  /** From now on a sign-in takes a code, by "email", "sms" or both; with no method it takes none. */
  accountWantsCode(world: World, { methods = ["email"], ...whose }: Whose & { methods?: string[] } = {}) {
    const account = accountOf(world, whose);
    account.methods = [];
    for (const method of methods) account.addMethod(method.toUpperCase() as CodeMethod);
  },
  accountForgetsPhones: (world: World, whose: Whose = {}) => accountOf(world, whose).phones.clear(),
  /** Another home of the same user. Its router is offline. */
  accountGetsNetwork(world: World, { name, ...whose }: Whose & { name: string }) {
    const id = `${name.toLowerCase().replace(/\W+/g, "-")}-1`;
    const router = {
      name,
      modelNumber: "QX300",
      serialNumber: `47A1C0005${String(id.length).padStart(3, "0")}`,
    };
    world.cloud.networks.push(newNetwork(id, name, accountOf(world, whose), router));
  },
  /** The home's router belongs to nobody any more. */
  routerLeavesAccount({ cloud, router }: World) {
    const own = cloud.networks.findIndex(({ networkId }) => networkId === router.networkId);
    if (own >= 0) cloud.networks.splice(own, 1);
    router.networkId = undefined;
  },
};
