/*
 * Lists the connections of the first device entry only, or none without entries.
 */
import type { Family } from "../call";

export const networkconnections: Family = {
  "/networkconnections/GetNetworkConnections": ({ devices }) => ({
    connections: devices.entries.slice(0, 1).flatMap((node) => devices.connectionsOf(node)),
  }),
};
