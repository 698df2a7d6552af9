import type { World } from "../world";
import { setupOrders as order } from "./orders";

/** Milliseconds that somebody needs to read a screen and do what it says */
const moment = 1500;

const waiting = ({ newNodes }: World) => newNodes.filter(({ isUnconfigured }) => isUnconfigured);

/** The parent, or the node that is to become it: the newest of the home's routers that has the modem's cable. */
const parentOf = ({ routers }: World) => routers.findLast(({ isCablePlugged }) => isCablePlugged);

/** The modem has one socket: its cable leaves the router that had it. */
function connectModem(world: World): void {
  const [node] = waiting(world);
  if (!node) return;
  node.plugIn();
  if (node.router.isCablePlugged && !node.router.hasExtraCable && !node.router.cablePort) return;
  for (const router of world.routers) router.isCablePlugged = false;
  order.cablesAre(world, { count: 1, node: world.newNodes.indexOf(node) + 1 });
}

function allow({ phone }: World, what: "location" | "bluetooth"): void {
  Object.assign(phone[what], { isOn: true, status: "authorized" });
  phone.pause();
  phone.resume();
}

/** The household unplugs the router from before the setup. */
function unplugOld(world: World): void {
  const { router } = world;
  if (router !== parentOf(world)) router.restart(Number.POSITIVE_INFINITY);
}

/** A setup over mobile data never asks for the phone to join. A name that the old router still has is ambiguous. */
function tryNewWifi(world: World): void {
  const name = parentOf(world)?.networkName ?? "";
  const isUnique = world.networks().filter(({ ssid }) => ssid === name).length === 1;
  if (isUnique && world.phone.wifi !== name) world.phone.joinAsUser(name);
}

/** What the screens of setup ask people to do, by the screen's name. */
const chores: Record<string, (world: World) => unknown> = {
  plugNode: (world) => waiting(world)[0]?.plugIn(),
  moreNodes(world) {
    for (const node of waiting(world)) node.plugIn();
  },
  connectModem,
  errorNoCables: connectModem,
  errorTooManyCables: connectModem,
  errorNotInternetPort: connectModem,
  checkWiring: connectModem,
  restartModemStep3: (world) => order.modemRestarts(world),
  permissionsWaitForUser: (world) => allow(world, "location"),
  howToEnableBluetooth: (world) => allow(world, "bluetooth"),
  tmpWifiSetup: (world) => world.phone.joinAsUser(waiting(world)[0]?.label.name ?? ""),
  disconnectOld: unplugOld,
  connectToNewWifi(world) {
    const name = parentOf(world)?.networkName ?? "";
    if (world.router.networkName === name) unplugOld(world);
    world.phone.joinAsUser(name);
  },
  personalize: tryNewWifi,
};

/** From now on the household does what each screen of setup asks for, a moment after it is shown. */
export function lendHands(world: World): void {
  world.phone.events.on("screen", (path) => {
    const [widget, screen = ""] = path.split("/");
    const chore = widget === "vantrel_nodes_setup" ? chores[screen] : undefined;
    if (chore) world.clock.after(moment, () => chore(world));
  });
}
