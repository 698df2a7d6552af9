import * as v from "valibot";
import type { Infer } from "../../../../runtime/schema";
import { type ActionsOf, read, write } from "../../family";
import { StoragePartition } from "../storage";

export const StorageNode = v.object({
  deviceID: v.string(),
  storageDevices: v.array(
    v.object({
      deviceType: v.string(),
      deviceName: v.string(),
      portId: v.string(),
      partitionTableFormat: v.optional(v.string()),
      partitions: v.array(StoragePartition),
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
  "/nodes/storage/GetNodesPartitions": read({ storageNodes: v.array(StorageNode) }),
  /** Only accepts the order: the drive leaves the list some seconds later. */
  "/nodes/storage/RemoveStorageDevice": write<{ deviceID: string; storageDeviceName: string }>(),
  "/nodes/storage/GetSMBServerSettings": read(SmbServerSettings),
  "/nodes/storage/SetSMBServerSettings": write<SmbServerSettings>(),
};

declare module "../../actions" {
  interface VrexActions extends ActionsOf<typeof actions> {}
}
