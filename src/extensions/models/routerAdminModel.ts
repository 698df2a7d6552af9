import * as v from "valibot";
import type { LinkAggregationSettings } from "../../corvex-lib/corvex-vrex/actions/linkaggregation";
import type { TimeSettings } from "../../corvex-lib/corvex-vrex/actions/locale";
import type { BackhaulDevice } from "../../corvex-lib/corvex-vrex/actions/nodes/diagnostics";
import type { PowerTableSettings } from "../../corvex-lib/corvex-vrex/actions/powertable";
import type { IPv6Settings } from "../../corvex-lib/corvex-vrex/actions/router";
import type { LedNightMode } from "../../corvex-lib/corvex-vrex/actions/routerleds";
import { create } from "../../runtime/create";
import type { Infer } from "../../runtime/schema";
import { IPv6WANType } from "../stringsMap/internet";
import { ConnectionType, connectionTypeModel } from "./connectionTypeModel";
import { lanSettingsModel } from "./lanSettingsModel";
import { shareModels } from "./registry";
import { VantrelModel } from "./vantrelModel";
import { radioCollection } from "./wireless/radioCollection";

class LinkAggregation extends VantrelModel<LinkAggregationSettings> {
  override readonly getCommand = "/linkaggregation/GetLinkAggregationSettings";
  override readonly setCommand = "/linkaggregation/SetLinkAggregationSettings";
  override defaults = (): LinkAggregationSettings => ({ isEnabled: false, aggregatedPorts: [1, 2] });

  override toJSON(): LinkAggregationSettings {
    const { isEnabled, aggregatedPorts } = this.attributes;
    return { isEnabled, ...(aggregatedPorts && { aggregatedPorts }) };
  }
}

class IPv6 extends VantrelModel<Partial<IPv6Settings>> {
  override readonly getCommand = "/router/GetIPv6Settings";
  override readonly setCommand = "/router/SetIPv6Settings";
  override defaults = () => ({ isIPv6AutomaticEnabled: false, duid: "" });
  override listBuilder = {
    wanType: {
      // The router says which types it offers with its WAN status, which is read last.
      options: { src: () => connectionTypeModel.get("supportedIPv6WANTypes") ?? [] },
      display: { values: IPv6WANType },
    },
  };

  override toJSON(): Partial<IPv6Settings> {
    const { wanType, isIPv6AutomaticEnabled } = this.attributes;
    if (!this.isServiceSupported("/router/Router5")) return { isIPv6AutomaticEnabled };
    if (wanType !== "Automatic") return { wanType };
    const { ipv6AutomaticSettings = { isIPv6AutomaticEnabled: true } } = this.attributes;
    return { wanType, ipv6AutomaticSettings };
  }
}

class RenewIpAddress extends VantrelModel {
  override readonly setCommand = "/router/RenewDHCPWANLease";
}

class RenewIpv6Address extends VantrelModel {
  override readonly setCommand = "/router/RenewDHCPIPv6WANLease";
}

class UserConsent extends VantrelModel<{ userConsent: boolean }> {
  override readonly getCommand = "/core/GetDataUploadUserConsent";
  override readonly setCommand = "/core/SetDataUploadUserConsent";
  override defaults = () => ({ userConsent: true });

  override toJSON() {
    return { userConsent: this.attributes.userConsent };
  }
}

class HomekitService extends VantrelModel<{ isEnabled: boolean }> {
  override readonly getCommand = "/homekit/GetHomeKitSettings";
  override readonly setCommand = "/homekit/SetHomeKitSettings";
  override defaults = () => ({ isEnabled: true });

  override toJSON() {
    return { isEnabled: this.attributes.isEnabled };
  }
}

const observesDST = ({ supportedTimeZones, timeZoneID }: TimeSettings): boolean =>
  supportedTimeZones.some((zone) => zone.timeZoneID === timeZoneID && zone.observesDST);

class TimeZone extends VantrelModel<TimeSettings> {
  override readonly getCommand = "/locale/GetTimeSettings";
  override readonly setCommand = "/locale/SetTimeSettings";
  override defaults = (): TimeSettings => ({
    timeZoneID: "",
    autoAdjustForDST: false,
    supportedTimeZones: [],
    currentTime: "",
  });
  override listBuilder = { timeZoneID: { options: { src: [] } } };

  get observesDST(): boolean {
    return observesDST(this.attributes);
  }

  /** A router may report the adjustment as on in a zone that has no daylight saving. */
  protected override forDraft(attributes: TimeSettings): TimeSettings {
    return observesDST(attributes) ? attributes : { ...attributes, autoAdjustForDST: false };
  }

  override toJSON() {
    const { timeZoneID, autoAdjustForDST } = this.attributes;
    return { timeZoneID, autoAdjustForDST };
  }
}

/** How each node reaches the parent node. */
class BackhaulDevices extends VantrelModel<{ backhaulDevices: BackhaulDevice[] }> {
  override readonly getCommand = "/nodes/diagnostics/GetBackhaulInfo";
  override defaults = () => ({ backhaulDevices: [] as BackhaulDevice[] });
}

/** The region whose rules the router's radios keep. */
class PowerTable extends VantrelModel<Required<PowerTableSettings>, PowerTableSettings> {
  override readonly getCommand = "/powertable/GetPowerTableSettings";
  override readonly setCommand = "/powertable/SetPowerTableSettings";
  override defaults = (): Required<PowerTableSettings> => ({
    isPowerTableSelectable: false,
    country: "",
    supportedCountries: [],
  });
  override listBuilder = { country: { options: { src: "supportedCountries" } } };

  override initialize(): void {
    super.initialize();
    this.on("save", (_model, answer) => {
      // An undo is announced as a save too, but no router has answered it.
      if (answer) this.#resetRadios();
    });
  }

  override toJSON() {
    return { country: this.attributes.country };
  }

  /** The router has put its radios back to automatic; that is no edit of theirs. */
  #resetRadios(): void {
    for (const radio of radioCollection) {
      radio.setAt("settings.channel", "0", { silent: true });
      radio.setAt("settings.channelWidth", "Auto", { silent: true });
      radio.clearChanged();
    }
  }
}

/** Lights of the nodes, off from 8 PM to 8 AM. */
class NightMode extends VantrelModel<{ Enable: boolean }> {
  override readonly getCommand = "/routerleds/GetLedNightModeSetting";
  override readonly setCommand = "/routerleds/SetLedNightModeSetting";
  override defaults = () => ({ Enable: false });

  override toJSON() {
    return { Enable: this.attributes.Enable };
  }
}

/** The same on newer routers, with hours of its own. */
class NodeLight extends VantrelModel<LedNightMode> {
  override readonly getCommand = "/routerleds/GetLedNightModeSetting";
  override readonly setCommand = "/routerleds/SetLedNightModeSetting2";
  override defaults = () => ({ Enable: false });

  override toJSON(): LedNightMode {
    const { Enable, StartingTime, EndingTime } = this.attributes;
    return Enable ? ({ Enable, StartingTime, EndingTime } as LedNightMode) : { Enable };
  }
}

const NetworkPreferences = v.object({
  networkPreference: v.optional(v.object({ channelFinderOptIn: v.optional(v.boolean()) })),
});
type NetworkPreferences = Infer<typeof NetworkPreferences>;

/** Whether a network takes part in the cloud's channel finder. */
class ChannelFinderOptin extends VantrelModel<NetworkPreferences> {
  override isCloud = true;
  override schema = NetworkPreferences;
  override updateViaPut = true;

  isChannelFinderOptinSupportedDevices(modelName: string): boolean {
    return /TR410|TS900/.test(modelName);
  }
}

export { connectionTypeModel, lanSettingsModel };
export const linkAggregationModel = create(LinkAggregation);
export const iPv6SettingsModel = create(IPv6);
export const renewIpAddressModel = create(RenewIpAddress);
export const renewIpv6AddressModel = create(RenewIpv6Address);
export const userConsentModel = create(UserConsent);
export const homekitServiceModel = create(HomekitService);
export const timeZoneModel = create(TimeZone);
export const backhaulDevicesModel = create(BackhaulDevices);
export const powerTableModel = create(PowerTable);
export const nightModeSettings = create(NightMode);
export const nodeLightSettings = create(NodeLight);

/** A new model for one network of the account. */
export function channelFinderOptinSettings({ networkId }: { networkId: string }): ChannelFinderOptin {
  const model = create(ChannelFinderOptin);
  model.getUrl = `/device-service/rest/networks/${encodeURIComponent(networkId)}/preferences`;
  model.setUrl = model.getUrl;
  return model;
}

const group = {
  connectionTypeModel,
  wanSettingsModel: ConnectionType,
  lanSettingsModel,
  linkAggregationModel,
  iPv6SettingsModel,
  renewIpAddressModel,
  renewIpv6AddressModel,
  userConsentModel,
  timeZoneModel,
  backhaulDevicesModel,
  powerTableModel,
  homekitServiceModel,
  nightModeSettings,
  nodeLightSettings,
  channelFinderOptinSettings,
};

declare module "./registry" {
  interface SharedModels {
    routerAdmin: typeof group;
  }
}

shareModels("routerAdmin", group);
