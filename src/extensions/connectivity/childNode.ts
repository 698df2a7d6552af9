import { screenExists } from "../../features/screens";
import { findGroup } from "../models/registry";
import type { Situation } from "./situation";

declare module "../../runtime/globalEvent" {
  interface GlobalEvents {
    "notifications.childOfflineFromAction": [];
  }
}

interface NodeNews {
  networkDevice?: Record<string, unknown>;
}

/** A push message about a node, as the push plugin hands it over or as it came */
export interface NodeNotification extends NodeNews {
  additionalData?: NodeNews;
}

interface Nodes {
  getSlaveBySerialNumber(serialNumber: unknown): unknown;
}

const screen = "vantrel_nodes_child_troubleshooting";
/** A message comes from outside: the screen gets what it reads, and nothing else. */
const fields = ["friendlyName", "ssid", "uuid", "modelNumber", "hardwareVersion", "model", "hwVers"];

/** "Let's Fix It" of the message that a node is offline */
export function openChildNode({ isNodesRouter, sandbox }: Situation, notification: NodeNotification): void {
  const { networkDevice = {} } = notification.additionalData ?? notification;
  const nodes = findGroup("devicelist")?.["nodeCollection"] as Nodes | undefined;
  if (!isNodesRouter || !nodes?.getSlaveBySerialNumber(networkDevice["serialNumber"])) return;
  sandbox.globalEvent.emit("notifications.childOfflineFromAction");
  const read = Object.fromEntries(fields.map((name) => [name, networkDevice[name]]));
  if (screenExists(screen)) sandbox.globalEvent.emit("navigate", screen, { networkDevice: read });
}
