/*
 * Decides which nodes are offered new firmware and how an update goes. Both orders write into the
 * state that `firmwareOf` gives for the router, and the scenes are put together from these orders.
 */
import { type FirmwareState, firmwareOf, nodesOf } from "../router/firmware";
import type { Scene } from "../scene";
import type { World } from "../world";

export const newVersion = "2.5.3.214902";

export const firmwareOrders = {
  /** For one `node`, else for all. `from`: the version that it runs until then */
  updateIsOffered({ router }: World, offer: { node?: string; version?: string; from?: string } = {}) {
    const { node, version = newVersion, from } = offer;
    // An unknown name gives a list with one undefined entry, which the check inside the loop turns
    // into an error.
    for (const entry of node === undefined ? nodesOf(router) : [router.devices.find(node)]) {
      if (!entry) throw new Error(`no node "${node}" in this home`);
      firmwareOf(router).offers[entry.deviceID] = version;
      if (from === undefined) continue;
      // A new object takes the place of `unit`, so the old one keeps its version.
      entry.unit = { ...entry.unit, firmwareVersion: from };
      router.devices.touch(entry);
    }
  },
  updateGoes(
    { router }: World,
    how: Partial<Pick<FirmwareState, "ending" | "hesitation" | "childDelay" | "newService">>,
  ) {
    Object.assign(firmwareOf(router), how);
  },
};

const updateThat =
  (ending: FirmwareState["ending"]): Scene =>
  (world) => {
    firmwareOrders.updateIsOffered(world);
    firmwareOrders.updateGoes(world, { ending });
  };

export const firmwareScenes = {
  updateAvailable: updateThat("succeeds"),
  updateFails: updateThat("fails"),
  updateLosesRouter: updateThat("staysAway"),
  twoUpdates: (world) => {
    firmwareOrders.updateIsOffered(world);
    // This replaces the offer that the Office got a line earlier; in the other order both nodes
    // would be offered the same version.
    firmwareOrders.updateIsOffered(world, { node: "Office", from: "2.2.8.190114", version: "2.4.12.211050" });
  },
} satisfies Record<string, Scene>;
