import { vrex } from "../../../../corvex-lib/corvex-vrex";
import { deviceCollection } from "../../../../extensions/models/devicelist/deviceCollection";
import { type NodeAttributes, nodesCollection } from "../../../../extensions/models/devicelist/nodes";
import { backhaulDevicesModel } from "../../../../extensions/models/routerAdminModel";
import { fixNodeCustomProperties, isNodePropertiesCorrupted } from "../../../../shared/sharedFunctions/nodes";

/** Reads the nodes and their links past the cache. False after a failure, which the device list reports itself. */
export async function readNodes(): Promise<boolean> {
  // The backhaul is read with the device list.
  backhaulDevicesModel.deleteCache();
  const isRead = await deviceCollection.forceUpdate().then(Boolean, () => false);
  await nodesCollection.fetch().catch(() => {});
  return isRead;
}

/** Removes what an older app has noted on a node about the phone. */
export function repairNodes(): void {
  for (const { id } of nodesCollection.models) {
    if (isNodePropertiesCorrupted(id)) void fixNodeCustomProperties(id);
  }
}

/** The address of the node that this one connects through, where the router can tell. */
export const parentAddressOf = ({ isAuthority, backhaulInfo }: NodeAttributes): string | undefined =>
  isAuthority || !vrex.isServiceSupported("/nodes/diagnostics/Diagnostics2")
    ? undefined
    : backhaulInfo?.parentIPAddress;

export function backhaulParentOf(node: NodeAttributes): NodeAttributes | undefined {
  const address = parentAddressOf(node);
  if (!address) return undefined;
  return nodesCollection.find(({ attributes }) => attributes.connection.ipAddress === address)?.attributes;
}
