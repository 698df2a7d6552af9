import * as v from "valibot";
import type { Infer } from "../../../runtime/schema";
import { type ActionsOf, read, write } from "../family";

export const StoragePartition = v.object({
  partitionName: v.string(),
  storageDeviceName: v.string(),
  label: v.string(),
  fileSystem: v.string(),
  usedKB: v.number(),
  availableKB: v.number(),
  storageType: v.optional(v.string()),
  portId: v.optional(v.string()),
  partitionTableFormat: v.optional(v.string()),
});
export type StoragePartition = Infer<typeof StoragePartition>;

export const actions = {
  "/storage/GetMountedPartitions": read({ partitions: v.array(StoragePartition) }),
  "/storage/RemoveStorageDevice": write<{ storageDeviceName: string }>(),
  "/storage/GetFTPServerSettings": read({ isEnabled: v.boolean() }),
  "/storage/GetUPnPMediaServerSettings": read({ isEnabled: v.boolean() }),
};

declare module "../actions" {
  interface VrexActions extends ActionsOf<typeof actions> {}
}
