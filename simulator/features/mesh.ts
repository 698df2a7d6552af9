/*
 * Links nodes anew, decides how an arrangement ends and enlarges the home's mesh. The scene first
 * gives the nodes already there one common model, then adds six more of that model and the
 * services that go with them.
 */
import type { HomeNode, NodeLink } from "../home";
import { type ArrangementState, arrangementOf } from "../router/actions/nodes/topology";
import type { Scene } from "../scene";
import type { World } from "../world";

export const meshOrders = {
  /** A child node is moved, or gets a cable. */
  nodeConnects({ router }: World, { name, ...link }: NodeLink & { name: string }) {
    router.devices.linkNode(name, link);
  },
  arrangementGoes({ router }: World, { ending }: Pick<ArrangementState, "ending">) {
    arrangementOf(router).ending = ending;
  },
};

/**
 * The order counts: Kitchen has to stand before Boathouse, which connects through it. Office is
 * expected in the home already.
 */
const furtherNodes: Omit<HomeNode, "modelNumber" | "serialNumber">[] = [
  { name: "Kitchen", signal: -46 },
  { name: "Garage", wired: true },
  { name: "Attic", via: "Office", signal: -66 },
  { name: "Bedroom", via: "Office", signal: -57 },
  { name: "Boathouse", via: "Kitchen", signal: -79 },
  { name: "Cellar", isOffline: true },
];

export const meshScenes = {
  /** Three levels, one weak link, one cable, one node offline; these nodes can blink. */
  meshOfEight: ({ router }) => {
    const modelNumber = "TR410";
    router.node.modelNumber = modelNumber;
    for (const { model } of router.devices.nodes)
      Object.assign(model, { modelNumber, deviceType: "router-tr410" });
    for (const [index, node] of furtherNodes.entries()) {
      // The serial numbers run from 47A1C0003003 for Kitchen to 47A1C0003008 for Cellar.
      router.devices.addNode({ ...node, modelNumber, serialNumber: `47A1C000300${index + 3}` });
    }
    router.services.add("/nodes/setup/Setup9").add("/routerleds/RouterLEDs4");
  },
} satisfies Record<string, Scene>;
