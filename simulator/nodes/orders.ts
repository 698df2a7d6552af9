import type { ProvisionMishap } from "../cloud/provisions";
import type { Permission } from "../phone/permission";
import { type LineKind, lines } from "../router/modem";
import type { World } from "../world";
import type { JoinMishap } from "./join";
import { NewNode, type NodeKind, quickTiming } from "./newNode";

/** Which of the new nodes, counted from 1; the first that is still unconfigured when it does not say */
interface Which {
  node?: number;
}

function nodeOf({ newNodes }: World, { node }: Which): NewNode {
  const found =
    node === undefined ? newNodes.find(({ isUnconfigured }) => isUnconfigured) : newNodes[node - 1];
  if (!found) throw new Error(`this home has no new node ${node ?? "left"}`);
  return found;
}

type Service = "location" | "bluetooth";

/** What can be ordered around a setup: of new nodes, the modem, the cloud's provisioning and the phone's radios. */
export const setupOrders = {
  /** One more node is taken from its box. With `isPluggedIn` it has booted already. */
  nodeIsUnpacked(world: World, options: NodeKind & { isPluggedIn?: boolean; isQuick?: boolean } = {}) {
    const node = new NewNode(world, world.newNodes.length + 1, options);
    if (options.isQuick) {
      node.timing = quickTiming;
      Object.assign(node.router.timing, { wifi: 2000, wan: 2000, restart: 5000, startUp: 1000 });
    }
    world.newNodes.push(node);
    world.routers.push(node.router);
    if (options.isPluggedIn) node.router.comeBack({ isSettled: true });
    return node;
  },
  nodeIsPluggedIn: (world: World, which: Which = {}) => nodeOf(world, which).plugIn(),
  nodeIsUnplugged: (world: World, which: Which = {}) =>
    nodeOf(world, which).router.restart(Number.POSITIVE_INFINITY),
  nodeRestarts(world: World, { seconds, ...which }: Which & { seconds?: number } = {}) {
    const { router, timing } = nodeOf(world, which);
    router.restart(seconds === undefined ? timing.boot : seconds * 1000);
  },
  /** Seconds that a node takes to `boot`, to link to the account (`provision`), or for a `read` by the parent's radio */
  nodeTakes(world: World, { node, ...seconds }: Which & Partial<NewNode["timing"]>) {
    const slow = nodeOf(world, node === undefined ? {} : { node });
    const entries = Object.entries(seconds).map(([what, value]) => [what, value * 1000]);
    slow.timing = { ...slow.timing, ...Object.fromEntries(entries) };
  },
  /** Out of the reach of both the phone's Bluetooth and the parent's, or back into it */
  nodeMoves(world: World, { inReach, ...which }: Which & { inReach: boolean }) {
    const node = nodeOf(world, which);
    node.isInReach = inReach;
    if (!inReach) node.peripheral.dropLink();
  },
  /** The phone is carried out of the reach of every new node's Bluetooth, or back. It keeps the Wi-Fi. */
  phoneMoves({ phone, newNodes }: World, { inReach }: { inReach: boolean }) {
    phone.bluetooth.isAway = !inReach;
    if (!inReach) for (const { peripheral } of newNodes) peripheral.dropPhone();
  },
  /** What goes wrong in a node's next attempt to become a child */
  joinGoes(world: World, { node, ...mishap }: Which & JoinMishap) {
    nodeOf(world, node === undefined ? {} : { node }).mishap = mishap;
  },
  /** Every link to a new node breaks, the phone's and the parent's. */
  bluetoothDrops({ newNodes }: World) {
    for (const { peripheral } of newNodes) peripheral.dropLink();
  },
  scanFails({ phone }: World) {
    phone.bluetooth.scanFails = true;
  },

  /** The user picks the Wi-Fi on a node's label. */
  phoneJoinsSetupWifi(world: World, which: Which = {}) {
    const { name, password } = nodeOf(world, which).label;
    if (!world.phone.join(name, password)) throw new Error(`the phone cannot join "${name}"`);
  },
  /** By itself the phone changes to the Wi-Fi of the home's old router, or to none, and some seconds later back. */
  phoneStrays({ phone, clock, routers }: World, { seconds = 5 }: { seconds?: number } = {}) {
    const { wifi } = phone;
    const old = routers.find(({ networkName }) => networkName !== wifi)?.networkName;
    if (old === undefined || !phone.join(old)) phone.leave();
    if (wifi !== undefined) clock.after(seconds * 1000, () => phone.join(wifi) || phone.switchRadio(true));
  },
  /** The user says no when the system asks next. */
  userRefuses({ phone }: World, { what, forGood = false }: { what: Service; forGood?: boolean }) {
    phone[what].nextAnswer = forGood ? "denied_always" : "denied_once";
  },
  /** The user changes the phone's settings. `staysOff`: and says no when the app wants Bluetooth switched on. */
  phoneIsSet(world: World, settings: { what: Service; staysOff?: boolean } & Partial<Permission>) {
    const { what, ...changes } = settings;
    Object.assign(world.phone[what], changes);
    if (what === "bluetooth" && changes.isOn === false) setupOrders.bluetoothDrops(world);
  },

  lineIs({ routers }: World, { kind }: { kind: LineKind }) {
    if (!(kind in lines)) throw new Error(`no line "${kind}"; there are ${Object.keys(lines).join(", ")}`);
    for (const { modem } of routers) modem.line = kind;
  },
  modemHangs({ routers }: World) {
    for (const { modem } of routers) modem.hangs = true;
  },
  /** It has power again, and starts for some seconds: a real one for 60 to 180. */
  modemRestarts({ clock, routers }: World, { seconds = 0 }: { seconds?: number } = {}) {
    for (const router of routers) {
      router.modem.isOff = true;
      clock.after(seconds * 1000, () => {
        Object.assign(router.modem, { isOff: false, hangs: false });
        router.renewLine();
      });
    }
  },
  /** How many cables a node has in its ports; the home's router when it does not say. `port` has the modem's. */
  cablesAre(world: World, { count, port, node }: Which & { count: 0 | 1 | 2; port?: number }) {
    const { router } = node === undefined ? world : nodeOf(world, { node });
    router.isCablePlugged = count > 0;
    router.hasExtraCable = count > 1;
    router.cablePort = port;
    router.renewLine();
  },

  /** How the next provisioning ends. `asNumber`: the form of every status from now on. */
  provisionGoes({ cloud }: World, { asNumber, ...mishap }: ProvisionMishap & { asNumber?: boolean }) {
    cloud.provisions.mishap = mishap;
    if (asNumber !== undefined) cloud.provisions.answersText = !asNumber;
  },
};
