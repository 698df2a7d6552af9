import share from "icon:ios_share";
import { isCaptivePortal, setGuestAccessSettings } from "../../../corvex-lib/corvex-util/guestAccess";
import type {
  GuestRadio as WireRadio,
  GuestNetworkSettings as WireSettings,
} from "../../../corvex-lib/corvex-vrex/actions/guestnetwork";
import type { Answer } from "../../../corvex-lib/corvex-vrex/contract";
import { type RuleMap, ruleSet, ruleSetInterop } from "../../../corvex-lib/validation";
import { icon } from "../../../partials/icon";
import { create } from "../../../runtime/create";
import { Collection } from "../../../runtime/mvc/collection";
import { settings } from "../../../runtime/settings";
import { t } from "../../../runtime/text/translate";
import { services } from "../../services";
import { VantrelModel } from "../vantrelModel";
import { radioCollection } from "../wireless/radioCollection";
import { GuestRadio, maskedFields } from "./guestRadio";

interface NetworkForm extends WireSettings {
  /** Guests sign in on a page of the router, which also counts them. */
  suportsMaxSimultaneousGuests: boolean;
}

/** The two kinds of guest network have a password each. */
const passwordField = () =>
  guestNetworksModel.get("suportsMaxSimultaneousGuests") ? "guestPassword" : "guestWPAPassphrase";

/**
 * The guest network as a whole. Its radios are in `guestNetworksCollection`, the password in `sharedSettings`. A draft
 * of it has drafts of these, and saves and cancels them with itself.
 */
export class GuestNetworksModel extends VantrelModel<NetworkForm, WireSettings> {
  override readonly getCommand = "/guestnetwork/GetGuestNetworkSettings";
  override readsBeforeSave = true;
  override setCommand = () => setGuestAccessSettings(this.toJSON());
  override defaults = (): NetworkForm => ({
    isGuestNetworkEnabled: false,
    canEnableGuestNetwork: false,
    radios: [],
    maxSimultaneousGuests: 0,
    maxSimultaneousGuestsLimit: 0,
    suportsMaxSimultaneousGuests: true,
  });

  /** Of a draft: the drafts of its parts, by their sources */
  readonly #parts = new Map<GuestRadio | SharedSettings, GuestRadio | SharedSettings>();

  get guestRadios(): GuestRadio[] {
    return guestNetworksCollection.map((radio) => this.#part(radio));
  }

  get sharedSettings(): SharedSettings {
    const part = this.#part(sharedSettings);
    part.isOff = () => !this.get("isGuestNetworkEnabled");
    return part;
  }

  /** The networks may have been switched off one by one: turned on, guest access has one again. */
  turn(isOn: boolean): void {
    this.set("isGuestNetworkEnabled", isOn);
    const { guestRadios } = this;
    if (!isOn || guestRadios.some((radio) => radio.get("isEnabled"))) return;
    for (const radio of guestRadios) radio.set("isEnabled", true);
  }

  #part<Part extends GuestRadio | SharedSettings>(source: Part): Part {
    if (!this.source) return source;
    if (!this.#parts.has(source)) {
      const draft = source.draft();
      draft.on("change", () => this.emit("change", this, {}));
      this.#parts.set(source, draft);
    }
    return this.#parts.get(source) as Part;
  }

  override get hasEdits(): boolean {
    return super.hasEdits || [...this.#parts.values()].some((part) => part.hasEdits);
  }

  override rebase(): void {
    super.rebase();
    for (const part of this.#parts.values()) part.rebase();
  }

  override undo(): void {
    super.undo();
    for (const part of this.#parts.values()) part.undo();
  }

  /** The parts follow the whole, whose `radios` hold what was written. */
  override commit(edited?: NetworkForm): void {
    super.commit(edited);
    guestNetworksCollection.follow();
  }

  override parse(answer: Answer<WireSettings>): Partial<NetworkForm> | undefined {
    const read = super.parse(answer);
    return read?.radios ? { ...read, suportsMaxSimultaneousGuests: isCaptivePortal(read) } : read;
  }

  override toJSON() {
    const { canEnableGuestNetwork, isGuestNetworkEnabled, suportsMaxSimultaneousGuests } = this.attributes;
    const field = passwordField();
    // A draft starts without the factory's password, which stays when the network is only turned off.
    const password = this.sharedSettings.getPassword() || sharedSettings.getPassword();
    const limit = Number(this.sharedSettings.get("maxSimultaneousGuests"));
    // The radios of a mesh carry one guest network: that of the 2.4 GHz radio.
    const first = this.vrex.isFeatureSupported("Node")
      ? this.guestRadios.find(({ band }) => band === "2.4GHz")
      : undefined;
    // A single guest network has one switch on the screen, but two settings on the router: its own and its radio's.
    const hasOneSwitch = first !== undefined || this.guestRadios.length === 1;
    const radios = this.guestRadios.map((radio) => {
      const { isEnabled, broadcastGuestSSID, guestSSID, canEnableRadio } = (first ?? radio).attributes;
      return {
        radioID: radio.get("radioID"),
        isEnabled: hasOneSwitch ? isGuestNetworkEnabled : isEnabled,
        broadcastGuestSSID,
        guestSSID,
        canEnableRadio,
        [field]: password,
      } as WireRadio;
    });
    return {
      radios,
      canEnableGuestNetwork,
      isGuestNetworkEnabled,
      // 0: the router has named no limit, and must not get one that lets nobody in.
      ...(suportsMaxSimultaneousGuests && limit > 0 && { maxSimultaneousGuests: limit }),
    };
  }

  /** The password that the router has */
  getOriginalStatePassword(): string {
    const radio = this.originalState?.radios[0];
    return radio?.guestWPAPassphrase || radio?.guestPassword || "";
  }

  /** Nobody has chosen a password yet. */
  isDefaultPassword(): boolean {
    const password = sharedSettings.getPassword();
    return guestNetworksCollection.length > 0 && ["", settings.factoryGuestPassword].includes(password);
  }

  /** A main radio that is off carries no guest network either. */
  verifyGuestChannels(): void {
    for (const guest of this.guestRadios) {
      const isOff = radioCollection.get(guest.id)?.get("settings.isEnabled") === false;
      if (isOff) guest.set({ isEnabled: false, broadcastGuestSSID: false });
    }
  }

  protected override asWritten(edited: NetworkForm): NetworkForm {
    return { ...edited, ...this.toJSON() };
  }
}

/** One guest network for each main radio. All have the same password. */
class GuestNetworks extends Collection<GuestRadio> {
  override model = GuestRadio;
  #kept: NetworkForm | undefined;

  /** Reads the guest network anew. */
  init(): Promise<Answer<WireSettings>> {
    return guestNetworksModel.fetch();
  }

  /** Takes over what the guest network's model holds. */
  follow(): void {
    const network = guestNetworksModel.attributes;
    sharedSettings.follow(network);
    this.#follow(network);
    this.#keep(network);
    this.emit("collectionSync", this, network.radios);
    this.emit("sync", this, network.radios);
  }

  /** A router that replaces this one gets the same guest network. Its radios may be on while the whole is off. */
  #keep(network: NetworkForm): void {
    const { radios, isGuestNetworkEnabled: isOn } = network;
    if (radios !== this.#kept?.radios || isOn !== this.#kept.isGuestNetworkEnabled) {
      const kept = radios.map((radio) => ({ ...radio, isEnabled: isOn && radio.isEnabled !== false }));
      const { connectivity, storage } = services();
      const serialNumber = connectivity?.getCredentials().serialNumber;
      if (serialNumber) storage?.set("gn", { serialNumber, radios: kept });
    }
    this.#kept = network;
  }

  #follow({ radios, isGuestNetworkEnabled, canEnableGuestNetwork }: NetworkForm): void {
    const isOnly = radios.length === 1;
    const models = radios.map((record) => {
      const radio = this.get(record.radioID) ?? create(GuestRadio);
      radio.load({
        ...record,
        ...(isOnly && { isEnabled: isGuestNetworkEnabled, canEnableRadio: canEnableGuestNetwork }),
      });
      return radio;
    });
    const isSame = models.length === this.length && models.every((radio, index) => radio === this.at(index));
    if (!isSame) this.reset(models);
  }
}

type SharedForm = Pick<WireRadio, "guestPassword" | "guestWPAPassphrase"> &
  Required<
    Pick<WireSettings, "maxSimultaneousGuests" | "maxSimultaneousGuestsValues" | "guestPasswordRestrictions">
  >;

const shared = { optionalLink: () => icon(share, { label: t("Share") }) };

/** What all guest radios share */
class SharedSettings extends VantrelModel<SharedForm> {
  override defaults = () =>
    ({
      guestPassword: "",
      guestWPAPassphrase: "",
      maxSimultaneousGuests: 0,
      maxSimultaneousGuestsValues: [],
      guestPasswordRestrictions: {},
    }) as unknown as SharedForm;
  override validation: RuleMap = {
    guestPassword: ruleSetInterop.guestPassword("computeValue"),
    guestWPAPassphrase: ruleSet.wpaPassphrase,
  };
  override fieldConfig = maskedFields;
  override formBuilderExtend = () => ({ guestPassword: shared, guestWPAPassphrase: shared });
  override listBuilder = { maxSimultaneousGuests: { options: { src: "maxSimultaneousGuestsValues" } } };

  /** Everybody knows the factory's password: a form starts without it, so that its owner chooses another one. */
  protected override forDraft(attributes: SharedForm): SharedForm {
    const field = passwordField();
    return attributes[field] === settings.factoryGuestPassword ? { ...attributes, [field]: "" } : attributes;
  }

  /** Whether the guest network is, with its edits */
  isOff = (): boolean => false;

  /** Turned off, the network may keep the factory's password. */
  override preValidate(path: string, value: unknown): string {
    const isKept = this.isOff() && sharedSettings.getPassword() === settings.factoryGuestPassword;
    return value === "" && isKept ? "" : super.preValidate(path, value);
  }

  getPassword(): string {
    return this.get(passwordField()) ?? "";
  }

  setPassword(password: string): void {
    this.set(passwordField(), password);
  }

  follow({ radios, maxSimultaneousGuests = 0, ...network }: NetworkForm): void {
    const field = passwordField();
    this.load({
      [field]: radios[0]?.[field] ?? "",
      maxSimultaneousGuests,
      maxSimultaneousGuestsValues: network.maxSimultaneousGuestsValues ?? [],
      guestPasswordRestrictions: network.guestPasswordRestrictions ?? {},
    });
    this.disablePasswordField();
    this.preserveState();
  }

  /** Only one of the two passwords has a field. */
  disablePasswordField(): void {
    const other = passwordField() === "guestPassword" ? "guestWPAPassphrase" : "guestPassword";
    if (this.has(other)) this.disableAttribute(other);
  }
}

export const guestNetworksModel = create(GuestNetworksModel);
export const guestNetworksCollection = create(GuestNetworks);
export const sharedSettings = create(SharedSettings);

/** The rules on either side look at the names of the other. */
function exchangeNames(): void {
  const guest = guestNetworksModel.toJSON();
  const main = radioCollection.toJSON();
  for (const radio of radioCollection) radio.addGAObj(guest);
  for (const radio of guestNetworksCollection) radio.addWirelessObj(main);
}

guestNetworksModel.on("sync", (_model, answer) => {
  guestNetworksCollection.follow();
  const isWrite = !(answer as Partial<Answer<WireSettings>>).output?.radios;
  if (isWrite) guestNetworksModel.verifyGuestChannels();
});
guestNetworksCollection.on("collectionSync", exchangeNames);
radioCollection.on("collectionSync", exchangeNames);
// The router may have changed the guest networks along with their radios.
radioCollection.on("saveComplete", () => void guestNetworksCollection.init().catch(() => {}));
