import { isEqual, shareUnchanged } from "../../runtime/paths";
import { vrex } from "../corvex-vrex";
import type { DeviceEntry, DeviceProperty } from "../corvex-vrex/actions/devicelist";
import type { DhcpReservation } from "../corvex-vrex/actions/router";
import {
  type ConnectionData,
  type DeviceData,
  describe,
  type Links,
  noLinks,
  preferredOf,
  propertyOf,
  shownName,
} from "./describe";
import { knownReservations, release, reserve } from "./reservations";

type FindDevice = (deviceID: string | undefined) => Device | undefined;

/** A class whose objects carry the fields of a record, for those who assign them. */
const FieldsOf = <Data>() => Object as unknown as new () => Data;

/** One way in which a device is connected, and what can be done about its address */
export class Connection extends FieldsOf<ConnectionData>() {
  readonly #device: Device;
  readonly #find: FindDevice;

  constructor(data: ConnectionData, device: Device, find: FindDevice) {
    super();
    Object.assign(this, data);
    this.#device = device;
    this.#find = find;
  }

  /** The address that the router keeps for the device */
  get dhcpReservation(): DhcpReservation | undefined {
    return knownReservations().find(({ macAddress }) => macAddress === this.macAddress);
  }

  reserveDHCPAddress(ipAddress = this.ipAddress): Promise<DhcpReservation> {
    return reserve({
      macAddress: this.macAddress,
      ipAddress,
      description: shownName(this.#device.deviceName),
    });
  }

  removeDHCPReservation(): Promise<void> {
    return release(this.macAddress);
  }

  /** The node on which the device hangs */
  getParentDevice(): Device | undefined {
    return this.#find(this.parentDeviceID);
  }
}

/** A device as it is now, and what can be done with it. The object stays the same while the device is listed. */
export class Device extends FieldsOf<Omit<DeviceData, "connections">>() {
  /** The same as plain data, replaced whenever anything changes */
  data = undefined as unknown as DeviceData;
  connections: readonly Connection[] = [];
  preferredConnection: Connection | undefined;
  /** The cache's generation after the latest write: answers to earlier requests do not know of it. */
  writtenIn = 0;
  #entry: DeviceEntry;
  #links: Links = noLinks;
  readonly #find: FindDevice;

  constructor(entry: DeviceEntry, links: Links, find: FindDevice, wasGuest: boolean) {
    super();
    this.isGuest = wasGuest;
    this.#entry = entry;
    this.#find = find;
    this.update(entry, links);
  }

  /** Takes what the router tells. False when it is nothing new. */
  update(entry = this.#entry, links = this.#links): boolean {
    if (this.data && this.#isWellLinked(links) && isEqual(entry, this.#entry)) return false;
    this.#entry = entry;
    this.#links = links;
    const data = shareUnchanged(this.data, describe(entry, links, this.isGuest));
    if (data === this.data) return false;
    this.data = data;
    const { connections, ...fields } = data;
    Object.assign(this, fields);
    this.connections = connections.map((connection) => new Connection(connection, this, this.#find));
    this.preferredConnection = preferredOf(this.connections);
    return true;
  }

  /** A name or icon that is left out stays as it is. */
  setUserDefinedNameAndIcon(name?: string, icon?: string): Promise<void> {
    return this.#write({ userDeviceName: name, userDeviceIcon: icon });
  }

  setUserDefinedName(name: string): Promise<void> {
    return this.#write({ userDeviceName: name });
  }

  setUserDefinedLocation(location: string): Promise<void> {
    return this.#write({ userDeviceLocation: location });
  }

  setUserDefinedModelAndUnitData(model: string, manufacturer: string, os: string): Promise<void> {
    return this.#write({
      userDeviceModelNumber: model,
      userDeviceManufacturer: manufacturer,
      userDeviceOS: os,
    });
  }

  getUserDefinedProperties(): Readonly<Record<string, string>> {
    const own = this.properties.filter(({ name }) => name.startsWith("userDevice"));
    return Object.fromEntries(own.map(({ name, value }) => [name, value]));
  }

  /** What the app notes about a device, the router keeps under a name. */
  getCustomProperty(name: string): string | undefined {
    return propertyOf(this.properties, name);
  }

  setCustomProperty(name: string, value: string): Promise<void> {
    return this.#write({ [name]: value });
  }

  removeCustomProperty(name: string): Promise<void> {
    return this.#write({}, [name]);
  }

  toJSON(): DeviceData {
    return this.data;
  }

  /** The device's own connections are as they were. Unchanged links are shared, so that looking is enough. */
  #isWellLinked({ signals, backhaul }: Links): boolean {
    const known = this.#links;
    return (
      backhaul[this.deviceID] === known.backhaul[this.deviceID] &&
      this.connections.every(({ macAddress }) => signals[macAddress] === known.signals[macAddress])
    );
  }

  async #write(values: Record<string, string | undefined>, propertiesToRemove: string[] = []): Promise<void> {
    const propertiesToModify = Object.entries(values).flatMap(([name, value]): DeviceProperty[] =>
      value === undefined ? [] : [{ name, value }],
    );
    await vrex.send("/devicelist/SetDeviceProperties", {
      deviceID: this.deviceID,
      ...(propertiesToModify.length > 0 && { propertiesToModify }),
      ...(propertiesToRemove.length > 0 && { propertiesToRemove }),
    });
    this.writtenIn = vrex.cache.generation;
    // The next caller sees the change without waiting for the next poll.
    const replaced = new Set([...Object.keys(values), ...propertiesToRemove]);
    const properties = this.#entry.properties.filter(({ name }) => !replaced.has(name));
    this.update({ ...this.#entry, properties: [...properties, ...propertiesToModify] });
  }
}
