/*
 * Simulates rearranging the mesh, that is, which node connects through which. A request is judged
 * first, then stored at once, and a timer decides by `ending` whether it stays. On success a
 * "Custom" arrangement is also carried over to the device list; otherwise the earlier topology
 * comes back. The status action reads the shared state that the request and the timer write.
 */
import type {
  NetworkTopology,
  TopologyConfigurationStatus,
} from "../../../../src/corvex-lib/corvex-vrex/actions/nodes/ardentmesh";
import { featureState } from "../../../featureState";
import { type Family, Refusal } from "../../call";
import type { Router } from "../../router";

/**
 * `ending` is read when the timer fires, so it may still be set while a change is in progress.
 */
export interface ArrangementState {
  /** How the next change ends */
  ending: "succeeds" | "fails" | "timesOut";
  status: TopologyConfigurationStatus["topologyConfigurationStatus"];
  /**
   * In the time of the world's clock; it matters only while the status is "InProgress".
   */
  endsAt: number;
}

export const arrangementOf = featureState(
  "arrangement",
  (_: Router): ArrangementState => ({ ending: "succeeds", status: "Success", endsAt: 0 }),
);

const duration = 10_000;
/** After the usual duration the router goes on trying for this long. */
const reserve = 20_000;

/**
 * Follows each node up through its parents and refuses nodes that are unknown or not part of the
 * mesh. A parent that the request does not list itself is checked too and ends the walk.
 */
function judge({ devices }: Router, { networkNodes }: NetworkTopology): void {
  const parents = new Map(networkNodes.map((node) => [node.deviceUUID, node.parentNodeUUID]));
  for (const { deviceUUID } of networkNodes) {
    let id: string | undefined = deviceUUID;
    for (let steps = 0; id !== undefined; id = parents.get(id), steps++) {
      if (!devices.find(id)?.nodeType) throw new Refusal("ErrorUnknownDevice");
      // A walk without a loop is never this long. If A and B name each other, the size is 2 and
      // the walk A, B, A, B is refused at step 3.
      if (steps > parents.size) throw new Refusal("ErrorTopologyLoop");
    }
  }
}

/** Which node connects through which. A change takes its time, and one that fails is undone. */
export const topology: Family = {
  "/nodes/ardentmesh/GetNetworkTopologyInfo": ({ settings }) => settings.topology,
  "/nodes/ardentmesh/GetNetworkTopologyNeighbors": ({ devices }) => ({
    networkNodes: devices.nodes.map(({ deviceID }) => ({ deviceUUID: deviceID })),
  }),
  "/nodes/ardentmesh/SetNetworkTopologyConfiguration": (router, request) => {
    // Comes before any change, so a refused arrangement leaves the topology and the status as they
    // were.
    judge(router, request);
    const { clock } = router.world;
    const state = arrangementOf(router);
    // Kept for the timer, which puts it back if the change fails or times out.
    const before = router.settings.topology;
    router.settings.topology = request;
    // Counts in the reserve: the remaining time starts at 30 seconds, although a change that
    // succeeds or fails is settled after 10.
    Object.assign(state, { status: "InProgress", endsAt: clock.now() + duration + reserve });
    clock.after(duration, () => {
      // On a timeout the status stays "InProgress" and the remaining time runs down to 0, while
      // the topology is already restored after 10 seconds.
      if (state.ending !== "timesOut") state.status = state.ending === "fails" ? "Failed" : "Success";
      if (state.ending !== "succeeds") router.settings.topology = before;
      else if (request.configurationMode === "Custom") {
        for (const { deviceUUID, parentNodeUUID: via } of request.networkNodes) {
          // A node without a parent, such as the root, has nothing to be linked to and is passed
          // over.
          if (via) router.devices.linkNode(deviceUUID, { via });
        }
      }
    });
  },
  "/nodes/ardentmesh/GetTopologyConfigurationStatus": (router) => {
    const { status, endsAt } = arrangementOf(router);
    // A settled change reports 0 even though `endsAt` may still lie ahead.
    const left = status === "InProgress" ? Math.max(0, endsAt - router.world.clock.now()) : 0;
    return { topologyConfigurationStatus: status, configurationTimeRemaining: Math.ceil(left / 1000) };
  },
};
