/*
 * Lets the app find the home's new nodes, connect to them and write to them. A scan reports free
 * nodes on the world's clock. To connect, a Link is offered to the node's peripheral, and later
 * actions find it again as that peripheral's central, so no second list of connections has to be
 * kept in step. The app must connect and then discover before it can subscribe or write.
 */
import { createHash } from "node:crypto";
import type {
  Characteristic,
  Notification,
  ScanEvent,
  ScanReport,
} from "../../../src/plugins/bluetooth-le/definitions";
import { CONTROL_POINT, pieceSize, VREX_DATA, VREX_SERVICE } from "../../../src/shared/bluetooth/gatt";
import { advertisedName, manufacturerData, rawRecord } from "../../nodes/advertisement";
import type { NewNode } from "../../nodes/newNode";
import type { PhoneLink } from "../../nodes/peripheral";
import { askUser } from "../permission";
import type { Phone } from "../phone";
import { type Plugin, Subscription } from "../plugin";

/** Milliseconds between two advertisements, until a link stands, and until the phone gives one up */
const timing = { advertisement: 1000, connect: 300, giveUp: 3000 };

/**
 * The phone's end of one connection. Discovery and the listener belong to the link, so both start
 * afresh after a reconnect.
 */
class Link implements PhoneLink {
  isDiscovered = false;
  listener: ((notification: Notification) => void) | undefined;

  notify(piece: Uint8Array): void {
    // Pieces that arrive while nobody has subscribed are dropped, not kept for later.
    this.listener?.({ status: "subscribedResult", value: Buffer.from(piece).toString("base64") });
  }

  disconnected(): void {
    this.listener?.({ status: "disconnected" });
  }
}

/** The phone's Bluetooth LE central. Only the home's new nodes are around. */
export function bluetoothLe(phone: Phone): Plugin {
  const { world, bluetooth } = phone;
  let stopScan = () => {};

  const isUsable = () => bluetooth.isOn && bluetooth.status === "authorized";
  const { sleep } = world.clock;

  /** An iPhone keeps MAC addresses from its apps. */
  const addressOf = ({ macAddress }: NewNode) =>
    phone.hasHost ? createHash("md5").update(macAddress).digest("hex").toUpperCase() : macAddress;
  // The hash on an iPhone cannot be turned back into a MAC address, so each node's address is
  // derived again and compared. The app must pass an address in the form in which the scan
  // reported it.
  const nodeAt = (address: string) => world.newNodes.find((node) => addressOf(node) === address);

  function linkTo(address: string): Link | undefined {
    const central = nodeAt(address)?.peripheral.central;
    // A central that is not a Link counts as no connection, so hangUp leaves it alone.
    return central instanceof Link ? central : undefined;
  }

  function hangUp(address: string): void {
    if (linkTo(address)) nodeAt(address)?.peripheral.dropLink();
  }

  const offers = ({ address, service, characteristic }: Characteristic, wanted: string) =>
    linkTo(address)?.isDiscovered === true && service === VREX_SERVICE && characteristic === wanted;

  const reportOf = (node: NewNode): ScanReport => ({
    status: "scanResult",
    address: addressOf(node),
    name: advertisedName,
    rssi: node.rssi,
    advertisement: phone.hasHost
      ? { manufacturerData: manufacturerData(node).toString("base64") }
      : rawRecord(node).toString("base64"),
  });

  return {
    isEnabled: () => bluetooth.isOn,
    enable() {
      if (phone.hasHost || bluetooth.staysOff) throw new Error("Bluetooth was not switched on");
      bluetooth.isOn = true;
    },
    getAuthorizationStatus: () => bluetooth.status,
    requestAuthorization: () => askUser(bluetooth),

    startScan: new Subscription((answer: (event: ScanEvent) => void, services: string[]) => {
      // One scan runs at a time: a new one ends the one before, even if it then fails to start
      // itself.
      stopScan();
      if (!isUsable() || bluetooth.scanFails) {
        // The planned failure is used up by this attempt, so the next scan can start.
        bluetooth.scanFails = false;
        answer({ status: "scanFailed", message: "The scan could not be started" });
        return () => {};
      }
      answer({ status: "scanStarted" });
      let cancel = world.clock.after(timing.advertisement, function report() {
        // The next round is set before the checks, so a scan survives Bluetooth being off or away
        // and reports again once it is back. Rounds come 1000, 2000, 3000 ms after the start.
        cancel = world.clock.after(timing.advertisement, report);
        if (!isUsable() || bluetooth.isAway || !services.includes(VREX_SERVICE)) return;
        // Nodes that already have a central are left out, and a free one is reported again in each
        // round.
        for (const node of world.newNodes)
          if (node.isOnAir && !node.peripheral.central) answer(reportOf(node));
      });
      // Calls through the variable, because each round replaces cancel; the first function would
      // only stop the first round.
      stopScan = () => cancel();
      return stopScan;
    }),
    stopScan: () => stopScan(),

    async connect(address: string) {
      await sleep(timing.connect);
      // An earlier link to the same node is dropped before a new one is tried.
      hangUp(address);
      // Tested after the wait, so Bluetooth switched off in the meantime makes the attempt fail.
      // The error then comes after 300 + 3000 = 3300 ms.
      if (isUsable() && !bluetooth.isAway && nodeAt(address)?.peripheral.connect(new Link())) return;
      await sleep(timing.giveUp);
      throw new Error("Connection failed");
    },
    discover(address: string) {
      const link = linkTo(address);
      if (!link) throw new Error("Device is disconnected");
      link.isDiscovered = true;
    },
    subscribe: new Subscription((answer: (notification: Notification) => void, to: Characteristic) => {
      // Without a discovered link the app hears "disconnected" as an answer, where write throws.
      const link = offers(to, CONTROL_POINT) ? linkTo(to.address) : undefined;
      if (link) link.listener = answer;
      answer({ status: link ? "subscribed" : "disconnected" });
      // The link ends with the app's page.
      return () => {
        if (link) link.listener = undefined;
        // If a newer link to this address has taken over, the end of the old subscription must not
        // cut it.
        if (link === linkTo(to.address)) hangUp(to.address);
      };
    }),
    write(to: Characteristic, value: string) {
      const piece = Buffer.from(value, "base64");
      if (!offers(to, VREX_DATA)) throw new Error("Device is disconnected");
      // The limit applies to the decoded bytes, not to the longer base64 text; a piece of exactly
      // pieceSize still passes.
      if (piece.length > pieceSize) throw new Error("Value is too long");
      nodeAt(to.address)?.peripheral.write(piece);
    },
    disconnect: hangUp,
    close: hangUp,
  };
}
