import { isEmpty } from "../../runtime/schema";
import { t } from "../../runtime/text/translate";
import type {
  DeviceConnection,
  DeviceEntry,
  DeviceInterface,
  DeviceProperty,
} from "../corvex-vrex/actions/devicelist";
import type { NetworkConnection } from "../corvex-vrex/actions/networkconnections";
import type { BackhaulDevice } from "../corvex-vrex/actions/nodes/diagnostics";
import { findDeviceIcon } from "./icons";

/** How well a device is connected. A signal in decibels would be news with every look. */
interface Signal {
  /** 0 weak to 3 excellent */
  signalStrengthIndex: number;
  /** The device can use several bands at once. */
  isMLOCapable?: boolean;
}

/** How a node reaches its parent */
type BackhaulInfo = Omit<BackhaulDevice, "timestamp">;

/** What the router tells of its connections beside the list: the signals by address, and how each node is connected */
export interface Links {
  signals: Readonly<Record<string, WirelessData | undefined>>;
  backhaul: Readonly<Record<string, BackhaulInfo>>;
}

export const noLinks: Links = { signals: {}, backhaul: {} };

export function signalsOf(connections: readonly NetworkConnection[]): Links["signals"] {
  const signals = connections.map(({ macAddress, wireless = {} }): [string, WirelessData | undefined] => {
    // Of a device on a cable some routers give an empty record.
    if (isEmpty(wireless)) return [macAddress, undefined];
    const { bssid = "", band = "", signalDecibels, isMLOCapable } = wireless;
    const signal = signalDecibels !== undefined && { signalStrengthIndex: strengthOf(signalDecibels) };
    return [macAddress, { bssid, band, ...signal, ...(isMLOCapable && { isMLOCapable }) }];
  });
  return Object.fromEntries(signals);
}

interface WirelessData extends Partial<Signal> {
  bssid: string;
  band: string;
  /** Only of nodes */
  signalDecibels?: number;
}

export interface ConnectionData extends Omit<DeviceConnection, "wireless" | "ipAddress"> {
  /** Empty until the device has one */
  ipAddress: string;
  wireless?: WirelessData;
}

/** A device as plain data */
export interface DeviceData
  extends Pick<
    DeviceEntry,
    "deviceID" | "lastChangeRevision" | "model" | "unit" | "properties" | "maxAllowedProperties"
  > {
  isAuthority: boolean;
  /** Empty for everything but nodes */
  nodeType: "" | "Master" | "Slave";
  /** The name that the device gives itself */
  friendlyName: string;
  defaultFriendlyName: string;
  /** The user's name for it, else its own; "networkDevice" or "guestNetworkDevice" for one without any */
  deviceName: string;
  deviceIcon: string;
  /** Where a node stands, as the user says */
  deviceLocation: string;
  knownInterfaces: readonly DeviceInterface[];
  knownMACAddresses: readonly string[];
  connections: readonly ConnectionData[];
  ipAddress: string;
  currentMacAddress: string;
  isOnline: boolean;
  isGuest: boolean;
  backhaulInfo: BackhaulInfo | undefined;
}

/** Stand for the name of a device that has none. */
const nameless = { guest: "guestNetworkDevice", home: "networkDevice" };

export const isNameless = (deviceName: string): boolean => Object.values(nameless).includes(deviceName);

/** The name as people read it */
export const shownName = (deviceName: string): string =>
  isNameless(deviceName) ? t("Network Device") : deviceName;

export const propertyOf = (properties: readonly DeviceProperty[], name: string): string | undefined =>
  properties.find((property) => property.name === name)?.value;

/** The connection that says most about a device: a cable goes first. */
export const preferredOf = <C extends Pick<ConnectionData, "wireless">>(
  connections: readonly C[],
): C | undefined => connections.find(({ wireless }) => !wireless) ?? connections[0];

/** `wasGuest`: a device that has left does not say on which network it was. */
export function describe(entry: DeviceEntry, links: Links, wasGuest: boolean): DeviceData {
  const { knownInterfaces, properties, friendlyName = "" } = entry;
  const backhaulInfo = links.backhaul[entry.deviceID];
  const connections = entry.connections.map((connection) => {
    // Some routers tell only once how an interface is connected.
    const own = knownInterfaces.find(({ macAddress }) => macAddress === connection.macAddress);
    return withSignal({ ...own, ...connection }, links, backhaulInfo);
  });
  const preferred = preferredOf(connections);
  const isGuest = connections.length === 0 ? wasGuest : connections.some((connection) => connection.isGuest);
  return {
    deviceID: entry.deviceID,
    lastChangeRevision: entry.lastChangeRevision,
    ...withNotes(entry),
    isAuthority: entry.isAuthority === true,
    nodeType: entry.nodeType ?? "",
    friendlyName,
    defaultFriendlyName: friendlyName,
    deviceName:
      [propertyOf(properties, "userDeviceName"), friendlyName].find((name) => name?.trim()) ??
      (isGuest ? nameless.guest : nameless.home),
    deviceIcon: findDeviceIcon(entry),
    deviceLocation: propertyOf(properties, "userDeviceLocation") ?? "",
    knownInterfaces,
    knownMACAddresses: knownInterfaces.map(({ macAddress }) => macAddress),
    connections,
    ipAddress: preferred?.ipAddress ?? "",
    currentMacAddress: preferred?.macAddress ?? "",
    properties,
    maxAllowedProperties: entry.maxAllowedProperties,
    isOnline: connections.length > 0,
    isGuest,
    backhaulInfo,
  };
}

/** What the device does not tell about itself, the app may have noted. */
function withNotes({ model, unit, properties }: DeviceEntry): Pick<DeviceEntry, "model" | "unit"> {
  const modelNumber = propertyOf(properties, "userDeviceModelNumber");
  const manufacturer = propertyOf(properties, "userDeviceManufacturer");
  const operatingSystem = propertyOf(properties, "userDeviceOS");
  return {
    model: { ...model, ...(modelNumber && { modelNumber }), ...(manufacturer && { manufacturer }) },
    unit: { ...unit, ...(operatingSystem && { operatingSystem }) },
  };
}

function withSignal(
  connection: DeviceConnection,
  { signals }: Links,
  backhaul: BackhaulInfo | undefined,
): ConnectionData {
  const { wireless, ipAddress = "" } = connection;
  const decibels = backhaul?.wirelessConnectionInfo?.stationRSSI;
  const signal =
    decibels === undefined
      ? signals[connection.macAddress]
      : { signalDecibels: decibels, signalStrengthIndex: strengthOf(decibels, nodeSteps) };
  // Some lists leave out who is on Wi-Fi: the signal tells it then.
  const isWired = (backhaul?.connectionType ?? connection.interfaceType) === "Wired";
  if (!wireless && (!signal || isWired)) return { ...connection, ipAddress };
  return { ...connection, ipAddress, wireless: { bssid: "", band: "", ...signal, ...wireless } };
}

/** A node's link carries the traffic of many devices, so it needs a stronger signal than one device does. */
const nodeSteps = [-70, -60, -50];

/** How many of three steps the signal reaches */
const strengthOf = (decibels: number, steps = [-80, -70, -60]): number =>
  steps.filter((step) => decibels >= step).length;
