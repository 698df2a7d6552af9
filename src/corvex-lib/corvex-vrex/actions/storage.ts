export interface StoragePartition {
  partitionName: string;
  storageDeviceName: string;
  label: string;
  fileSystem: string;
  usedKB: number;
  availableKB: number;
  storageType: string;
  portId: string;
  partitionTableFormat: string;
}

declare module "../actions" {
  interface VrexActions {
    "/storage/GetMountedPartitions": Action<Empty, { partitions: StoragePartition[] }>;
    "/storage/GetFTPServerSettings": Action<Empty, { isEnabled: boolean }>;
    "/storage/GetUPnPMediaServerSettings": Action<Empty, { isEnabled: boolean }>;
  }
}
