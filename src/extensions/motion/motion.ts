import { deviceManager } from "../../corvex-lib/device-manager";
import { navigate } from "../../runtime/navigate";
import { doesWiredDeviceHaveCompatibleBots, wiredNodes } from "./devices";
import { engineManager } from "./engineManager";

export type LonelyViewType = "wiredNodes" | "notSearched" | "noCompatibleDevices" | "nodeDevicesFound";

/**
 * Whether the network can sense motion as it is arranged now. If not, the user is sent to the screen that explains
 * why, provided that the asking screen `isShown` still.
 */
export async function handleCheckingVigil2Compatibility(isShown: () => boolean): Promise<boolean> {
  const lonelyViewType = await findObstacle();
  if (lonelyViewType && isShown()) {
    navigate("vantrel_monitoring/lonelyDevice", {
      replace: true,
      lonelyViewType,
      backButtonPath: "vantrel_homescreen",
    });
  }
  return lonelyViewType === undefined;
}

/** A failed read proves nothing, so it is no obstacle. */
export async function findObstacle(): Promise<LonelyViewType | undefined> {
  const active = await engineManager.fetchMotionSensingActiveBots();
  if (!active || active.length > 0) return undefined;

  const children = deviceManager.nodes.getSlaves();
  if (children.length !== wiredNodes().length) return undefined;
  if (children.some((child) => doesWiredDeviceHaveCompatibleBots(child))) return undefined;

  const available = await engineManager.fetchMotionSensingAvailableBots();
  if (!available) return undefined;
  if (children.length > 0) return available.length > 0 ? "wiredNodes" : undefined;
  if (available.length > 0) return "nodeDevicesFound";
  // The list is also empty before the first search.
  const search = await engineManager.readScanStatus(true).catch(() => undefined);
  return search?.status === "Success" ? "noCompatibleDevices" : "notSearched";
}
