/*
 * Answers for the mesh: the mode of a device, how its nodes are linked, their wireless connections
 * and the health check modules. The backhaul and the connections are derived from the device list
 * at each call, so they follow changes there without any state of their own. Setting the mode
 * changes the settings at once but secures the account only after a short delay.
 */
import type { BackhaulDevice } from "../../../../src/corvex-lib/corvex-vrex/actions/nodes/diagnostics";
import { newNodeOf } from "../../../nodes/newNodeOf";
import { type Family, Refusal } from "../../call";
import { routerTime } from "../../clock";
import type { Router } from "../../router";

/** How the child nodes reach the parent. */
function backhaul({ address, devices, settings, now }: Router): BackhaulDevice[] {
  // The authority has no parent to reach, and nodes without a connection are offline, so neither
  // gets an entry.
  const children = devices.nodes.filter(
    ({ isAuthority, connections }) => !isAuthority && connections.length > 0,
  );
  // Only the first connection of a child counts. If its parent or the parent's address is unknown,
  // the router's own address stands in, so the field is filled either way.
  return children.map(({ deviceID, connections: [connection] }) => {
    // Both ends are derived from one value: with a signal of -60 the station reports -60 and the
    // access point -58.
    const signal = devices.signalOf(deviceID);
    return {
      deviceUUID: deviceID,
      ipAddress: connection?.ipAddress ?? "",
      parentIPAddress: devices.find(connection?.parentDeviceID ?? "")?.connections[0]?.ipAddress ?? address,
      connectionType: connection?.wireless ? "Wireless" : "Wired",
      speedMbps: connection?.wireless ? "433" : "1000",
      // Also of a node on a cable: what its radio had before
      wirelessConnectionInfo: {
        radioID: "RADIO_5GHz",
        channel: 149,
        apRSSI: signal + 2,
        stationRSSI: signal,
      },
      timestamp: routerTime(settings.clock, now),
    };
  });
}

/** What the nodes of a mesh tell about themselves and each other. */
export const mesh: Family = {
  "/nodes/smartmode/GetDeviceMode": ({ settings }) => ({ mode: settings.deviceMode }),
  "/nodes/smartmode/SetDeviceMode": (router, { mode }) => {
    // Checked first, so a router that is still starting up gives this error whatever mode is asked
    // for.
    if (router.isStartingUp) throw new Refusal("_ErrorNotReady");
    // Only a repeated "Master" is refused; setting any other mode again is accepted.
    if (mode === "Master" && router.settings.deviceMode === mode) throw new Refusal("ErrorAlreadyMaster");
    // A new node with limitation 4 cannot become the master, while a router that is no new node
    // has no limitation and passes.
    if (mode === "Master" && newNodeOf(router)?.modeLimitation === 4)
      throw new Refusal("ErrorUnsupportedMode");
    router.settings.deviceMode = mode;
    // Not at once: a transaction may still be undone.
    router.world.clock.after(router.timing.notice, () => router.secureAccount());
  },

  "/nodes/diagnostics/GetBackhaulInfo": (router) => ({ backhaulDevices: backhaul(router) }),
  "/nodes/networkconnections/GetNodesWirelessNetworkConnections": ({ devices }) => ({
    nodeWirelessConnections: devices.nodes.map((node) => ({
      deviceID: node.deviceID,
      connections: devices.connectionsOf(node).filter(({ wireless }) => wireless?.band),
    })),
  }),
  "/nodes/healthcheck/GetSupportedHealthCheckModules": ({ settings }) => ({
    supportedHealthCheckModules: settings.healthCheckModules,
  }),
};
