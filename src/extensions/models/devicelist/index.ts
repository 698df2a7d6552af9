import { deviceManager } from "../../../corvex-lib/device-manager";
import { failureOf, malformedAnswer } from "../../../vrex-js/failure";
import { shareModels } from "../registry";
import { radioCollection } from "../wireless/radioCollection";
import { deviceCollection } from "./deviceCollection";
import { DhcpModel } from "./deviceModel";
import { masterNode, nodesCollection } from "./nodes";
import {
  blockDevicelistRefresh,
  holdPolling,
  listen,
  refreshDevicelist,
  startPolling,
  stopPolling,
  unblockDevicelistRefresh,
} from "./polling";
import { refreshCache, updateFromNative } from "./refresh";
import { type SortedDevices, sortDevices } from "./sortedDevices";

/** Radios that make no sense are missing from the Wi-Fi tile, and keep nobody out. */
function unlessMalformed(failure: unknown): void {
  if (failureOf(failure).result !== malformedAnswer) throw failure;
}

let sortedDevices: SortedDevices = sortDevices([]);

/** The one list of the home's devices, and everything that keeps it current */
export const devicelist = {
  deviceCollection,
  nodesCollection,
  masterNode,
  DhcpModel,

  /** The devices by what screens show together. Assign the collection after taking devices out of it. */
  get sortedDevices(): SortedDevices {
    return sortedDevices;
  },
  set sortedDevices(devices: typeof deviceCollection) {
    sortedDevices = sortDevices(devices);
  },

  /** The nodes tell who is connected to them. */
  get hasNodesNetworkConnections(): boolean {
    return deviceManager.getRouterSupport().NodesNetworkConnections;
  },

  /** The first read after a sign-in: the devices, and the radios whose names they show */
  async init(): Promise<void> {
    listen();
    // Who is connected to which node can wait for the next look.
    const isMesh = devicelist.hasNodesNetworkConnections;
    if (isMesh) deviceManager.setOptions({ doGetNetworkConnectionsInMainUpdate: false });
    try {
      await Promise.all([deviceCollection.init(), radioCollection.fetch().catch(unlessMalformed)]);
    } finally {
      if (isMesh) deviceManager.setOptions({ doGetNetworkConnectionsInMainUpdate: true });
    }
  },

  /** Forgets the devices of the device library. */
  reset: () => deviceManager.reset(),
  listen,
  startPolling,
  stopPolling,
  holdPolling,
  refreshDevicelist,
  blockDevicelistRefresh,
  unblockDevicelistRefresh,
  refreshCache,
  updateFromNative,
};

deviceCollection.on("collectionSync", () => {
  devicelist.sortedDevices = deviceCollection;
});
document.addEventListener("storageChange", (event) => updateFromNative(event as object));

declare module "../registry" {
  interface SharedModels {
    devicelist: typeof devicelist;
  }
}

shareModels("devicelist", devicelist);
