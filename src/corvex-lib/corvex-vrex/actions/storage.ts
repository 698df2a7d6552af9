/*
 * Defines the storage calls by action path: mounted partitions and two service switches are read,
 * and a removal is sent with a device name. A schema passed to `read` checks the router's output
 * at run time, whereas the type given to `write` exists only for the compiler.
 */
import * as v from "valibot";
import { type Infer, lenientArray } from "../../../runtime/schema";
import { type ActionsOf, read, write } from "../family";

/** A partition without a name, or in a format that the router cannot read, lacks some of it. */
export const StoragePartition = v.object({
  partitionName: v.optional(v.string()),
  storageDeviceName: v.optional(v.string()),
  label: v.optional(v.string()),
  fileSystem: v.optional(v.string()),
  usedKB: v.optional(v.number()),
  availableKB: v.optional(v.number()),
  storageType: v.optional(v.string()),
  portId: v.optional(v.string()),
  partitionTableFormat: v.optional(v.string()),
});
export type StoragePartition = Infer<typeof StoragePartition>;

/**
 * Keys start with `/storage/` because the schema lookup turns that prefix into this file's path,
 * `./actions/storage.ts`.
 */
export const actions = {
  "/storage/GetMountedPartitions": read({ partitions: lenientArray(StoragePartition) }),
  "/storage/RemoveStorageDevice": write<{ storageDeviceName: string }>(),
  "/storage/GetFTPServerSettings": read({ isEnabled: v.boolean() }),
  "/storage/GetUPnPMediaServerSettings": read({ isEnabled: v.boolean() }),
};

declare module "../actions" {
  interface VrexActions extends ActionsOf<typeof actions> {}
}
