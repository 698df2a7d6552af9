import { sanitizeWANSettings } from "../../corvex-lib/corvex-util/wan";
import type { WanSettings as WireSettings } from "../../corvex-lib/corvex-vrex/actions/router";
import type { Answer } from "../../corvex-lib/corvex-vrex/contract";
import { type RuleMap, type RuleSet, ruleSet, ruleSetInterop } from "../../corvex-lib/validation";
import { macCloneFields, wanFields } from "../../corvex-lib/vrex-field-config/wan";
import { create } from "../../runtime/create";
import { type Container, withoutPath } from "../../runtime/paths";
import { text } from "../../runtime/text/translate";
import { wanType } from "../stringsMap/internet";
import { shareModels } from "./registry";
import { VantrelModel } from "./vantrelModel";
import type { WithTexts } from "./wireTypes";

type NumberPath =
  | "mtu"
  | "pppoeSettings.maxIdleMinutes"
  | "pppoeSettings.reconnectAfterSeconds"
  | "tpSettings.maxIdleMinutes"
  | "tpSettings.reconnectAfterSeconds"
  | "wanTaggingSettings.vlanTaggingSettings.vlanID";

type WanForm = Omit<WithTexts<WireSettings, NumberPath>, "wanType"> & {
  wanType: WireSettings["wanType"] | "";
};

/** Each type of connection keeps its settings in a record of its own. */
const records = ["tpSettings", "staticSettings", "pppoeSettings", "bridgeSettings"] as const;
type ConnectionRecord = (typeof records)[number];

const staticRules = (record: string): RuleMap => ({
  [`${record}.ipAddress`]: ruleSet.ipAddressRequired,
  [`${record}.subnetMask`]: ruleSet.subnetMaskRequired,
  [`${record}.gateway`]: ruleSet.ipAddressRequired,
  [`${record}.dnsServer1`]: ruleSet.ipAddressRequired,
  [`${record}.dnsServer2`]: ruleSet.ipAddress,
  [`${record}.dnsServer3`]: ruleSet.ipAddress,
});

const tunnel: { record: ConnectionRecord; rules: RuleMap } = {
  record: "tpSettings",
  rules: {
    "tpSettings.server": ruleSet.ipAddressRequired,
    "tpSettings.username": ruleSet.applicationName,
    "tpSettings.password": ruleSet.applicationName,
    "tpSettings.maxIdleMinutes": ruleSet.maxIdleMinutes,
    "tpSettings.reconnectAfterSeconds": ruleSet.reconnectAfterSeconds,
  },
};

/** By a text that the type contains: "WirelessBridge" is a bridge too. */
const connections: Readonly<Record<string, { record?: ConnectionRecord; rules: RuleMap }>> = {
  DHCP: { rules: {} },
  Static: { record: "staticSettings", rules: staticRules("staticSettings") },
  PPPoE: {
    record: "pppoeSettings",
    rules: {
      "pppoeSettings.username": ruleSet.pppoeUsername,
      "pppoeSettings.password": ruleSet.pppoePassword,
      "pppoeSettings.maxIdleMinutes": ruleSet.maxIdleMinutes,
      "pppoeSettings.reconnectAfterSeconds": ruleSet.reconnectAfterSeconds,
    },
  },
  PPTP: tunnel,
  L2TP: tunnel,
  Bridge: {
    record: "bridgeSettings",
    rules: {
      "bridgeSettings.staticSettings.staticIPAddress": ruleSet.ipAddress,
      "bridgeSettings.staticSettings.subnetMask": ruleSet.subnetMask,
      "bridgeSettings.staticSettings.gateway": ruleSet.ipAddress,
      "bridgeSettings.staticSettings.dnsServer1": ruleSet.ipAddress,
    },
  },
};

const redialDefaults = { behavior: "KeepAlive", reconnectAfterSeconds: "30", maxIdleMinutes: "15" };

/** The values for what the record lacks. A router may answer 0 for the number that is not in force. */
const lacking = (record: Container = {}, values: Readonly<Record<string, string>>): Container =>
  Object.fromEntries(Object.entries(values).filter(([name]) => !record[name] || record[name] === "0"));

export const vlanPath = "wanTaggingSettings.vlanTaggingSettings.vlanID";

/** How the router reaches the internet. The type of the connection decides which settings there are. */
export class WanSettingsModel extends VantrelModel<WanForm, WireSettings> {
  override readonly getUrl = "/router/GetWANSettings";
  override readonly setUrl = "/router/SetWANSettings";
  override defaults = (): WanForm => ({ wanType: "", mtu: "0" });
  override toInteger: readonly NumberPath[] = [
    "mtu",
    "pppoeSettings.maxIdleMinutes",
    "pppoeSettings.reconnectAfterSeconds",
    "tpSettings.maxIdleMinutes",
    "tpSettings.reconnectAfterSeconds",
    vlanPath,
  ];
  override validation: RuleMap = { mtu: ruleSetInterop.mtu("computeValue") };
  override fieldConfig = wanFields;
  override listBuilder = {
    wanType: { options: { src: Object.keys(wanType) }, display: { values: wanType } },
  };
  override confirmationMessage = text("Settings successfully saved");

  override initialize(): void {
    super.initialize();
    this.on("change:wanType", this.updateValidation, this);
    this.on("change:tpSettings.useStaticSettings", this.updateTPSettingsValidation, this);
  }

  /** The body for a write that the caller sends itself. */
  getData(): WireSettings {
    return sanitizeWANSettings(this.fixDataType(this.attributes, "integer") as unknown as WireSettings);
  }

  override toJSON(): WireSettings {
    return this.getData();
  }

  /** A router may answer only the number of the behaviour in force, and the id of a VLAN that is switched off. */
  protected override forDraft(attributes: WanForm): WanForm {
    const form = attributes.wanTaggingSettings?.isEnabled
      ? attributes
      : withoutPath(attributes, "wanTaggingSettings.vlanTaggingSettings");
    const record = form.pppoeSettings ? "pppoeSettings" : "tpSettings";
    const settings = form[record];
    return settings ? { ...form, [record]: { ...settings, ...lacking(settings, redialDefaults) } } : form;
  }

  /** Puts the settings of the other types aside, and brings those of the new type back with their rules. */
  updateValidation(): void {
    const { wanType: type } = this.attributes;
    const name = Object.keys(connections).find((name) => type.includes(name));
    const connection = connections[name ?? ""];
    if (!connection) return;
    this.disableAttributes(records);
    if (connection.record) this.enableAttribute(connection.record);
    const { [vlanPath]: _onlyForPppoe, ...rules } = this.validation;
    this.validation = { ...rules, ...connection.rules };
    if (name === "PPPoE") this.#checkVlan();
    if (name === "PPTP" || name === "L2TP") {
      const isStatic = name === "PPTP" && this.getAt("tpSettings.useStaticSettings") === true;
      this.setAt("tpSettings.useStaticSettings", isStatic);
    }
    if (name === "PPPoE" || name === "PPTP" || name === "L2TP") this.updateAdditionalSettings(type);
    if (name === "Bridge") this.set("mtu", "0");
  }

  /** A tunnel gets its address from the provider, or it is typed here. */
  updateTPSettingsValidation(): void {
    const record = "tpSettings.staticSettings";
    if (!this.getAt("tpSettings.useStaticSettings")) {
      this.disableAttribute(record);
      return;
    }
    if (!this.has(record)) this.enableAttribute(record);
    this.validation = { ...this.validation, ...staticRules(record) };
    this.#fill(record, { ipAddress: "", subnetMask: "", gateway: "", dnsServer1: "" });
  }

  /** A connection stays up unless it was chosen otherwise. */
  updateAdditionalSettings(type: string): void {
    this.#fill(type === "PPPoE" ? "pppoeSettings" : "tpSettings", redialDefaults);
  }

  /** Sets what the record lacks. */
  #fill(record: string, values: Readonly<Record<string, string>>): void {
    const settings = this.getAt(record) as Container | undefined;
    const missing = lacking(settings, values);
    if (Object.keys(missing).length > 0) this.setAt(record, { ...settings, ...missing });
  }

  #checkVlan(): void {
    let rules: RuleSet = ruleSet.vlanID;
    if (this.isServiceSupported("/router/Router10")) {
      const { vlanLowerLimit: lowest, vlanUpperLimit: highest } = this.get("wanTaggingSettings") ?? {};
      if (!lowest || !highest) {
        console.error("The router's VLAN limits are missing: read the WAN settings first.");
        return;
      }
      rules = { ...rules, dynamicRange: [lowest, highest] };
    }
    this.validation = { ...this.validation, [vlanPath]: rules };
  }
}

interface MacClone {
  isMACAddressCloneEnabled: boolean;
  /** Only while cloning is on */
  macAddress?: string;
}

/** Some providers know a home by the MAC address of its first router. */
class MacAddressSettings extends VantrelModel<MacClone> {
  override readonly getCommand = "/router/GetMACAddressCloneSettings";
  override readonly setCommand = "/router/SetMACAddressCloneSettings";
  override defaults = (): MacClone => ({ isMACAddressCloneEnabled: false });
  override validation: RuleMap = { macAddress: { macAddress: true } };
  override fieldConfig = macCloneFields;

  override initialize(): void {
    super.initialize();
    this.on("change:isMACAddressCloneEnabled", this.updateValidation, this);
  }

  /** A router that leaves out the switch gives the address only while cloning is on. */
  override parse(answer: Answer<MacClone>): Partial<MacClone> | undefined {
    const read = super.parse(answer);
    return read?.macAddress ? { isMACAddressCloneEnabled: true, ...read } : read;
  }

  /** A kept answer may still have the address of a cloning that is over. */
  override toJSON(): MacClone {
    const { isMACAddressCloneEnabled, macAddress } = this.attributes;
    return {
      isMACAddressCloneEnabled,
      ...(isMACAddressCloneEnabled && macAddress !== undefined && { macAddress }),
    };
  }

  updateValidation(): void {
    if (!this.attributes.isMACAddressCloneEnabled) {
      this.disableAttribute("macAddress");
      return;
    }
    // What was just read is newer than what was put aside.
    if (!this.has("macAddress")) this.enableAttribute("macAddress");
    this.validation = { ...this.validation, macAddress: { macAddress: true, required: true } };
  }
}

export type { MacAddressSettings };
export const WanSettings = create(WanSettingsModel);
export const macSettings = create(MacAddressSettings);

const group = { WanSettings, macSettings };

declare module "./registry" {
  interface SharedModels {
    wanSettings: typeof group;
  }
}

shareModels("wanSettings", group);
