import { vrex } from "../../../corvex-lib/corvex-vrex";
import { checkSpeedCheckSupported } from "../../../shared/sharedFunctions/nodes";

export const hasQos = (): boolean => vrex.isServiceSupported("/qos/QoS");
export const hasVideoCalls = (): boolean => vrex.isServiceSupported("/lvvp/LVVP");
export const isGaming = (): boolean => vrex.isServiceSupported("/gamingprioritization/GamingPrioritization");
export const hasPriorityByDevice = (): boolean => hasQos() || isGaming();

/** The router measures the speed that it divides among the prioritized devices. */
export const hasSpeedTest = (): boolean => hasQos() && checkSpeedCheckSupported() !== "external";
