import type { DeviceInfo } from "../../corvex-lib/corvex-vrex/actions/core";
import type { DeviceEntry } from "../../corvex-lib/corvex-vrex/actions/devicelist";

/** How the router was found. */
export interface RouterService {
  /** As announced; "gateway" for one that nobody announced, "master" for the parent of a mesh */
  name: string;
  type: string;
  ipv4Addresses: string[];
  ip: string;
  isConfigured: boolean;
  isAdminable: boolean;
  /** "http" only for a router that was never seen on HTTPS */
  communicationScheme: "https" | "http";
  [field: string]: unknown;
}

/** What the router says of itself, and what was found out about it. */
export interface RouterInfo extends DeviceInfo {
  isNodes?: boolean;
  isAdminPasswordDefault?: boolean;
  isAdminPasswordSetByUser?: boolean;
  /** The router still warns that its Wi-Fi is not secured. */
  enabled?: boolean;
  /** It answered when it was last asked. */
  isAvailable: boolean;
  isAdminable: boolean;
  friendlyName?: string;
  nodeList?: Record<string, DeviceEntry>;
  isOwnedNetwork?: boolean;
  ownedNetworkID?: string;
}

/** A router on the phone's network. */
export interface DiscoveredRouter {
  service: RouterService;
  info: RouterInfo;
}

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
