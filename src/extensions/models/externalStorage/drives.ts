import type { StorageNode } from "../../../corvex-lib/corvex-vrex/actions/nodes/storage";
import type { StoragePartition } from "../../../corvex-lib/corvex-vrex/actions/storage";
import { decimalText } from "../../../runtime/text/formats";

export interface Partition extends StoragePartition {
  label: string;
  used: string;
  total: string;
  percentage: number;
}

/** One drive, on a node or on a single router */
export interface StorageDevice {
  /** Stays the same from read to read. */
  machineID: string;
  /** Its node; absent on a single router */
  deviceID?: string;
  /** The router's name of the drive, such as "sda" */
  deviceName: string;
  driveDisplayName: string;
  unsupportedDeviceType: boolean;
  /** The router can read the device and its partition table. */
  isSupported: boolean;
  partitions: Partition[];
}

export const unsupported = "Unsupported";
const units = ["byte", "kilobyte", "megabyte", "gigabyte", "terabyte"];

function computeLabel(bytes: number): string {
  if (bytes === 0) return decimalText(0, 0, { style: "unit", unit: "kilobyte" });
  const power = Math.max(
    units.findLastIndex((_, index) => 1024 ** index <= bytes),
    0,
  );
  return decimalText(bytes / 1024 ** power, 2, { style: "unit", unit: units[power] });
}

export function partitionOf(record: StoragePartition): Partition {
  const { label = "", usedKB = 0, availableKB = 0 } = record;
  const totalKB = usedKB + availableKB;
  return {
    ...record,
    label,
    used: computeLabel(usedKB * 1024),
    total: computeLabel(totalKB * 1024),
    percentage: totalKB === 0 ? 0 : (100 * usedKB) / totalKB,
  };
}

export const drivesOfNode = ({ deviceID, storageDevices }: StorageNode): StorageDevice[] =>
  storageDevices.map(({ deviceType, portId = "1", deviceName, partitionTableFormat, partitions }) => ({
    machineID: `${deviceID}-${deviceType}-${portId}`,
    deviceID,
    deviceName: deviceName ?? partitions[0]?.storageDeviceName ?? "",
    driveDisplayName: `${deviceType}-${portId}`,
    unsupportedDeviceType: deviceType === unsupported,
    isSupported: deviceType !== unsupported && partitionTableFormat !== unsupported,
    partitions: partitions.map(partitionOf),
  }));

/** A single router lists only partitions. A hub has several drives on one port, so their names count first. */
export function drivesOfRouter(partitions: readonly StoragePartition[]): StorageDevice[] {
  const drives: StorageDevice[] = [];
  for (const partition of partitions) {
    const { storageType = "", portId = "1", storageDeviceName = "", partitionTableFormat } = partition;
    const machineID = `${storageType}${portId}`;
    const known = drives.find((drive) =>
      drive.deviceName && storageDeviceName
        ? drive.deviceName === storageDeviceName
        : drive.machineID === machineID,
    );
    const drive = known ?? {
      machineID,
      deviceName: storageDeviceName,
      driveDisplayName: `${storageType} ${portId}`,
      unsupportedDeviceType: false,
      isSupported: partitionTableFormat !== unsupported,
      partitions: [],
    };
    drive.deviceName ||= storageDeviceName;
    drive.partitions.push(partitionOf(partition));
    if (!known) drives.push(drive);
  }
  return drives;
}
