import { treatAsModel } from "../../../corvex-lib/corvex-util/nodes";
import { vrex } from "../../../corvex-lib/corvex-vrex";
import type { NodeChannels, SelectedChannels } from "../../../corvex-lib/corvex-vrex/actions/nodes/setup";
import { deviceManager } from "../../../corvex-lib/device-manager";
import { Failure } from "../../../vrex-js/failure";

/** A node with its channels from before a run, and what the run changed */
export interface NodeResult {
  deviceID: string;
  channels: (NodeChannels["channels"][number] & { optimizedChannel?: number })[];
  /** Both are missing for a node that the router no longer lists. */
  deviceName?: string;
  deviceIcon?: string;
  isOptimized?: true;
}

export const readSelection = async (): Promise<SelectedChannels> =>
  (await vrex.send("/nodes/setup/GetSelectedChannels", {}, { noCaching: true })).output;

/** The channels in use. Rejects with the result `alreadyRunning` while the router is choosing new ones. */
export async function getSelectedChannels(): Promise<NodeChannels[]> {
  const { isRunning, selectedChannels } = await readSelection();
  if (isRunning) throw new Failure("refused", { result: "alreadyRunning" });
  if (!selectedChannels) throw new Failure("missing", { error: "The router lists no channels" });
  return selectedChannels;
}

function describe(id: string): Pick<NodeResult, "deviceName" | "deviceIcon"> {
  const node = deviceManager.devices.find(({ deviceID }) => deviceID === id);
  const model = node?.model?.modelNumber;
  return {
    deviceName: node?.deviceName ?? "",
    deviceIcon: (treatAsModel(model) || model || "qx300").toLowerCase(),
  };
}

/** Compares the radios of each node, position by position. */
export const makeOptimizedChannels = (
  previousChannels: readonly NodeChannels[],
  newChannels: readonly NodeChannels[],
): NodeResult[] =>
  previousChannels.map((node) => {
    const after = newChannels.find(({ deviceID }) => deviceID === node.deviceID);
    if (!after) return node;
    const channels = node.channels.map((radio, index) => {
      const optimizedChannel = after.channels[index]?.channel ?? radio.channel;
      return optimizedChannel === radio.channel ? radio : { ...radio, optimizedChannel };
    });
    const isOptimized = channels.some((radio) => "optimizedChannel" in radio);
    return { ...node, channels, ...describe(node.deviceID), ...(isOptimized && { isOptimized }) };
  });

export const countOptimizedNodes = (nodes: readonly NodeResult[]): number =>
  nodes.filter(({ isOptimized }) => isOptimized).length;
