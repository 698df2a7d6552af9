import { readReservations } from "../../../corvex-lib/device-manager/reservations";
import type { DeviceModel } from "../../../extensions/models/devicelist/deviceModel";
import { runSave, type SaveResult } from "../../../extensions/saving/runSave";
import { saveSpinners } from "../../../extensions/saving/saveSpinners";

/** Reserves an address for one of the device's connections; without one given, its present address. */
export function reserveAddress(device: DeviceModel, index: number, ipAddress?: string): Promise<SaveResult> {
  const wanted = ipAddress ?? device.get("connections")[index]?.ipAddress;
  const readBack = addressIs(device, index, wanted);
  return runSave(
    { save: () => device.reserve(index, ipAddress), readBack },
    { spinner: saveSpinners.reserving },
  );
}

export function releaseAddress(device: DeviceModel, index: number): Promise<SaveResult> {
  const readBack = addressIs(device, index, undefined);
  return runSave(
    { save: () => device.removeReservation(index), readBack },
    { spinner: saveSpinners.releasing },
  );
}

function addressIs(device: DeviceModel, index: number, ipAddress: string | undefined) {
  const macAddress = device.get("connections")[index]?.macAddress;
  return async () => {
    const reservations = await readReservations({ isFresh: true });
    return reservations.find((reservation) => reservation.macAddress === macAddress)?.ipAddress === ipAddress;
  };
}
