import type { Account } from "../cloud/accounts";
import { newNetwork } from "../cloud/networks";
import { harbourHome } from "../home";
import { NewNode } from "../nodes/newNode";
import { Router } from "../router/router";
import type { World } from "../world";

const passwordSince = "Harbour-2027!";

/** In place of the home's network some account gets another one for its present router. */
function changeNetwork({ cloud, router }: World, oldId: string | undefined, owner?: Account): void {
  const old = cloud.networks.find(({ networkId }) => networkId === oldId);
  if (!old) return;
  cloud.networks.splice(cloud.networks.indexOf(old), 1);
  if (!owner) return;
  router.networkId = `${oldId}-since`;
  cloud.networks.push(newNetwork(router.networkId, old.friendlyName, owner, router.node));
}

const ownerOf = ({ cloud }: World) => [...cloud.accounts.values()][0];

/** What becomes of a home and its router over the years. The phone hears nothing of it. */
export const yearOrders = {
  /** Somebody pushes a pin into the router: it is as fresh from its box. The account goes on listing its network. */
  routerIsReset(world: World) {
    const { modelNumber, serialNumber } = world.router.node;
    const node = new NewNode(world, world.newNodes.length + 1, { modelNumber, serialNumber });
    node.router.isCablePlugged = true;
    world.newNodes.push(node);
    world.routers[0] = node.router;
    node.router.comeBack({ isSettled: true });
  },
  /**
   * Another phone has set the router up anew, for the owner's account or a new one of the partner: it has a new network
   * and the password "Harbour-2027!".
   */
  routerIsSetUpAnew(world: World, { byPartner = false }: { byPartner?: boolean } = {}) {
    const { account, networkId } = world.router;
    account.change(passwordSince, undefined);
    const partner = byPartner && world.cloud.addAccount("partner@example.com", passwordSince);
    changeNetwork(world, networkId, partner || ownerOf(world));
  },
  /** A new router sends out the same Wi-Fi; the old one is sold. `isListed`: the new one is in the owner's account. */
  routerIsReplaced(world: World, { isListed = true }: { isListed?: boolean } = {}) {
    const { owner: _, ...home } = harbourHome();
    home.router.adminPassword = passwordSince;
    home.nodes = [{ name: "Living room", modelNumber: "QX300", serialNumber: "47A1C0003009" }];
    const { networkId } = world.router;
    world.routers[0] = new Router(world, home);
    changeNetwork(world, networkId, isListed ? ownerOf(world) : undefined);
    world.phone.look();
  },
};
