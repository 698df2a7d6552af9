import { Emitter } from "../../runtime/emitter";
import { nextTask } from "../../runtime/idle";
import { shareUnchanged } from "../../runtime/paths";
import { vrex } from "../corvex-vrex";
import type { GetDevicesOutput } from "../corvex-vrex/actions/devicelist";
import { type DeviceData, type Links, noLinks, signalsOf } from "./describe";
import { Device } from "./device";
import { type DeviceMatch, matchDevices } from "./match";
import { Nodes } from "./nodes";

export interface ListChanges {
  changedDevices: Device[];
  deletedDeviceIDs: string[];
}

/** What a look at the list gives: the changes, or the whole list. */
export type ListAnswer = ListChanges | Device[];

export interface ManagerOptions {
  /** Look at the list again and again; every look is announced as `poll`. */
  doPolling: boolean;
  pollingFrequencyMs: number;
  /** Tell what changed, in place of the whole list. */
  notifyWithChanges: boolean;
  /** Announce also a look that found nothing new. */
  notifyOnEveryPoll: boolean;
  /** Always ask for the whole list: not every router counts its revisions well. */
  disableRevision: boolean;
  /** With every look, also ask who is connected how well. */
  doGetNetworkConnectionsInMainUpdate: boolean;
}

const action = "/devicelist/GetDevices";
const nodesConnections = "/nodes/networkconnections/GetNodesWirelessNetworkConnections";

/** Keeps the devices that the router lists, one object for each, and tells what changes. */
export class DeviceManager extends Emitter<{ poll: [ListAnswer]; pollFailed: [] }> {
  readonly nodes = new Nodes(this);
  #options: ManagerOptions = {
    doPolling: false,
    pollingFrequencyMs: 120_000,
    notifyWithChanges: true,
    notifyOnEveryPoll: false,
    disableRevision: false,
    doGetNetworkConnectionsInMainUpdate: true,
  };
  #devices = new Map<string, Device>();
  #links: Links = noLinks;
  #revision: number | undefined;
  /** Number of the latest look, and of the latest whose answer was taken */
  #asked = 0;
  #taken = 0;
  /** The cache's generation when a device was taken off the list: answers from before still have it. */
  readonly #removed = new Map<string, number>();
  #timer: ReturnType<typeof setInterval> | undefined;

  get devices(): Device[] {
    return [...this.#devices.values()];
  }

  /** The whole list; empty when the router's answer is. */
  async init(): Promise<Device[]> {
    const answer = await this.getDevices();
    return Array.isArray(answer) ? answer : this.devices;
  }

  /** Forgets all devices; answers that are still on their way are not taken. */
  reset(): void {
    this.#devices = new Map();
    this.#links = noLinks;
    this.#revision = undefined;
    this.#taken = ++this.#asked;
  }

  getOptions(): Readonly<ManagerOptions> {
    return this.#options;
  }

  /** Every call restarts the polling interval. */
  setOptions(options: Partial<ManagerOptions>): void {
    this.#options = { ...this.#options, ...options };
    if (options.doPolling === undefined && options.pollingFrequencyMs === undefined) return;
    clearInterval(this.#timer);
    const { doPolling, pollingFrequencyMs } = this.#options;
    if (doPolling) this.#timer = setInterval(() => void this.#poll(), pollingFrequencyMs);
  }

  getRouterSupport(): { NodesNetworkConnections: boolean } {
    return {
      NodesNetworkConnections: vrex.isServiceSupported("/nodes/networkconnections/NodesNetworkConnections"),
    };
  }

  /** Looks at the list. `force`: a kept answer is not good enough. */
  async getDevices(force = false): Promise<ListAnswer> {
    const requestNumber = ++this.#asked;
    const { generation } = vrex.cache;
    const revision = this.#options.disableRevision ? undefined : this.#revision;
    const [answer, links] = await Promise.all([this.#askList(revision, force), this.#askLinks()]);
    await nextTask();
    // A later look has told more, or the list is another router's by now.
    if (requestNumber < this.#taken) return { changedDevices: [], deletedDeviceIDs: [] };
    this.#taken = requestNumber;
    // The router itself is always listed: an empty list says nothing.
    if (revision === undefined && answer.devices.length === 0) return [];
    this.#revision = answer.revision;
    this.#links = shareUnchanged(this.#links, links);
    const changes = this.#follow(answer, revision === undefined, generation);
    return this.#options.notifyWithChanges ? changes : this.devices;
  }

  /** Looks only who is connected how well. */
  async readConnections(): Promise<ListChanges> {
    const now = await askSignals();
    // Who has just left keeps its signal until the next look at the list: it would seem to be on a cable.
    const signals = { ...this.#links.signals, ...now };
    this.#links = shareUnchanged(this.#links, { ...this.#links, signals });
    const changedDevices = this.devices.filter((device) => device.update(undefined, this.#links));
    return { changedDevices, deletedDeviceIDs: [] };
  }

  matchDevices(): DeviceMatch[] {
    return matchDevices(this.#devices.values());
  }

  /** Without ids every offline device goes. Gives the ids of those that went. */
  async deleteOfflineDevices(deviceIDs?: string[]): Promise<string[]> {
    const { output } = await vrex.send("/devicelist/DeleteOfflineDevices", deviceIDs ? { deviceIDs } : {});
    // A router that does not say which has removed all that it was asked to.
    const gone = output.deletedDeviceIDs ?? deviceIDs ?? this.#offlineIDs();
    for (const id of gone) {
      this.#devices.delete(id);
      this.#removed.set(id, vrex.cache.generation);
    }
    return gone;
  }

  readonly getDeviceByID = (deviceID: string | undefined): Device | undefined =>
    deviceID === undefined ? undefined : this.#devices.get(deviceID);

  getDeviceByMACAddress(macAddress: string): Device | undefined {
    return this.devices.find(({ knownMACAddresses }) => knownMACAddresses.includes(macAddress));
  }

  getCurrentAuthorityDevice(): Device | undefined {
    return this.devices.find(({ isAuthority }) => isAuthority);
  }

  #offlineIDs(): string[] {
    return this.devices
      .filter(({ isOnline, nodeType }) => !isOnline && !nodeType)
      .map(({ deviceID }) => deviceID);
  }

  async #poll(): Promise<void> {
    try {
      const answer = await this.getDevices();
      const isNews =
        Array.isArray(answer) || answer.changedDevices.length + answer.deletedDeviceIDs.length > 0;
      if (isNews || this.#options.notifyOnEveryPoll) this.emit("poll", answer);
    } catch {
      this.emit("pollFailed");
    }
  }

  async #askList(sinceRevision: number | undefined, force: boolean): Promise<GetDevicesOutput> {
    const request = sinceRevision === undefined ? {} : { sinceRevision };
    if (!force) return (await vrex.send(action, request)).output;
    const router = vrex.cache.deviceInfo?.serialNumber;
    const answer = await vrex.send(action, request, { noCaching: true });
    const isWhole = sinceRevision === undefined && router === vrex.cache.deviceInfo?.serialNumber;
    if (isWhole) vrex.cache.keep(action, answer);
    return answer.output;
  }

  /** A failed read of the signal strengths does not fail the device list. */
  async #askLinks(): Promise<Links> {
    if (!this.#options.doGetNetworkConnectionsInMainUpdate) return this.#links;
    const [signals, backhaul] = await Promise.all([
      askSignals().catch(() => this.#links.signals),
      askBackhaul().catch(() => this.#links.backhaul),
    ]);
    return { signals, backhaul };
  }

  /** `generation`: the cache's when the router was asked. What the app has written since then is newer. */
  #follow(
    { devices, deletedDeviceIDs = [] }: GetDevicesOutput,
    isWhole: boolean,
    generation: number,
  ): ListChanges {
    const entries = new Map(devices.map((entry) => [entry.deviceID, entry]));
    const gone = isWhole
      ? [...this.#devices.keys()].filter((id) => !entries.has(id))
      : deletedDeviceIDs.filter((id) => this.#devices.has(id));
    for (const id of gone) this.#devices.delete(id);
    const changedDevices = this.devices.filter((device) =>
      device.update(generation < device.writtenIn ? undefined : entries.get(device.deviceID), this.#links),
    );
    const guests = new Set(shownLast().flatMap(({ deviceID, isGuest }) => (isGuest ? [deviceID] : [])));
    for (const [id, entry] of entries) {
      if (this.#devices.has(id) || generation < (this.#removed.get(id) ?? 0)) continue;
      const device = new Device(entry, this.#links, this.getDeviceByID, guests.has(id));
      this.#devices.set(id, device);
      changedDevices.push(device);
    }
    return { changedDevices, deletedDeviceIDs: gone };
  }
}

/** The list as the app has shown it, perhaps in an earlier run */
const shownLast = () => (vrex.cache.data["/devicelist/allDevices"]?.output ?? []) as readonly DeviceData[];

async function askSignals(): Promise<Links["signals"]> {
  const isMesh = vrex.isServiceSupported("/nodes/networkconnections/NodesNetworkConnections");
  const connections = isMesh
    ? (await vrex.send(nodesConnections)).output.nodeWirelessConnections.flatMap((node) => node.connections)
    : (await vrex.send("/networkconnections/GetNetworkConnections")).output.connections;
  return signalsOf(connections);
}

async function askBackhaul(): Promise<Links["backhaul"]> {
  if (!vrex.isServiceSupported("/nodes/diagnostics/")) return {};
  const { output } = await vrex.send("/nodes/diagnostics/GetBackhaulInfo");
  // When it was measured is news every time.
  const nodes = output.backhaulDevices.map(({ timestamp: _time, ...node }) => [node.deviceUUID, node]);
  return Object.fromEntries(nodes);
}
