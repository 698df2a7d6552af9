import * as v from "valibot";
import { type Infer, lenientArray } from "../../../../runtime/schema";
import { type ActionsOf, read, write } from "../../family";
import { StoragePartition } from "../storage";

export const StorageNode = v.object({
  deviceID: v.string(),
  storageDevices: lenientArray(
    v.object({
      deviceType: v.string(),
      deviceName: v.optional(v.string()),
      portId: v.optional(v.string()),
      partitionTableFormat: v.optional(v.string()),
      partitions: lenientArray(StoragePartition),
    }),
  ),
});
export type StorageNode = Infer<typeof StorageNode>;

export const SmbServerSettings = v.object({
  isAnonymousAccessEnabled: v.boolean(),
  username: v.optional(v.string()),
  password: v.optional(v.string()),
});
export type SmbServerSettings = Infer<typeof SmbServerSettings>;

export const actions = {
  "/nodes/storage/RefreshStorageDevices": write(),
  "/nodes/storage/GetNodesPartitions": read({ storageNodes: lenientArray(StorageNode) }),
  /** Only accepts the order: the drive leaves the list some seconds later. */
  "/nodes/storage/RemoveStorageDevice": write<{ deviceID: string; storageDeviceName: string }>(),
  "/nodes/storage/GetSMBServerSettings": read(SmbServerSettings),
  "/nodes/storage/SetSMBServerSettings": write<SmbServerSettings>(),
};

declare module "../../actions" {
  interface VrexActions extends ActionsOf<typeof actions> {}
}
