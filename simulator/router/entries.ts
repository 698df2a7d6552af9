/*
 * Builds the simulated router's device list entries, with one builder for nodes and one for
 * whatever else is in the home. Both start from the same base, derived from the MAC address. A new
 * entry has no connections, which updatableNodes treats as not available.
 */
import type { DeviceEntry } from "../../src/corvex-lib/corvex-vrex/actions/devicelist";
import type { HomeDevice, HomeNode } from "../home";

export const firmware = { firmwareVersion: "2.4.11.210387", firmwareDate: "2026-09-14T09:30:00Z" };

/**
 * The id follows from the MAC address alone, so an address ending in 0A:1B gives an id ending in
 * 0a1b whenever it is built.
 */
const common = (macAddress: string) => ({
  deviceID: `6f1d9c40-3b52-4a7e-9d11-${macAddress.replaceAll(":", "").toLowerCase()}`,
  lastChangeRevision: 0,
  connections: [],
  maxAllowedProperties: 16,
});

/** How the router lists one of its nodes. */
export function nodeEntry(node: HomeNode, macAddress: string, isAuthority: boolean): DeviceEntry {
  const { name, modelNumber, serialNumber } = node;
  // nodesOf tells nodes from clients by isAuthority and nodeType, so every node needs its nodeType
  // here.
  return {
    ...common(macAddress),
    model: {
      deviceType: `router-${modelNumber.toLowerCase()}`,
      manufacturer: "Vantrel",
      modelNumber,
      hardwareVersion: "1",
    },
    unit: { serialNumber, ...firmware },
    isAuthority,
    nodeType: isAuthority ? "Master" : "Slave",
    ...(!isAuthority && { isHomeKitSupported: true }),
    friendlyName: `Vantrel${serialNumber.slice(-5)}`,
    knownInterfaces: [{ macAddress, interfaceType: isAuthority ? "Wired" : "Wireless" }],
    properties: node.isUnnamed
      ? []
      : [
          { name: "userDeviceName", value: name },
          { name: "userDeviceLocation", value: name },
        ],
  };
}

/** How it lists anything else: only what the device tells about itself. */
export function clientEntry(device: HomeDevice, macAddress: string): DeviceEntry {
  const { name, kind, maker, model, system, wired } = device;
  // Unknown details are left out altogether. An empty name is still kept, since only undefined
  // drops it, while an empty maker or model is dropped.
  return {
    ...common(macAddress),
    model: { deviceType: kind, ...(maker && { manufacturer: maker }), ...(model && { modelNumber: model }) },
    unit: { ...(system && { operatingSystem: system }) },
    isAuthority: false,
    ...(name !== undefined && { friendlyName: name }),
    knownInterfaces: [{ macAddress, interfaceType: wired ? "Wired" : "Wireless" }],
    properties: [],
  };
}
