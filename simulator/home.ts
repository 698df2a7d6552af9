import type { Band } from "../src/corvex-lib/corvex-vrex/actions/wirelessap";

/** A device of the home as a person would describe it; the router makes its list from these. */
export interface HomeDevice {
  /** The name that it gives itself. Some give none. */
  name?: string;
  /** What it is; also the key of its icon. */
  kind: string;
  maker?: string;
  model?: string;
  system?: string;
  /** By cable instead of Wi-Fi */
  wired?: boolean;
  /** 5 GHz when it does not say */
  band?: Band;
  /** The node that it hangs on; the parent when it does not say */
  node?: string;
  isGuest?: boolean;
  isOffline?: boolean;
  /** The phone on which the app runs */
  isPhone?: boolean;
}

/** How a child node reaches the parent */
export interface NodeLink {
  /** The node that it connects through, which is listed before it; the parent when it does not say */
  via?: string;
  /** In dBm; -54 when it does not say */
  signal?: number;
  wired?: boolean;
}

export interface HomeNode extends NodeLink {
  name: string;
  modelNumber: string;
  serialNumber: string;
  /** Made up from its place in the home when it does not say */
  macAddress?: string;
  /** Nobody has told the router where it stands. */
  isUnnamed?: boolean;
  /** The last node has gone dark. */
  isOffline?: boolean;
}

export interface Home {
  wifi: { name: string; password: string };
  guestWifi: { name: string; password: string };
  router: {
    address: string;
    /** 24 when it does not say: room for 250 devices */
    networkPrefixLength?: number;
    adminPassword: string;
    passwordHint: string;
    /** Printed on the bottom of the router */
    recoveryKey: string;
  };
  /** The parent first */
  nodes: HomeNode[];
  devices: HomeDevice[];
  /** The cloud account that owns the home; a home may belong to nobody. */
  owner?: { username: string; password: string; networkId: string };
}

/** The home in which the app is developed, tested and shown. */
export function harbourHome(): Home {
  return {
    wifi: { name: "Harbour Home", password: "sail-away-2026" },
    guestWifi: { name: "Harbour Guest", password: "welcome-aboard" },
    router: {
      address: "192.168.1.1",
      adminPassword: "Harbour-2026!",
      passwordHint: "Where the boat lies, and the year",
      recoveryKey: "27183",
    },
    nodes: [
      { name: "Living room", modelNumber: "QX300", serialNumber: "47A1C0003001" },
      { name: "Office", modelNumber: "QX300", serialNumber: "47A1C0003002" },
    ],
    devices: [
      { name: "Maya's phone", kind: "smartphone", system: "Android 14", isPhone: true },
      { name: "Maya's laptop", kind: "laptop-pc", system: "Linux", node: "Office" },
      { name: "Leo's tablet", kind: "generic-tablet", system: "Android 13" },
      { name: "Living room TV", kind: "tv-hdtv", maker: "Solvane", model: "S55", wired: true },
      { name: "Game console", kind: "game-consoles", maker: "Pixelforge", wired: true },
      { name: "Kitchen speaker", kind: "smart-speaker", maker: "Humm", band: "2.4GHz" },
      { name: "Front door", kind: "doorbell-cam", maker: "Portico", band: "2.4GHz" },
      { name: "Thermostat", kind: "smart-thermostat", maker: "Evenday", band: "2.4GHz" },
      {
        name: "Printer",
        kind: "printer-inkjet",
        maker: "Inkwell",
        model: "P4",
        band: "2.4GHz",
        node: "Office",
      },
      {
        name: "Family photos",
        kind: "net-drive",
        maker: "Keepsafe",
        model: "Duo",
        wired: true,
        node: "Office",
      },
      { name: "Vacuum", kind: "smart-vacuum", maker: "Dustin", band: "2.4GHz" },
      { name: "Air monitor", kind: "generic-device-set", node: "Office" },
      { name: "Old phone", kind: "smartphone", system: "Android 9", isOffline: true },
      { name: "Grandma's e-reader", kind: "tablet-ereader", band: "2.4GHz", isOffline: true },
      { name: "Holiday projector", kind: "generic-display", isOffline: true },
    ],
    owner: { username: "owner@example.com", password: "Harbour-2026!", networkId: "harbour-home-1" },
  };
}

const crowd: HomeDevice[] = [
  { kind: "smartphone" },
  { kind: "laptop-pc" },
  { kind: "smart-speaker", band: "2.4GHz" },
  { kind: "tessik-ledbulb", band: "2.4GHz" },
  { kind: "desktop-pc", wired: true },
];

/** The same home with a great many devices, for measuring. */
export function crowdedHome(count: number): Home {
  const home = harbourHome();
  Object.assign(home.router, { address: "192.168.0.1", networkPrefixLength: 22 });
  while (home.devices.length < count) {
    const device = crowd[home.devices.length % crowd.length] as HomeDevice;
    home.devices.push({ ...device, name: `${device.kind} ${home.devices.length}` });
  }
  return home;
}
