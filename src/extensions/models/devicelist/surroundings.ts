import { vrex } from "../../../corvex-lib/corvex-vrex";
import type { DhcpReservation } from "../../../corvex-lib/corvex-vrex/actions/router";
import { deviceManager } from "../../../corvex-lib/device-manager";
import { knownReservations } from "../../../corvex-lib/device-manager/reservations";
import { shareUnchanged } from "../../../runtime/paths";
import { radioCollection } from "../wireless/radioCollection";

/** What a device shows of other settings */
export interface Surroundings {
  isNodesRouter: boolean;
  /** The nodes' names by id */
  nodeNames: Readonly<Record<string, string>>;
  /** The Wi-Fi networks' names by the address of their radio, and by its band: child nodes have radios of their own. */
  networkNames: Readonly<Record<string, string>>;
  reservations: readonly DhcpReservation[];
}

let known: Surroundings | undefined;

/** The same record as long as nothing in it changes */
export function presentSurroundings(): Surroundings {
  const nodes = deviceManager.nodes.getAll();
  known = shareUnchanged<Surroundings>(known, {
    isNodesRouter: vrex.isFeatureSupported("Node"),
    nodeNames: Object.fromEntries(nodes.map(({ deviceID, deviceName }) => [deviceID, deviceName])),
    networkNames: Object.fromEntries(
      ["band" as const, "bssid" as const].flatMap((key) =>
        radioCollection.map((radio) => [radio.get(key), radio.get("settings.ssid")]),
      ),
    ),
    reservations: knownReservations(),
  });
  return known;
}
