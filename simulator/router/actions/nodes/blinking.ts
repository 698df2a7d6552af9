/*
 * Lets the light of one node blink at a time: a single device ID is kept for the router, so
 * starting on a second node replaces the first.
 */
import { featureState } from "../../../featureState";
import { type Family, Refusal } from "../../call";
import type { Router } from "../../router";

/** The node whose light blinks */
export const blinkingOf = featureState("blinking", (_: Router) => ({ deviceID: null as string | null }));

export const blinking: Family = {
  "/nodes/setup/StartBlinkingNodeLed": (router, { deviceID }) => {
    const node = router.devices.nodes.find((candidate) => candidate.deviceID === deviceID);
    if (!node) throw new Refusal("ErrorUnknownDevice");
    // A node without connections counts as offline. Both checks come before the change, so a
    // refusal leaves the current blinking alone.
    if (node.connections.length === 0) throw new Refusal("ErrorDeviceOffline");
    blinkingOf(router).deviceID = deviceID;
  },
  "/nodes/setup/StopBlinkingNodeLed": (router) => {
    blinkingOf(router).deviceID = null;
  },
};
