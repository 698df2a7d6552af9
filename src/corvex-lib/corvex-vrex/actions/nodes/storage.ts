import type { StoragePartition } from "../storage";

export interface StorageNode {
  deviceID: string;
  storageDevices: { deviceType: string; portId: string; partitions: StoragePartition[] }[];
}

export interface SmbServerSettings {
  isAnonymousAccessEnabled: boolean;
  username: string;
  password: string;
}

declare module "../../actions" {
  interface VrexActions {
    "/nodes/storage/RefreshStorageDevices": Action<Empty, Empty>;
    "/nodes/storage/GetNodesPartitions": Action<Empty, { storageNodes: StorageNode[] }>;
    "/nodes/storage/GetSMBServerSettings": Action<Empty, SmbServerSettings>;
    "/nodes/storage/SetSMBServerSettings": Action<SmbServerSettings, Empty>;
  }
}
