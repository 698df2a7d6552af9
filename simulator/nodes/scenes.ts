import type { World } from "../world";
import { lendHands } from "./hands";
import { keepOldRouter } from "./oldRouter";
import { setupOrders as order } from "./orders";

/** No router and a phone that has never seen the app. The owner has an account, without a network. */
function emptyHome({ routers, cloud, phone }: World): void {
  routers.length = 0;
  cloud.networks.length = 0;
  phone.location.status = "not_requested";
  phone.bluetooth.status = "not_requested";
  phone.look();
}

/** Homes that wait to be set up. Those for a person are quick; those for tests take a real node's time. */
export const setupScenes = {
  newHome(world: World) {
    emptyHome(world);
    order.nodeIsUnpacked(world, { isQuick: true });
    order.nodeIsUnpacked(world, { isQuick: true });
    lendHands(world);
  },
  newNode(world: World) {
    order.nodeIsUnpacked(world, { isQuick: true });
    lendHands(world);
  },
  /** Both nodes have booted and the first has the modem's cable. Nobody lends a hand. */
  newHomePluggedIn(world: World) {
    emptyHome(world);
    order.nodeIsUnpacked(world, { isPluggedIn: true }).router.isCablePlugged = true;
    order.nodeIsUnpacked(world, { isPluggedIn: true });
  },
  newNodePluggedIn: (world: World) => void order.nodeIsUnpacked(world, { isPluggedIn: true }),
  /** To be played after the scene of a new home, or of an older router */
  oldRouterRunsOn: keepOldRouter,
};
