import * as v from "valibot";
import type { DeviceInfo } from "../../corvex-lib/corvex-vrex/actions/core";
import type { DeviceEntry } from "../../corvex-lib/corvex-vrex/actions/devicelist";
import type { Infer, Schema } from "../../runtime/schema";

/** How the router was found, with whatever else its announcement holds. */
const RouterService = v.looseObject({
  /** As announced; "gateway" for one that nobody announced, "master" for the parent of a mesh */
  name: v.string(),
  type: v.string(),
  ipv4Addresses: v.array(v.string()),
  ip: v.string(),
  isConfigured: v.boolean(),
  isAdminable: v.boolean(),
  /** "http" only for a router that was never seen on HTTPS */
  communicationScheme: v.picklist(["https", "http"]),
});
export type RouterService = Infer<typeof RouterService>;

/** What the router says of itself, and what was found out about it. */
const RouterInfo = v.object({
  // The device information was checked when it came. Its schema would load with the first screen.
  serialNumber: v.string(),
  modelNumber: v.string(),
  hardwareVersion: v.optional(v.string()),
  services: v.array(v.string()),
  isNodes: v.optional(v.boolean()),
  isAdminPasswordDefault: v.optional(v.boolean()),
  isAdminPasswordSetByUser: v.optional(v.boolean()),
  /** The router still warns that its Wi-Fi is not secured. */
  enabled: v.optional(v.boolean()),
  /** It answered when it was last asked. */
  isAvailable: v.boolean(),
  isAdminable: v.boolean(),
  friendlyName: v.optional(v.string()),
  nodeList: v.optional(v.record(v.string(), v.object({}) as Schema as Schema<DeviceEntry>)),
  isOwnedNetwork: v.optional(v.boolean()),
  ownedNetworkID: v.optional(v.string()),
});
export type RouterInfo = DeviceInfo & Infer<typeof RouterInfo>;

/** A router on the phone's network. */
export const DiscoveredRouter = v.object({
  service: RouterService,
  info: RouterInfo as Schema as Schema<RouterInfo>,
});
export type DiscoveredRouter = Infer<typeof DiscoveredRouter>;

export interface SearchOptions {
  /** Show the spinner during a full search. */
  showSpinner?: boolean;
  /** False: ask around, even when the router in use is known. */
  useCache?: boolean;
  /** Ask only the phone's gateway. */
  gatewayOnly?: boolean;
  /** The phone has changed networks. */
  networkChange?: boolean;
}
