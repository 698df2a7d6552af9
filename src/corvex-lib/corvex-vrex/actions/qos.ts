import * as v from "valibot";
import type { Infer } from "../../../runtime/schema";
import { type ActionsOf, read, write } from "../family";

export const QosDeviceRule = v.object({
  macAddress: v.string(),
  priority: v.string(),
  trafficType: v.string(),
  description: v.string(),
});
export type QosDeviceRule = Infer<typeof QosDeviceRule>;

export const QosApplicationRule = v.object({
  /** Written back as they came */
  portRanges: v.array(v.unknown()),
  trafficType: v.string(),
  description: v.string(),
});
export type QosApplicationRule = Infer<typeof QosApplicationRule>;

export const SetQosRequest = v.object({
  isQoSEnabled: v.boolean(),
  isQoSAutoPrioritizingEnabled: v.boolean(),
  upstreamBandwidthbps: v.number(),
  downstreamBandwidthbps: v.number(),
  deviceRules: v.array(QosDeviceRule),
  applicationRules: v.array(QosApplicationRule),
});
export type SetQosRequest = Infer<typeof SetQosRequest>;

/** Whatever the router leaves out has a default in the model. */
export const QosSettings = v.object({
  ...v.partial(SetQosRequest).entries,
  isQoSEnabled: v.boolean(),
  deviceRules: v.optional(v.array(v.partial(QosDeviceRule, ["priority", "trafficType", "description"]))),
  applicationRules: v.optional(v.array(v.partial(QosApplicationRule))),
  maxPrioritizedDevices: v.optional(v.number()),
  maxDescriptionLength: v.optional(v.number()),
});
export type QosSettings = Infer<typeof QosSettings>;

/** The same actions on a router that lists `/gamingprioritization/GamingPrioritization`, both ways. */
export const GamingPrioritizationSettings = v.object({
  isEnabled: v.boolean(),
  macAddresses: v.array(v.string()),
  /** Only in the read */
  maxPrioritizedDevices: v.optional(v.number()),
});
export type GamingPrioritizationSettings = Infer<typeof GamingPrioritizationSettings>;

export const actions = {
  "/qos/GetQoSSettings": read(v.union([QosSettings, GamingPrioritizationSettings])),
  "/qos/SetQoSSettings": write<SetQosRequest | GamingPrioritizationSettings>(),
};

declare module "../actions" {
  interface VrexActions extends ActionsOf<typeof actions> {}
}
