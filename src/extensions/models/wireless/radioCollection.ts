import { getWF6CombinedSecurityType } from "../../../corvex-lib/corvex-util/wifiSecurity";
import {
  getWirelessSettings,
  has6GHzRadio,
  isSecondaryBandRadio,
  setWirelessSettings,
  shouldSplitNodesRadios,
} from "../../../corvex-lib/corvex-util/wireless";
import type { RadioInfo, RadioSettings } from "../../../corvex-lib/corvex-vrex/actions/wirelessap";
import type { Answer } from "../../../corvex-lib/corvex-vrex/contract";
import { create } from "../../../runtime/create";
import { globalEvent } from "../../../runtime/globalEvent";
import { cloud } from "../../../vrex-js/cloud-rest";
import { services } from "../../services";
import { isCutOff, isUnanswered, refuseSave, tolerant } from "../requests";
import { type CollectionOptions, type CollectionSaveOptions, VantrelCollection } from "../vantrelCollection";
import { Radio } from "./radio";

type CommonSettings = Omit<RadioInfo, "radios">;
type Settings = Radio["attributes"]["settings"];

/** What every radio has for itself, also where all carry the same network */
const own = ["isEnabled", "mode", "broadcastSSID", "channelWidth", "channel"] as const;

/** The router's radios. They are read and written together. */
export class RadioCollection extends VantrelCollection<Radio, CommonSettings> {
  override readonly getUrl = "/wirelessap/GetRadioInfo";
  override setUrl = () => this.#write();
  override outputKey = "radios";
  override shouldUpdateInPlace = true;
  override model = Radio;
  /** The radios are edited one by one. Only a mesh may have it otherwise. */
  doSplitRadios = true;
  /** A 6 GHz radio does not offer every security of the others, so all together have several. */
  doShowMultipleSecurity = false;

  override initialize(): void {
    super.initialize();
    this.on("update", () => {
      for (const radio of this.models) radio.collection = this;
    });
  }

  override rebase(): void {
    super.rebase();
    if (!this.source) return;
    this.doSplitRadios = this.source.doSplitRadios;
    this.doShowMultipleSecurity = this.source.doShowMultipleSecurity;
  }

  /** `cache` false: asks the router, whatever is kept. */
  override fetch(options: CollectionOptions = {}): Promise<Answer> {
    if (options.cache === false) this.deleteCache();
    return super.fetch(options);
  }

  /** Writes all radios, and gives those of a mesh the network that they share. */
  override save(options: CollectionSaveOptions = {}): Promise<Answer> {
    return tolerant(this.#save(options));
  }

  async #save(options: CollectionSaveOptions): Promise<Answer> {
    const shared = this.source ?? this;
    // The write holds the passwords of all radios, which another phone may have changed.
    if (this.source || !shared.isRead) await shared.reread().catch(refuseSave);
    this.rebase();
    globalEvent.emit("radioInfo", this.#request());
    try {
      return await super.save({
        ...options,
        forceSave: true,
        success: (_collection, answer, given) => {
          if (this.defaults.isBandSteeringEnabled) shared.#follow(answer as Answer<RadioInfo>);
          options.success?.(shared, answer, given);
        },
      });
    } catch (failure) {
      if (!isCutOff(failure) && !isUnanswered(failure)) this.#keepName();
      throw failure;
    }
  }

  override async readBack(): Promise<boolean> {
    const isSaved = await super.readBack();
    if (!isSaved) this.#keepName();
    return isSaved;
  }

  /** The router has accepted the write: a radio that carries another's network takes over its settings here too. */
  override commit(): void {
    for (const radio of this.models) radio.set("settings", this.#settingsFor(radio));
    super.commit();
  }

  protected override written(): unknown {
    const { isBandSteeringEnabled, bandSteeringMode, radios } = this.#request();
    return [isBandSteeringEnabled, bandSteeringMode, radios.map(({ settings }) => settings)];
  }

  /** The old network is still there, for the phone and in the account. */
  #keepName(): void {
    const known = (this.source ?? this).toJSON();
    const first = known.radios.find(({ band }) => band === "2.4GHz");
    globalEvent.emit("radioInfo", known);
    if (first && this.#newName !== undefined) void renameInCloud(first.settings.ssid);
  }

  override toJSON(): RadioInfo {
    return this.#record((radio) => radio.get("settings"));
  }

  /** What a write sends. The edits stay as they are. */
  #request(): RadioInfo {
    return this.#record((radio) => this.#settingsFor(radio));
  }

  #record(settingsOf: (radio: Radio) => Settings): RadioInfo {
    const { isBandSteeringSupported: _fixed, ...common } = this.defaults;
    const radios = this.models.map((radio) =>
      radio.fixDataType({ ...radio.toJSON(), settings: settingsOf(radio) }, "integer"),
    );
    return { ...common, radios } as unknown as RadioInfo;
  }

  /** The settings of a radio that others can share. */
  getCleanModel(radio: Radio): Partial<RadioSettings> {
    const settings = Object.entries(radio.get("settings"));
    return Object.fromEntries(settings.filter(([name]) => !(own as readonly string[]).includes(name)));
  }

  /** The radio whose network this one carries too. Nothing where it has a network of its own. */
  leaderOf(radio: Radio): Radio | undefined {
    const { isBandSteeringEnabled, bandSteeringMode } = this.defaults;
    const isOne = !this.doSplitRadios || bandSteeringMode === "TriBand";
    const isSecond = isBandSteeringEnabled && isSecondaryBandRadio(radio.attributes);
    const band = isOne ? "2.4GHz" : isSecond ? "5GHz" : undefined;
    const leader = this.find((each) => each.get("band") === band);
    return leader === radio ? undefined : leader;
  }

  /** The radio's own settings, with the network of its leader and the mode that some routers choose. */
  #settingsFor(radio: Radio): Settings {
    const { band, defaultMixedMode, settings } = radio.attributes;
    const leader = this.leaderOf(radio);
    const network = leader ? (this.getCleanModel(leader) as object) : {};
    const wanted = (leader ?? radio).get("settings.security");
    const security =
      leader && band === "6GHz" ? getWF6CombinedSecurityType(radio.attributes, wanted) : wanted;
    const isMixed = this.vrex.isFeatureSupported("Node") || this.defaults.bandSteeringMode === "TriBand";
    const mode = (isMixed && defaultMixedMode) || settings.mode;
    return { ...settings, ...network, security, mode };
  }

  setDoSplitNodesRadios(): void {
    const settings = this.toJSON();
    this.doSplitRadios = shouldSplitNodesRadios(settings);
    this.doShowMultipleSecurity = !this.doSplitRadios && has6GHzRadio(settings.radios);
  }

  areAllRadiosOff(): boolean {
    return this.models.every((radio) => !radio.get("settings.isEnabled"));
  }

  didPasswordChanged(): boolean {
    return this.models.some((radio) => radio.hasNewPassword);
  }

  /** The radio whose network the phone has to join anew after a save, if any: the one that it is on now, if that changes. */
  getRadioToReconnect(present?: Radio): Radio | undefined {
    const renamed = this.filter((radio) => radio.newName !== undefined);
    const changed = renamed.length === 0 && this.didPasswordChanged() ? this.models : renamed;
    return changed.find((radio) => radio === present) ?? changed[0];
  }

  /** The network's name in the account follows that of the 2.4 GHz radio. */
  async updateSSIDInCloud(): Promise<void> {
    if (this.#newName !== undefined) await renameInCloud(this.#newName);
  }

  get #newName(): string | undefined {
    return this.find((radio) => radio.get("band") === "2.4GHz")?.newName;
  }

  async #write(): Promise<Answer> {
    await this.updateSSIDInCloud();
    const answer = await setWirelessSettings(this.#request());
    // The router may give steered radios settings of its own.
    return this.defaults.isBandSteeringEnabled ? getWirelessSettings().catch(() => answer) : answer;
  }

  #follow({ output }: Answer<RadioInfo>): void {
    for (const record of output?.radios ?? []) this.get(record.radioID)?.load(record);
  }
}

async function renameInCloud(friendlyName: string): Promise<void> {
  const networkId = services().connectivity?.getCredentials?.().networkId;
  if (!networkId) return;
  const path = `/device-service/rest/networks/${encodeURIComponent(String(networkId))}`;
  // The Wi-Fi itself does not wait long for a name in a list.
  const settings = { noRetries: true, timeout: 10_000 };
  await cloud.send(path, "PUT", { network: { friendlyName } }, settings).catch(() => {});
}

export const radioCollection = create(RadioCollection);
