import { randomInt } from "node:crypto";
import type { DeviceEntry } from "../../src/corvex-lib/corvex-vrex/actions/devicelist";
import { factoryPassword } from "../router/account";
import { Router } from "../router/router";
import type { World } from "../world";
import type { Join, JoinMishap } from "./join";
import { Peripheral } from "./peripheral";

/** What is in a box. */
export interface NodeKind {
  modelNumber?: string;
  /** 4: it can only be a child; 8: only the parent */
  modeLimitation?: 0 | 4 | 8;
  /** It advertises the maker's older company identifier. */
  isOlder?: boolean;
  /** Made up from its number when it does not say */
  serialNumber?: string;
}

/** Milliseconds that a new node's steps take. */
const usualTiming = { boot: 45_000, read: 1000, provision: 6000, idle: 3000, running: 20_000, success: 6000 };
export const quickTiming = { boot: 1000, read: 0, provision: 1500, idle: 500, running: 2000, success: 1000 };

/** A node fresh from its box: a router of its own with factory settings, until it becomes a parent or a child. */
export class NewNode {
  readonly router: Router;
  readonly peripheral = new Peripheral(this);
  readonly modeLimitation: number;
  readonly isOlder: boolean;
  /** Of its Bluetooth signal where the phone stands */
  readonly rssi: number;
  /** Opens the setup Wi-Fi. It is printed on the node's bottom. */
  readonly label: { name: string; password: string };
  /** Proves to a parent's server that this is the node which the user meant. */
  readonly pin = String(randomInt(10_000_000, 100_000_000));
  timing = usualTiming;
  isInReach = true;
  /** The latest attempt to become a child */
  join: Join | undefined;
  /** What goes wrong in the next attempt */
  mishap: JoinMishap | undefined;

  /** `number` counts the new nodes of a home from 1. The node has no power yet. */
  constructor(world: World, number: number, kind: NodeKind = {}) {
    const { modelNumber = "QX300", modeLimitation = 0, isOlder = false } = kind;
    const { serialNumber = `47A1C000${4000 + number}` } = kind;
    const name = `Vantrel${serialNumber.slice(-5)}`;
    const macAddress = `70:B3:D5:40:00:${String(number).padStart(2, "0")}`;
    this.modeLimitation = modeLimitation;
    this.isOlder = isOlder;
    this.rssi = -40 - number * 6;
    this.label = { name: `_VantrelSetup${serialNumber.slice(-3)}`, password: `k7tq2m${4000 + number}` };
    this.router = new Router(world, {
      wifi: this.label,
      guestWifi: { name: `${name}-guest`, password: "LetUsJoin" },
      router: {
        address: "192.168.1.1",
        adminPassword: factoryPassword,
        passwordHint: "",
        recoveryKey: String(54_000 + number),
      },
      nodes: [{ name, modelNumber, serialNumber, macAddress, isUnnamed: true }],
      devices: [
        { name: "Maya's phone", kind: "smartphone", system: "Android 14", isPhone: true, isOffline: true },
      ],
    });
    const { account, settings } = this.router;
    account.isSetByUser = false;
    Object.assign(settings, { deviceMode: "Unconfigured", unsecuredWiFiWarning: true, userConsent: false });
    settings.firmwareUpdate.updatePolicy = "Manual";
    this.router.isCablePlugged = false;
    this.router.modem.line = "DHCP";
    this.router.restart(Number.POSITIVE_INFINITY);
  }

  get serialNumber(): string {
    return this.router.node.serialNumber;
  }

  get macAddress(): string {
    return this.router.node.macAddress as string;
  }

  get deviceID(): string {
    return (this.router.devices.nodes[0] as DeviceEntry).deviceID;
  }

  get isUnconfigured(): boolean {
    return this.router.settings.deviceMode === "Unconfigured";
  }

  /** Its Bluetooth can be heard. */
  get isOnAir(): boolean {
    return this.isInReach && this.router.state !== "off";
  }

  /** It boots, and is there when it has. Nothing happens to one that runs already. */
  plugIn(): void {
    if (this.router.state === "off") this.router.restart(this.timing.boot);
  }

  /** It is part of the parent's mesh from now on, and has no Wi-Fi of its own. */
  becomeChild(): void {
    const { world, settings } = this.router;
    settings.deviceMode = "Slave";
    const index = world.routers.indexOf(this.router);
    if (index >= 0) world.routers.splice(index, 1);
    world.phone.look();
  }
}
