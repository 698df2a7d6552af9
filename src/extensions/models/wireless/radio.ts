/*
 * Turns one radio of the router into a form and back. Listeners set in `initialize` keep the form
 * in step with the chosen security: `updateValidation` puts aside the records of the other kinds
 * and adds the rules of its own, and `updateWEPValidation` adapts the rules of the four WEP keys.
 * Both replace `validation` with an extended copy. What a save would change is found by comparing
 * the attributes with `originalState`, while names and labels also depend on the collection that
 * the radio belongs to.
 */
import chevron from "icon:chevron_right";
import share from "icon:ios_share";
import { html } from "lit-html";
import type { RadioInfo, Radio as WireRadio } from "../../../corvex-lib/corvex-vrex/actions/wirelessap";
import { type RuleMap, type RuleSet, ruleSet, ruleSetInterop } from "../../../corvex-lib/validation";
import { type FieldConfig, mergeFields } from "../../../corvex-lib/vrex-field-config/field";
import { wirelessFields } from "../../../corvex-lib/vrex-field-config/wireless";
import { icon } from "../../../partials/icon";
import { t } from "../../../runtime/text/translate";
import {
  channel,
  channelWidths,
  encryption,
  networkMode,
  radios,
  securityModes,
  txKeys,
} from "../../stringsMap/wireless";
import { VantrelModel } from "../vantrelModel";
import type { WithTexts } from "../wireTypes";

type NumberPath =
  "settings.wpaEnterpriseSettings.radiusPort" | "settings.channel" | "settings.wepSettings.txKey";

/**
 * `WithTexts` makes a single text of a path that it is given, so the two channel lists are taken
 * out and declared again as lists of texts.
 */
type RadioForm = WithTexts<Omit<WireRadio, "supportedChannels" | "supportedWideChannels">, NumberPath> & {
  supportedChannels: string[];
  supportedWideChannels: string[];
  /** The four WEP keys can be made of it. */
  wepPassphrase: string;
  /** The guest network as it was last read: the names must differ. */
  guestnetwork?: object;
};

/**
 * The keys count from 1, as `txKey` does, but the array from 0: `key1` is at index 0.
 */
const wepKeys = [1, 2, 3, 4].map((number) => `settings.wepSettings.key${number}`);
const mask = "●";

const fields: FieldConfig = mergeFields(wirelessFields, {
  "settings.wpaPersonalSettings.passphrase": { display: { mask } },
  "settings.wpaEnterpriseSettings.radiusServer": { display: { defaultValue: "xxx.xxx.xxx.xxx" } },
  wepPassphrase: {
    optionalLink: () => html`${t("What is this?")} ${icon(chevron, { directed: true })}`,
  },
  ...Object.fromEntries(
    wepKeys.map((path) => [
      path,
      { display: { mask }, optionalLink: () => icon(share, { label: t("Share") }) },
    ]),
  ),
});

/** Meshes choose these by themselves, and some do not tell which channels go with a width. */
const tuningRules: RuleMap = {
  "settings.mode": ruleSetInterop.networkMode("computeValue"),
  "settings.channelWidth": ruleSetInterop.channelWidth("computeValue"),
  "settings.channel": ruleSetInterop.channel("computeValue"),
};

/** Each kind of security with the record that it needs; the others are put aside. The first that fits counts. */
const kinds: readonly [security: RegExp, record: string | undefined, rules: Record<string, RuleSet>][] = [
  [/personal/i, "settings.wpaPersonalSettings", { passphrase: ruleSet.wpaPassphrase }],
  [
    /enterprise/i,
    "settings.wpaEnterpriseSettings",
    { radiusServer: ruleSet.radiusServer, radiusPort: ruleSet.port, sharedKey: ruleSet.radiusSharedKey },
  ],
  [/wep/i, "settings.wepSettings", {}],
  [/none|enhanced/i, undefined, {}],
];

/** One radio of the router, with its Wi-Fi network. It is saved with the others, by their collection. */
export class Radio extends VantrelModel<RadioForm, WireRadio> {
  /** The radios of the same router */
  collection?: {
    doSplitRadios: boolean;
    defaults: Partial<RadioInfo>;
    leaderOf(radio: Radio): Radio | undefined;
  };
  override idAttribute = "radioID";
  /**
   * These paths are texts in the form and numbers on the wire. A path added to `NumberPath`
   * belongs here too, or its value would travel as a text.
   */
  override toInteger = [
    "settings.wpaEnterpriseSettings.radiusPort",
    "supportedChannels",
    "supportedWideChannels",
    "settings.channel",
    "settings.wepSettings.txKey",
  ];
  /**
   * A function, so that each call makes new lists and a new `settings` record, which radios then
   * do not share.
   */
  override defaults = () =>
    ({
      radioID: "",
      physicalRadioID: "",
      bssid: "",
      band: "",
      supportedModes: [],
      supportedChannels: [],
      supportedWideChannels: [],
      supportedSecurityTypes: [],
      maxRADIUSSharedKeyLength: 64,
      settings: {
        isEnabled: true,
        mode: "",
        ssid: "",
        broadcastSSID: true,
        channelWidth: "",
        channel: "0",
        security: "",
      },
      wepPassphrase: "",
    }) as unknown as RadioForm;
  override fieldConfig = fields;
  /**
   * The channel widths come from a function because they depend on the band and the modes, which
   * are known only once the radio has been read.
   */
  override listBuilder = {
    "settings.security": {
      options: { src: "supportedSecurityTypes" },
      display: { values: securityModes },
    },
    "settings.mode": { options: { src: "supportedModes" }, display: { values: networkMode } },
    "settings.channel": { options: { src: "supportedChannels" }, display: { values: channel } },
    "settings.channelWidth": {
      options: { src: () => this.getChannelWidths() },
      display: { values: channelWidths },
    },
    "settings.wepSettings.txKey": { options: { src: ["1", "2", "3", "4"] }, display: { values: txKeys } },
    "settings.wepSettings.encryption": {
      options: { src: ["WEP-64", "WEP-128"] },
      display: { values: encryption },
    },
  };

  override initialize(attributes: Partial<RadioForm> = {}): void {
    super.initialize(attributes);
    const isMesh = this.vrex.isFeatureSupported("Node");
    this.formBuilder = mergeFields(fields, { wepPassphrase: { options: { disabled: isMesh } } });
    // These rules hold whatever the security is; the listeners below lay the others over them.
    this.validation = {
      "settings.ssid": ruleSetInterop.ssid("computeValue"),
      wepPassphrase: ruleSet.wepPassphraseRules,
      ...(isMesh ? {} : tuningRules),
    };
    this.on("change:settings.security", (_radio, security) => this.updateValidation(security as string));
    this.on("change:settings.wepSettings.encryption", (_radio, chosen) =>
      this.updateWEPValidation(chosen as string | undefined),
    );
    // Another key in use moves the `required` rule to that key, though the length stays the same.
    this.on("change:settings.wepSettings.txKey", () =>
      this.updateWEPValidation(this.get("settings.wepSettings.encryption")),
    );
  }

  /** Another kind of security brings other fields and rules. */
  updateValidation(security = ""): void {
    // "WPA2-Personal" fits the first entry, so the enterprise and WEP records are put aside.
    // "None" has no record, so all three are. A text that fits no entry, such as an empty one,
    // changes nothing.
    const kind = kinds.find(([name]) => name.test(security));
    if (!kind) return;
    const [, own, rules] = kind;
    for (const [, record] of kinds) if (record && record !== own) this.disableAttribute(record);
    if (!own) return;
    // What was just read is newer than what was put aside.
    if (!this.has(own)) this.enableAttribute(own);
    // The rules are named within their record: `passphrase` becomes
    // `settings.wpaPersonalSettings.passphrase`.
    const ownRules = Object.entries(rules).map(([name, set]) => [`${own}.${name}`, set]);
    this.validation = { ...this.validation, ...Object.fromEntries(ownRules) };
    if (own !== "settings.wepSettings") return;
    // The key in use must be set before the key rules are made, since its number is part of the
    // path that becomes required.
    if (!this.getAt(`${own}.txKey`)) this.setAt(`${own}.txKey`, "1");
    if (!this.getAt(`${own}.encryption`)) this.setAt(`${own}.encryption`, "WEP-64");
    // If both values were there already, nothing above has set the rules of the keys.
    this.updateWEPValidation(this.get("settings.wepSettings.encryption"));
  }

  /** Only the key in use has to be there. */
  updateWEPValidation(chosen?: string): void {
    if (!chosen) return;
    const rules = chosen === "WEP-64" ? ruleSet.wepKey64 : ruleSet.wepKey128;
    const own = `settings.wepSettings.key${this.get("settings.wepSettings.txKey")}`;
    // `rules` comes last, so a `required` of its own would win over this one.
    const ownRules = { required: true, ...rules };
    // With `txKey` "2" and "WEP-128", `key2` becomes required and the other three need only fit
    // the 128-bit rules if filled in. All four are written anew, so the key that was in use before
    // loses its `required`.
    const keyRules = wepKeys.map((path) => [path, path === own ? ownRules : rules]);
    this.validation = { ...this.validation, ...Object.fromEntries(keyRules) };
  }

  /** The band, where the radio has a network of its own */
  getRadioString(): string {
    // A radio outside a collection counts as split and not steered, so it is named by its
    // `radioID`.
    const { doSplitRadios = true, defaults = {} } = this.collection ?? {};
    const { bandSteeringMode, isBandSteeringEnabled } = defaults;
    const { radioID, band } = this.attributes;
    if (bandSteeringMode === "TriBand" || !doSplitRadios) return "";
    // With "Basic" steering switched on, the 5 GHz radio has a label of its own; the others keep
    // the one for their `radioID`.
    const isSteered = bandSteeringMode === "Basic" && isBandSteeringEnabled && band === "5GHz";
    return t(radios[isSteered ? "5GHz-Basic" : radioID] ?? "");
  }

  /** The names of the two networks must differ. */
  addGAObj(guestnetwork: object): void {
    // `set` would make an untouched radio look edited; `keepCopy` puts the copy into
    // `originalState` as well.
    this.keepCopy("guestnetwork", guestnetwork);
  }

  /** What travels, and what others may know */
  override toJSON(): Omit<RadioForm, "guestnetwork"> {
    const { guestnetwork: _copy, ...own } = this.attributes;
    return own;
  }

  /** The name that a save gives the radio's network, where it is not the one that the router has */
  get newName(): string | undefined {
    // Where the collection names a leader, its name counts for this radio too. If the leader's
    // form says "Anchor" and this radio had "Harbour", the result is "Anchor"; if both are equal,
    // it is undefined. Before there is an `originalState`, the name itself comes back.
    const ssid = (this.collection?.leaderOf(this) ?? this).get("settings.ssid");
    return ssid === this.originalState?.settings.ssid ? undefined : ssid;
  }

  async generateKeys(): Promise<void> {
    const { generateWEPKeys } = await import("../../../corvex-lib/corvex-util/wepKeys");
    const keys = generateWEPKeys(
      this.get("settings.wepSettings.encryption") ?? "WEP-64",
      this.get("wepPassphrase"),
    );
    // All four keys are replaced, including any that were typed by hand.
    for (const [index, path] of wepKeys.entries()) this.setAt(path, keys[index]);
  }

  /** The password as the router had it last */
  getPassword(): string {
    // The old settings are looked up with the security chosen now. After a change from "None" to
    // "WPA2-Personal" this finds the personal password that the router had, or an empty text if it
    // had none.
    return passwordOf(this.originalState?.settings, this.get("settings.security"));
  }

  /** The password that is typed now is another one. */
  get hasNewPassword(): boolean {
    const { settings } = this.attributes;
    // Other kinds of security, enterprise among them, do not count as having a new password here.
    return /personal|wep/i.test(settings.security) && passwordOf(settings) !== this.getPassword();
  }

  getChannelWidths(): string[] {
    const { supportedChannelsForChannelWidths, band } = this.attributes;
    // The router's own list comes first. A missing or empty one leads to the guess from the band
    // below.
    if (supportedChannelsForChannelWidths?.length) {
      return supportedChannelsForChannelWidths.map(({ channelWidth }) => channelWidth);
    }
    // This holds for a 6 GHz radio as well: without a list it gets just these two widths.
    if (band !== "5GHz") return ["Auto", "Standard"];
    return ["Auto", "Standard", "Wide", ...(this.radioSupportsWide80() ? ["Wide80"] : [])];
  }

  radioSupportsWide80(): boolean {
    // A part of the name is enough, so a combined mode such as "802.11a/n/ac" counts too.
    return this.get("supportedModes").some((mode) => mode.includes("ac"));
  }
}

/**
 * Without a second argument the record's own security decides; `getPassword` passes another to
 * look into old settings.
 */
function passwordOf(
  settings: RadioForm["settings"] | undefined,
  security = settings?.security ?? "",
): string {
  if (/personal/i.test(security)) return settings?.wpaPersonalSettings?.passphrase ?? "";
  if (!/wep/i.test(security)) return "";
  const keys = settings?.wepSettings as Record<string, string> | undefined;
  // With `txKey` "2" this reads `key2`. A missing record, number or key gives an empty text.
  return keys?.[`key${keys["txKey"]}`] ?? "";
}
