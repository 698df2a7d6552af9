/*
 * Merges two views of the same children, the router's list and the nodes joined in this setup,
 * into one list for display. A joined child that matches a listed one only lends it its location.
 * The others become waiting entries shaped like devices, and both groups share one counter for
 * unnamed nodes.
 */
import { treatAsModel } from "../../../../corvex-lib/corvex-util/nodes";
import type { Device } from "../../../../corvex-lib/device-manager";
import { withoutIsolates } from "../../../../runtime/text/isolates";
import { t } from "../../../../runtime/text/translate";
import type { SetupDevice } from "../../../../shared/machines/setup/context";

export type ListedNode = Pick<Device, "deviceID" | "deviceName" | "deviceLocation"> & {
  model: { modelNumber?: string | undefined };
  knownInterfaces: readonly { macAddress: string }[];
};

export interface ShownNode {
  name: string;
  modelNumber: string | undefined;
}

/**
 * Either match is enough, because a joined child may come without a deviceID, as the fallback to
 * its MAC address below shows.
 */
const isSame = (listed: ListedNode, { deviceID, macAddress }: SetupDevice): boolean =>
  listed.deviceID === deviceID || listed.knownInterfaces.some((known) => known.macAddress === macAddress);

/**
 * The children that the router lists, together with those that have joined in this setup. `waiting` are the ones
 * that it does not list yet.
 */
export function childrenOfNetwork(listed: readonly ListedNode[], joined: readonly SetupDevice[]) {
  let unnamed = 0;
  // Takes the first name that is not empty. The counter rises only when none is left, so numbers
  // have no gaps.
  const nameOf = (...names: (string | undefined)[]) =>
    names.find(Boolean) ?? withoutIsolates(t("Child node {0}", [++unnamed]));

  // Runs before waiting, so listed nodes get the lower numbers. The location chosen in this setup
  // wins over what the router reports.
  const known = listed.map((node) => ({
    name: nameOf(
      joined.find((child) => isSame(node, child))?.deviceLocation,
      node.deviceLocation,
      node.deviceName,
    ),
    modelNumber: node.model.modelNumber,
  }));
  const waiting = joined
    .filter((child) => !listed.some((node) => isSame(node, child)))
    .map(({ deviceID, macAddress, deviceLocation, modelNumber, hardwareVersion }) => {
      const name = nameOf(deviceLocation);
      const model = {
        modelNumber: treatAsModel(modelNumber) ?? modelNumber,
        hardwareVersion: hardwareVersion ?? "1",
      };
      return { deviceID: deviceID ?? macAddress, macAddress, deviceName: name, deviceLocation: name, model };
    });

  const all: ShownNode[] = [
    ...known,
    ...waiting.map(({ deviceName, model }) => ({ name: deviceName, modelNumber: model.modelNumber })),
  ];
  return {
    waiting,
    all: all.sort((one, other) => Number(one.name > other.name) - Number(one.name < other.name)),
  };
}
