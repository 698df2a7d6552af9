/*
 * Plugs simulated USB drives into the router or one of its nodes, pulls them out and decides how
 * an eject ends. The orders share the storage record that `storageOf` gives for the router: what
 * is plugged in is pushed onto its list, and pulling out searches that list by partition label.
 * The scene uses the same function as the order, so its drives get their ports and names by the
 * same rules.
 */
import { drivesOn, ownId, storageOf, unmount } from "../router/actions/storage";
import type { Scene } from "../scene";
import type { World } from "../world";

interface NewDrive {
  /** Without it the drive goes into the parent node or the single router. */
  node?: string;
  deviceType?: string;
  partitionTableFormat?: string;
  /** Sizes in GB */
  partitions?: { label: string; fileSystem?: string; size?: number; used?: number }[];
}

/**
 * Fractions are welcome: 9.5 GB becomes 9,961,472 KB.
 */
const kilobytes = (gigabytes: number) => Math.round(gigabytes * 1024 ** 2);

function drivePluggedIn({ router }: World, drive: NewDrive = {}): void {
  const { node, deviceType = "USB", partitionTableFormat = "MBR", partitions = [{ label: "Stick" }] } = drive;
  const deviceID = node === undefined ? ownId(router) : router.devices.find(node)?.deviceID;
  if (!deviceID) throw new Error(`no node "${node}" in this home`);
  // Ports are counted for each node apart, so a drive on a child may have the same port and device
  // name as one on the parent. A fourth drive on one node throws.
  const taken = drivesOn(router, deviceID).map(({ portId }) => portId);
  const portId = ["1", "2", "3"].find((port) => !taken.includes(port));
  if (!portId) throw new Error("no USB port is free");
  // Port "2" gives "sdb", and the first partition there is "sdb1".
  const deviceName = `sd${"abc"[Number(portId) - 1]}`;
  storageOf(router).drives.push({
    ...{ deviceID, deviceType, deviceName, portId, partitionTableFormat },
    partitions: partitions.map(({ label, fileSystem = "NTFS", size = 32, used = 4 }, index) => ({
      ...{ label, fileSystem, portId, partitionTableFormat },
      partitionName: `${deviceName}${index + 1}`,
      storageDeviceName: deviceName,
      storageType: deviceType,
      usedKB: kilobytes(used),
      availableKB: kilobytes(size - used),
    })),
  });
}

export const driveOrders = {
  drivePluggedIn,
  /** By the label of one of its partitions */
  drivePulledOut({ router }: World, { label }: { label: string }) {
    // When several drives carry the label, the first in the list is taken.
    const drive = storageOf(router).drives.find(({ partitions }) =>
      partitions.some((one) => one.label === label),
    );
    if (!drive) throw new Error(`no drive "${label}" in this home`);
    unmount(router, drive);
  },
  ejectGoes({ router }: World, { ending }: { ending: "succeeds" | "hangs" }) {
    storageOf(router).isStuck = ending === "hangs";
  },
};

export const driveScenes = {
  /** Two drives on the parent and one on its first child. After `plainRouter` the router has the first two. */
  usbDrives: (world) => {
    const { services, devices } = world.router;
    services.switch(
      services.offers("/nodes/") ? "/nodes/storage/SMBServer" : "/storage/UPnPMediaServer",
      true,
    );
    drivePluggedIn(world, {
      partitions: [
        { label: "Photos", size: 500, used: 410 },
        { label: "Backups", fileSystem: "HFS+", size: 1500, used: 620 },
      ],
    });
    drivePluggedIn(world, { partitions: [{ label: "Music", fileSystem: "FAT32", size: 64, used: 9.5 }] });
    // The parent comes first in `nodes`, so this is the first child. A home without one just goes
    // without the third drive.
    const child = devices.nodes[1];
    if (child)
      drivePluggedIn(world, { node: child.deviceID, partitions: [{ label: "Scans", fileSystem: "APFS" }] });
  },
} satisfies Record<string, Scene>;
