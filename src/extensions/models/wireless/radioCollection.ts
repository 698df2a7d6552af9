import {
  getWirelessSettings,
  has6GHzRadio,
  setWirelessSettings,
  shouldSplitNodesRadios,
} from "../../../corvex-lib/corvex-util/wireless";
import type { RadioInfo, RadioSettings } from "../../../corvex-lib/corvex-vrex/actions/wirelessap";
import type { Answer } from "../../../corvex-lib/corvex-vrex/contract";
import { create } from "../../../runtime/create";
import { globalEvent } from "../../../runtime/globalEvent";
import { cloud } from "../../../vrex-js/cloud-rest";
import type { Failure } from "../../../vrex-js/failure";
import { services } from "../../errorHandler/neighbours";
import { tolerant } from "../requests";
import { type CollectionOptions, type CollectionSaveOptions, VantrelCollection } from "../vantrelCollection";
import { Radio } from "./radio";

type CommonSettings = Omit<RadioInfo, "radios">;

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
  /** What the router has, as far as anybody knows */
  #known: RadioInfo | undefined;

  override initialize(): void {
    super.initialize();
    this.on("add", (radio) => {
      (radio as Radio).collection = this;
    });
  }

  /** `cache` false: asks the router, whatever is kept. */
  override fetch(options: CollectionOptions = {}): Promise<Answer> {
    if (options.cache === false) this.deleteCache();
    return super.fetch(options);
  }

  override parse(answer: Answer): readonly object[] {
    this.#known = answer.output as RadioInfo;
    return super.parse(answer);
  }

  /** Writes all radios, and gives those of a mesh the network that they share. */
  override save(options: CollectionSaveOptions = {}): Promise<Answer> {
    const write = () => this.#save(options);
    return this.isRead ? write() : tolerant(this.#readAgain().then(write));
  }

  #save(options: CollectionSaveOptions): Promise<Answer> {
    if (this.vrex.isFeatureSupported("Node") || this.defaults.bandSteeringMode === "TriBand") {
      this.#harmonise();
    }
    const next = this.toJSON();
    globalEvent.emit("radioInfo", next);
    const save = super.save({
      ...options,
      forceSave: true,
      success: (_collection, answer, given) => {
        this.#known = next;
        if (this.defaults.isBandSteeringEnabled) this.#follow(answer as Answer<RadioInfo>);
        options.success?.(this, answer, given);
      },
    });
    save.catch(({ kind }: Partial<Failure>) => {
      if (kind === "refused") this.#takeBack();
    });
    return save;
  }

  /** The old network is still there: nobody is to look for the new one. */
  #takeBack(): void {
    const first = this.#known?.radios.find(({ band }) => band === "2.4GHz");
    if (!this.#known || !first) return;
    globalEvent.emit("radioInfo", this.#known);
    if (this.#newName !== undefined) void renameInCloud(first.settings.ssid);
  }

  override toJSON(): RadioInfo {
    const { isBandSteeringSupported: _fixed, ...common } = this.defaults;
    const radios = this.models.map((radio) => radio.fixDataType(radio.toJSON(), "integer"));
    return { ...common, radios } as unknown as RadioInfo;
  }

  /** The settings of a radio that others can share. */
  getCleanModel(radio: Radio): Partial<RadioSettings> {
    const settings = Object.entries(radio.get("settings"));
    return Object.fromEntries(settings.filter(([name]) => !(own as readonly string[]).includes(name)));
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

  /** The radio whose network the phone has to join anew after a save, if any. The marks on the radios go. */
  getRadioToReconnect(): Radio | undefined {
    const renamed = this.filter((radio) => radio.get("ssidChanged") === true);
    const changed = renamed.length === 0 && this.didPasswordChanged() ? [...this.models] : renamed;
    const present = changed.findLast((radio) => radio.get("currentlyConnected"));
    for (const radio of changed) {
      for (const mark of ["ssidChanged", "currentlyConnected"]) radio.unset(mark, { silent: true });
    }
    return present ?? changed[0];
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
    const answer = await setWirelessSettings(this.toJSON());
    // The router may give steered radios settings of its own.
    return this.defaults.isBandSteeringEnabled ? getWirelessSettings().catch(() => answer) : answer;
  }

  /** All take the network of the 2.4 GHz radio, or keep their own where they differ; meshes choose the mode. */
  #harmonise(): void {
    const isShared = !this.doSplitRadios && !this.doShowMultipleSecurity;
    const first = this.find((radio) => radio.get("band") === "2.4GHz");
    const shared = isShared && first ? this.getCleanModel(first) : {};
    for (const radio of this.models) {
      const mode = radio.get("defaultMixedMode") ?? radio.get("settings.mode");
      radio.set("settings", { ...radio.get("settings"), ...(shared as object), mode });
    }
  }

  #follow({ output }: Answer<RadioInfo>): void {
    for (const record of output?.radios ?? []) this.get(record.radioID)?.load(record);
  }

  /** What is shown comes from an earlier run: lays what was typed over what the router has now. */
  async #readAgain(): Promise<void> {
    const edits = this.models.map((radio) => radio.noteEdits());
    const chosen = Object.entries(this.defaults).filter(
      ([name, value]) => value !== this.#known?.[name as keyof CommonSettings],
    );
    await this.fetch({ cache: false });
    for (const repeat of edits) repeat();
    this.defaults = { ...this.defaults, ...Object.fromEntries(chosen) };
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
