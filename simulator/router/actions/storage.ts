import { type Family, Refusal } from "../call";

/** Nothing is plugged into the home's USB ports. */
export const storage: Family = {
  "/storage/GetMountedPartitions": () => ({ partitions: [] }),
  "/storage/GetFTPServerSettings": () => ({ isEnabled: false }),
  "/storage/GetUPnPMediaServerSettings": () => ({ isEnabled: false }),

  "/nodes/storage/RefreshStorageDevices": () => {},
  "/nodes/storage/GetNodesPartitions": ({ devices }) => ({
    storageNodes: devices.nodes.map(({ deviceID }) => ({ deviceID, storageDevices: [] })),
  }),
  "/nodes/storage/GetSMBServerSettings": ({ settings }) => settings.smbServer,
  "/nodes/storage/SetSMBServerSettings": ({ settings }, request) => {
    if (!request.isAnonymousAccessEnabled) {
      if (!request.username) throw new Refusal("ErrorMissingUsername");
      if (!request.password) throw new Refusal("ErrorMissingPassword");
    }
    settings.smbServer = request;
  },
};
