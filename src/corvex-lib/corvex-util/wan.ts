import { filled } from "../../runtime/paths";
import { vrex } from "../corvex-vrex";
import type { IPv6Settings, WanSettings, WanType } from "../corvex-vrex/actions/router";

/** The record that belongs to each connection type. */
const recordOfType: Partial<Record<WanType, keyof WanSettings>> = {
  Static: "staticSettings",
  PPPoE: "pppoeSettings",
  PPTP: "tpSettings",
  L2TP: "tpSettings",
  Bridge: "bridgeSettings",
  WirelessBridge: "bridgeSettings",
};

/** What the router takes: the type with its own record, without what is empty or read only. */
export function sanitizeWANSettings(settings: WanSettings): WanSettings {
  const { wanType, mtu, wanTaggingSettings } = settings;
  const own = recordOfType[wanType];
  const request: WanSettings = {
    wanType,
    mtu,
    ...(own && settings[own] && { [own]: filled(settings[own]) }),
  };
  if (request.tpSettings && !request.tpSettings.useStaticSettings) delete request.tpSettings.staticSettings;
  if (wanTaggingSettings) {
    const { isEnabled, vlanTaggingSettings } = wanTaggingSettings;
    request.wanTaggingSettings = {
      isEnabled,
      ...(isEnabled && vlanTaggingSettings && { vlanTaggingSettings }),
    };
  }
  return request;
}

/** An empty id means a line without tagging. An older router may refuse a field that it doesn't know. */
export function taggingOf(vlanID: unknown): Pick<WanSettings, "wanTaggingSettings"> {
  if (vlanID)
    return { wanTaggingSettings: { isEnabled: true, vlanTaggingSettings: { vlanID: Number(vlanID) } } };
  return vrex.isServiceSupported("/router/Router8") ? { wanTaggingSettings: { isEnabled: false } } : {};
}

/** Gives a new node its PPPoE account. */
export function setPPPoESettings(username: string, password: string, vlanID = ""): Promise<unknown> {
  return vrex.send("/router/SetWANSettings", {
    wanType: "PPPoE",
    mtu: 0,
    pppoeSettings: { username, password, serviceName: "", behavior: "KeepAlive", reconnectAfterSeconds: 30 },
    ...taggingOf(vlanID),
  });
}

/** Only an address that the router got by itself has a lease. Older routers have the switch, and no type. */
export function canReleaseRenewIPv6(settings: Partial<IPv6Settings>): boolean {
  const { wanType = "Automatic", ipv6AutomaticSettings, isIPv6AutomaticEnabled = false } = settings;
  return wanType === "Automatic" && (ipv6AutomaticSettings?.isIPv6AutomaticEnabled ?? isIPv6AutomaticEnabled);
}

/** Models that a provider hands out with its own connection type */
const lockedModels = ["QX300-ISP"];

export const isWANTypeLocked = (modelNumber = ""): boolean =>
  lockedModels.includes(modelNumber.toUpperCase());

/** The router takes a MAC address only as pairs of digits with colons. */
export const formatMacAddress = (typed: string): string =>
  typed.replace(/[^\da-f]/gi, "").replace(/..(?!$)/g, "$&:");
