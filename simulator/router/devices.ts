import type {
  DeviceConnection,
  DeviceEntry,
  GetDevicesOutput,
} from "../../src/corvex-lib/corvex-vrex/actions/devicelist";
import type { NetworkConnection } from "../../src/corvex-lib/corvex-vrex/actions/networkconnections";
import type { Radio } from "../../src/corvex-lib/corvex-vrex/actions/wirelessap";
import type { HomeDevice, HomeNode, NodeLink } from "../home";
import { subnetStart, toAddress } from "./addresses";
import { clientEntry, nodeEntry } from "./entries";
import type { Router } from "./router";

/** A device and what the router cannot know of it: whether it is there, and which password it remembers. */
interface Member {
  entry: DeviceEntry;
  device: HomeDevice;
  isPresent: boolean;
  password?: string | undefined;
  /** Of a node's link, in dBm */
  signal?: number;
  /** Its place in the router's network */
  number: number;
}

type Interface = DeviceEntry["knownInterfaces"][number];

const firstClient = 10;
/** The addresses by which devices come another way, after all others */
const secondAddresses = 0x8000;

/** The device list that a router keeps, and the devices themselves: who is there, who gets onto the Wi-Fi. */
export class DeviceList {
  readonly #router: Router;
  readonly #members: Member[] = [];
  readonly #deleted: { deviceID: string; revision: number; member: Member }[] = [];
  #revision = 0;
  #nodeCount = 0;
  #nextNumber = firstClient;

  constructor(router: Router, nodes: readonly HomeNode[], devices: readonly HomeDevice[]) {
    this.#router = router;
    for (const node of nodes) this.#addNodeMember(node);
    for (const device of devices) this.#addMember(device);
    this.reconnect();
  }

  get entries(): DeviceEntry[] {
    return this.#members.map(({ entry }) => entry);
  }

  /** The parent first. */
  get nodes(): DeviceEntry[] {
    return this.entries.filter(({ nodeType }) => nodeType !== undefined);
  }

  /** By id, or by the name that the device or its user has given it. */
  find(name: string): DeviceEntry | undefined {
    return this.#find(name)?.entry;
  }

  /** The whole list, or what changed after a revision. */
  list(sinceRevision?: number): GetDevicesOutput {
    if (sinceRevision === undefined) return { revision: this.#revision, devices: this.entries };
    const deleted = this.#deleted.filter(({ revision }) => revision > sinceRevision);
    return {
      revision: this.#revision,
      devices: this.entries.filter(({ lastChangeRevision = 0 }) => lastChangeRevision > sinceRevision),
      deletedDeviceIDs: deleted.map(({ deviceID }) => deviceID),
    };
  }

  /** A device that the home has not seen before, or one that was deleted: it comes back by the address that it had. */
  add(device: HomeDevice): DeviceEntry {
    const old = this.#deleted.findLast(
      ({ member }) => device.name && member.device.name === device.name,
    )?.member;
    const member = this.#addMember(old ? { ...old.device, isOffline: false } : device, old?.number);
    if (old) member.entry.knownInterfaces = [interfaceInUse(old)];
    this.reconnect([member]);
    return member.entry;
  }

  /** A child has joined the mesh. */
  addNode(node: HomeNode): void {
    this.reconnect([this.#addNodeMember(node)]);
  }

  /** Changes what is given of a child node's link. */
  linkNode(name: string, link: NodeLink): void {
    const member = this.#find(name);
    if (!member?.entry.nodeType) throw new Error(`no node "${name}" in this home`);
    this.#link(member, link);
    this.reconnect([member]);
  }

  signalOf(node: string): number {
    return this.#find(node)?.signal ?? -54;
  }

  /** A device comes home, perhaps by another way than before, or goes away. */
  setPresent(name: string, isPresent: boolean, wired?: boolean): void {
    const member = this.#known(name);
    member.isPresent = isPresent;
    // Whoever brings it home tells it the password.
    if (isPresent) member.password = this.#wifi(member.device).passphrase;
    if (wired !== undefined) this.#connectBy(member, wired);
    this.reconnect(member.entry.nodeType ? this.#members : [member]);
  }

  /** The address by which the router knows the device's traffic. One that is away would come by it. */
  addressOf(name: string): string {
    return interfaceInUse(this.#known(name)).macAddress;
  }

  /** The phone has joined one of the router's networks, or left them. */
  setPhone(network: "home" | "guest" | undefined): void {
    const member = this.#phone;
    if (!member) return;
    member.isPresent = network !== undefined;
    member.device = { ...member.device, isGuest: network === "guest" };
    member.password = this.#wifi(member.device).passphrase;
    this.reconnect([member]);
  }

  get phoneAddress(): string {
    return this.#phone ? this.#ipAddress(this.#phone) : "";
  }

  /** Whether the MAC filter lets the phone in. */
  get admitsPhone(): boolean {
    return !this.#phone || this.#passesFilter(this.#phone);
  }

  /** Deletes devices that are offline; without ids all but the nodes. */
  deleteOffline(ids?: readonly string[]): string[] {
    const goes = ({ entry }: Member) =>
      entry.connections.length === 0 && (ids ? ids.includes(entry.deviceID) : entry.nodeType === undefined);
    const deleted = this.#members.filter(goes);
    for (const member of deleted) {
      this.#members.splice(this.#members.indexOf(member), 1);
      this.#deleted.push({ deviceID: member.entry.deviceID, revision: ++this.#revision, member });
    }
    return deleted.map(({ entry }) => entry.deviceID);
  }

  touch(entry: DeviceEntry): void {
    entry.lastChangeRevision = ++this.#revision;
  }

  /** Works out who is connected now. Only entries that change get a new revision. */
  reconnect(members: readonly Member[] = this.#members): void {
    for (const member of members) {
      const { entry } = member;
      const connections = this.#admits(member) ? [this.#connection(member)] : [];
      const isSame = JSON.stringify(connections) === JSON.stringify(entry.connections);
      entry.connections = connections;
      if (!isSame || entry.lastChangeRevision === 0) this.touch(entry);
    }
  }

  /** Speed and signal of everybody on a node. */
  connectionsOf(node: DeviceEntry): NetworkConnection[] {
    const clients = this.#members.filter(
      ({ entry }) => entry.nodeType === undefined && entry.connections[0]?.parentDeviceID === node.deviceID,
    );
    return clients.map(({ entry, number }) => {
      const { macAddress, wireless, isGuest } = entry.connections[0] as DeviceConnection;
      if (!wireless) return { macAddress, negotiatedMbps: 1000, wireless: {} };
      const isLow = wireless.band === "2.4GHz";
      return {
        macAddress,
        negotiatedMbps: isLow ? 72 : 866,
        wireless: {
          ...wireless,
          radioID: isLow ? "RADIO_2.4GHz" : "RADIO_5GHz",
          isGuest,
          signalDecibels: -40 - ((number * 7) % 35),
        },
      };
    });
  }

  get #phone(): Member | undefined {
    return this.#members.find(({ device }) => device.isPhone);
  }

  #addNodeMember(node: HomeNode): Member {
    const number = ++this.#nodeCount;
    const member: Member = {
      entry: nodeEntry(node, node.macAddress ?? macAddress(number), number === 1),
      device: { kind: "router", wired: number === 1 },
      isPresent: !node.isOffline,
      number,
    };
    this.#link(member, node);
    this.#members.push(member);
    return member;
  }

  #link(member: Member, { via, signal, wired }: NodeLink): void {
    // By id, since a node can be renamed.
    const node = via && this.find(via)?.deviceID;
    if (node) member.device.node = node;
    if (signal !== undefined) member.signal = signal;
    if (wired === undefined) return;
    member.device.wired = wired;
    for (const known of member.entry.knownInterfaces) known.interfaceType = wired ? "Wired" : "Wireless";
  }

  #addMember(device: HomeDevice, number = this.#nextNumber++): Member {
    const member: Member = {
      entry: clientEntry(device, macAddress(number)),
      device,
      isPresent: !device.isOffline,
      password: this.#wifi(device).passphrase,
      number,
    };
    this.#members.push(member);
    return member;
  }

  #find(name: string): Member | undefined {
    return this.#members.find(
      ({ entry }) =>
        entry.deviceID === name ||
        entry.friendlyName === name ||
        entry.properties.some((property) => property.name === "userDeviceName" && property.value === name),
    );
  }

  /** By cable a device has another address than on Wi-Fi. The router adds it to the device's record. */
  #connectBy(member: Member, wired: boolean): void {
    member.device = { ...member.device, wired };
    const { entry, number } = member;
    const interfaceType = typeOf(member.device);
    const known = entry.knownInterfaces;
    if (known.some((other) => other.interfaceType === interfaceType)) return;
    const isFree = (address: string) => !known.some((other) => other.macAddress === address);
    const address = [number, secondAddresses + number].map(macAddress).find(isFree) ?? "";
    entry.knownInterfaces = [...known, { macAddress: address, interfaceType }];
  }

  #known(name: string): Member {
    const member = this.#find(name);
    if (!member) throw new Error(`no device "${name}" in this home`);
    return member;
  }

  /** The network that a device uses, as the router has it now. */
  #wifi({ isGuest }: HomeDevice): { isOn: boolean; passphrase?: string | undefined } {
    const { radios, guestNetwork } = this.#router.settings;
    if (isGuest) {
      return {
        isOn: guestNetwork.isGuestNetworkEnabled,
        passphrase: guestNetwork.radios[0]?.guestWPAPassphrase,
      };
    }
    return {
      isOn: radios.radios.some(({ settings }) => settings.isEnabled),
      passphrase: radios.radios[0]?.settings.wpaPersonalSettings?.passphrase,
    };
  }

  /** By cable everybody gets in; over Wi-Fi who knows the password and is not filtered out. */
  #admits(member: Member): boolean {
    const { entry, device, isPresent, password } = member;
    if (!isPresent || entry.nodeType) return isPresent;
    if (device.wired) return this.#parentOf(device)?.isPresent ?? false;
    const { isOn, passphrase } = this.#wifi(device);
    return isOn && passphrase === password && this.#passesFilter(member);
  }

  #passesFilter(member: Member): boolean {
    const { macFilterMode, macAddresses } = this.#router.settings.macFilter;
    const isListed = macAddresses.includes(interfaceInUse(member).macAddress);
    return macFilterMode === "Disabled" || (macFilterMode === "Allow") === isListed;
  }

  /** The node that a device hangs on. When that is gone, the parent takes over who is on Wi-Fi. */
  #parentOf({ node, wired }: HomeDevice): Member | undefined {
    const own = node === undefined ? undefined : this.#find(node);
    return own && (own.isPresent || wired) ? own : this.#members[0];
  }

  #ipAddress(member: Member): string {
    const { entry, number } = member;
    const { address, settings } = this.#router;
    if (entry.isAuthority) return address;
    const { networkPrefixLength, dhcpSettings } = settings.lan;
    const own = interfaceInUse(member).macAddress;
    const reserved = dhcpSettings.reservations.find(({ macAddress }) => macAddress === own);
    return reserved?.ipAddress ?? toAddress(subnetStart(address, networkPrefixLength) + number);
  }

  #connection(member: Member): DeviceConnection {
    const { entry, device } = member;
    const { isGuest = false, wired, band = "5GHz" } = device;
    const parent = this.#parentOf(device);
    const radio = this.#router.settings.radios.radios.find((candidate) => candidate.band === band);
    return {
      ...interfaceInUse(member),
      ipAddress: this.#ipAddress(member),
      isGuest,
      ...(!entry.isAuthority && parent && { parentDeviceID: parent.entry.deviceID }),
      ...(!wired && radio && { wireless: { bssid: bssidOf(radio, parent), band } }),
    };
  }
}

/** Every node has radio addresses of its own; the router tells only the parent's. */
const bssidOf = ({ bssid = "" }: Radio, node: Member | undefined): string =>
  bssid.replace(/^../, (0x6f + (node?.number ?? 1)).toString(16));

const typeOf = ({ wired }: HomeDevice) => (wired ? "Wired" : "Wireless");

const interfaceInUse = ({ entry: { knownInterfaces }, device }: Member): Interface =>
  (knownInterfaces.find(({ interfaceType }) => interfaceType === typeOf(device)) ??
    knownInterfaces[0]) as Interface;

function macAddress(number: number): string {
  const digits = number.toString(16).toUpperCase().padStart(4, "0");
  return `02:5E:A1:00:${digits.slice(0, 2)}:${digits.slice(2)}`;
}
