import {
  completeLANSettings,
  type LanSettingsRecord,
  lanSettingsRequest,
} from "../../corvex-lib/corvex-util/lan";
import type { LanSettings, LanSettingsRequest } from "../../corvex-lib/corvex-vrex/actions/router";
import type { Answer } from "../../corvex-lib/corvex-vrex/contract";
import { type RuleMap, ruleSet, ruleSetInterop } from "../../corvex-lib/validation";
import { lanFields } from "../../corvex-lib/vrex-field-config/lan";
import { create } from "../../runtime/create";
import { isEqual } from "../../runtime/paths";
import { text } from "../../runtime/text/translate";
import { type DnsMode, type DnsServers, dnsModeOf, dnsModes, dnsServers } from "./dnsMode";
import { VantrelModel } from "./vantrelModel";
import { outputOf, type WithTexts } from "./wireTypes";

type LanForm = WithTexts<LanSettingsRecord, "dhcpSettings.leaseMinutes" | "dhcpSettings.maxUsers"> & {
  /** The router does not know it: it follows from the DNS servers. */
  dnsMode: DnsMode;
};

const dnsOf = ({ dnsMode, dhcpSettings }: LanForm) => [
  dnsMode,
  ...dnsServers.map((server) => dhcpSettings[server] ?? ""),
];

function withDns(settings: LanForm, dnsMode: DnsMode, servers: DnsServers): LanForm {
  const dhcpSettings = { ...settings.dhcpSettings };
  for (const server of dnsServers) {
    if (servers[server] === undefined) delete dhcpSettings[server];
    else dhcpSettings[server] = servers[server];
  }
  return { ...settings, dnsMode, dhcpSettings };
}

/** The router's own address, and its server that gives addresses to the devices. */
class LanSettingsModel extends VantrelModel<LanForm, LanSettings> {
  override readonly getCommand = "/router/GetLANSettings";
  override readonly setCommand = "/router/SetLANSettings";
  /** Addresses are reserved on the devices' screens, and on other phones. */
  override readsBeforeSave = true;
  override toInteger = ["dhcpSettings.leaseMinutes", "dhcpSettings.maxUsers"];
  override fieldConfig = lanFields;
  override listBuilder = {
    dnsMode: {
      options: { src: [0, 1, 2] },
      display: { values: { 0: text("Auto"), 1: text("Manual"), 2: text("Safe Browsing") } },
    },
  };
  override validation: RuleMap = {
    ipAddress: ruleSetInterop.lanSettingsIpAddress("computeValue"),
    subnetMask: ruleSet.subnetMaskRequired,
    "dhcpSettings.firstClientIPAddress": ruleSetInterop.ipAddressLocal("computeValue"),
    "dhcpSettings.lastClientIPAddress": ruleSetInterop.ipAddressLocal("computeValue"),
    "dhcpSettings.maxUsers": ruleSetInterop.maxUsers("computeValue"),
    "dhcpSettings.leaseMinutes": ruleSetInterop.leaseTime("computeValue"),
    "dhcpSettings.dnsServer1": ruleSet.ipAddress,
    "dhcpSettings.dnsServer2": ruleSet.ipAddress,
    "dhcpSettings.dnsServer3": ruleSet.ipAddress,
  };
  override defaults = (): LanForm => ({
    ipAddress: "",
    networkPrefixLength: 0,
    minNetworkPrefixLength: 0,
    maxNetworkPrefixLength: 0,
    hostName: "",
    minAllowedDHCPLeaseMinutes: 0,
    maxAllowedDHCPLeaseMinutes: 0,
    maxDHCPReservationDescriptionLength: 0,
    isDHCPEnabled: true,
    dhcpSettings: {
      leaseMinutes: "0",
      firstClientIPAddress: "",
      lastClientIPAddress: "",
      maxUsers: "0",
      maxUsersLimit: 0,
      dnsServer1: "",
      dnsServer2: "",
      dnsServer3: "",
      reservations: [],
    },
    subnetMask: "",
    dnsMode: dnsModes.auto,
  });

  override parse(answer: Answer<LanSettings>): Partial<LanForm> | undefined {
    const settings = outputOf(answer) as Partial<LanSettings> | undefined;
    // A write answers nothing.
    if (!settings?.dhcpSettings) return undefined;
    const record = this.fixDataType<unknown>(completeLANSettings(settings as LanSettings), "string");
    return { ...(record as LanForm), dnsMode: dnsModeOf(settings.dhcpSettings) };
  }

  /** A save leaves the mode that was picked, which the saved servers may contradict. */
  protected override forDraft(attributes: LanForm): LanForm {
    return { ...attributes, dnsMode: dnsModeOf(attributes.dhcpSettings) };
  }

  /** Sets the mode with its servers. Without servers, the mode that the router has gets back its own. */
  setDns(dnsMode: DnsMode, servers?: DnsServers): void {
    const saved = this.shared.attributes.dhcpSettings;
    const wanted = servers ?? (dnsModeOf(saved) === dnsMode ? saved : {});
    this.replaceAll(withDns(this.attributes, dnsMode, wanted));
  }

  /** The DNS servers are one choice: a filter beside somebody else's server would let through what it blocks. */
  protected override merge(base: LanForm, edited: LanForm, latest: LanForm): LanForm {
    const { dnsMode, dhcpSettings } = isEqual(dnsOf(base), dnsOf(edited)) ? latest : edited;
    return withDns(super.merge(base, edited, latest), dnsMode, dhcpSettings);
  }

  /** In automatic mode there are no DNS servers to write, in the others only those that were typed. */
  protected override asWritten(edited: LanForm): LanForm {
    const { dnsMode, dhcpSettings } = edited;
    const typed = dnsServers.filter((server) => dnsMode !== dnsModes.auto && dhcpSettings[server]);
    return withDns(
      edited,
      dnsMode,
      Object.fromEntries(typed.map((server) => [server, dhcpSettings[server]])),
    );
  }

  override toJSON(): LanSettingsRequest {
    const next = this.fixDataType<unknown>(this.asWritten(this.attributes), "integer") as LanSettingsRecord;
    return lanSettingsRequest(this.originalState ?? {}, next);
  }
}

export type { LanSettingsModel };
export const lanSettingsModel = create(LanSettingsModel);
