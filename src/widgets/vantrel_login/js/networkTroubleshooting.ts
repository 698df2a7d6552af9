import type { Sandbox } from "../../../runtime/sandbox";
import { detailsOf, type Network } from "./networkList";

/** What a message from the cloud told about a node that went offline */
export interface NodePayload {
  networkDevice: { networkId: string; friendlyName: string; model: string; hwVers?: string };
  [field: string]: unknown;
}

const isPayload = (value: unknown): value is NodePayload =>
  typeof value === "object" && value !== null && "networkDevice" in value;

/** The messages that are still to be dealt with */
export async function readPayloads({ storage }: Sandbox): Promise<NodePayload[]> {
  const stored = await storage.get<object>("notifications.notificationsPayload").catch(() => ({}));
  return Object.values(stored).filter(isPayload);
}

/** Hands a mesh that is offline over to the machine that finds out why. False: there is no such machine. */
export async function troubleshoot(
  { connectivity }: Sandbox,
  network: Network,
  payloads: readonly NodePayload[],
): Promise<boolean> {
  const { iceMachine } = connectivity;
  if (!iceMachine) return false;
  const { id, name, modelNumber } = detailsOf(network);
  const known = payloads.find(({ networkDevice }) => networkDevice.networkId === id)?.networkDevice;
  iceMachine.context.device = {
    routerName: known?.friendlyName ?? name,
    modelNumber: known?.model ?? modelNumber,
  };
  await connectivity.setCredentials({ networkId: id });
  iceMachine.service.send("FORCETROUBLESHOOTING");
  return true;
}
