/*
 * Keeps the drives plugged into the router and its nodes, and the settings for sharing them. All
 * drives are in one list per router, each marked with the device that it hangs on. The older
 * actions look at the router's own drives, the nodes actions at those of a named node. Both
 * removals go through eject, which answers at once and lets the drive vanish later.
 */
import type { StorageNode } from "../../../src/corvex-lib/corvex-vrex/actions/nodes/storage";
import { featureState } from "../../featureState";
import { type Family, Refusal } from "../call";
import type { Router } from "../router";

/** A drive, and the id of the node or router that it is plugged into */
export type Drive = StorageNode["storageDevices"][number] & { deviceID: string };

const ejectTime = 7000;

export const storageOf = featureState("storage", (_router: Router) => ({
  drives: [] as Drive[],
  /** An accepted removal never ends. */
  isStuck: false,
}));

/**
 * Compares the object itself, not its name, so drives of the same name on other nodes stay. A
 * second call for the same drive does nothing.
 */
export function unmount(router: Router, drive: Drive): void {
  const state = storageOf(router);
  state.drives = state.drives.filter((other) => other !== drive);
}

/**
 * An undefined id matches no drive, which gives an empty list.
 */
export const drivesOn = (router: Router, deviceID: string | undefined): Drive[] =>
  storageOf(router).drives.filter((drive) => drive.deviceID === deviceID);

/**
 * The id of the entry marked as the authority, or undefined if there is none.
 */
export const ownId = ({ devices }: Router) =>
  devices.entries.find(({ isAuthority }) => isAuthority)?.deviceID;

function eject(router: Router, deviceID: string | undefined, name: string): void {
  const drive = drivesOn(router, deviceID).find(({ deviceName }) => deviceName === name);
  if (!drive) throw new Refusal("ErrorUnknownStorageDevice");
  // Until the time is up the drive is still listed. When stuck, the request is accepted all the
  // same and the drive stays.
  if (!storageOf(router).isStuck) router.world.clock.after(ejectTime, () => unmount(router, drive));
}

export const storage: Family = {
  "/storage/GetMountedPartitions": (router) => ({
    partitions: drivesOn(router, ownId(router)).flatMap(({ partitions }) => partitions),
  }),
  "/storage/RemoveStorageDevice": (router, request) =>
    eject(router, ownId(router), request.storageDeviceName),
  "/storage/GetFTPServerSettings": () => ({ isEnabled: false }),
  "/storage/GetUPnPMediaServerSettings": () => ({ isEnabled: false }),

  "/nodes/storage/RefreshStorageDevices": () => {},
  "/nodes/storage/GetNodesPartitions": (router) => ({
    storageNodes: router.devices.nodes
      .filter(({ connections }) => connections.length > 0)
      .map(({ deviceID }) => ({
        deviceID,
        storageDevices: drivesOn(router, deviceID).map(({ deviceID: _, ...drive }) => drive),
      })),
  }),
  "/nodes/storage/RemoveStorageDevice": (router, request) =>
    eject(router, request.deviceID, request.storageDeviceName),
  "/nodes/storage/GetSMBServerSettings": ({ settings }) => settings.smbServer,
  "/nodes/storage/SetSMBServerSettings": ({ settings }, request) => {
    // A name and a password are needed unless anonymous access is on.
    if (!request.isAnonymousAccessEnabled) {
      if (!request.username) throw new Refusal("ErrorMissingUsername");
      if (!request.password) throw new Refusal("ErrorMissingPassword");
    }
    settings.smbServer = request;
  },
};
