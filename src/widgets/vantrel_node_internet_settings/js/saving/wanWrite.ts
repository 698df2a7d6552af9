import { formatMacAddress } from "../../../../corvex-lib/corvex-util/wan";
import { vrex } from "../../../../corvex-lib/corvex-vrex";
import { refuseSave } from "../../../../extensions/models/requests";
import { iPv6SettingsModel } from "../../../../extensions/models/routerAdminModel";
import {
  type MacAddressSettings,
  macSettings,
  vlanPath,
  WanSettings,
  type WanSettingsModel,
} from "../../../../extensions/models/WANSettingsModel";
import type { Saveable } from "../../../../extensions/saving/runSave";
import { isEqual } from "../../../../runtime/paths";

export interface WanDrafts {
  wan: WanSettingsModel;
  mac: MacAddressSettings;
  ipv6: typeof iPv6SettingsModel;
}

export const sharedWanModels = [WanSettings, macSettings, iPv6SettingsModel];

/** Milliseconds for which the line may still go down after a change of the IPv6 type */
const ipv6Patience = 20_000;

/** Only PPPoE is tagged, and only with an id. */
function requestsOf({ wan, mac, ipv6 }: WanDrafts) {
  const vlanID = wan.get("wanType") === "PPPoE" && wan.get(vlanPath);
  const wanTaggingSettings = vlanID
    ? { isEnabled: true, vlanTaggingSettings: { vlanID: Number(vlanID) } }
    : { isEnabled: false };
  const clone = mac.toJSON();
  return {
    wan: { ...wan.getData(), wanTaggingSettings },
    mac: { ...clone, ...(clone.macAddress && { macAddress: formatMacAddress(clone.macAddress) }) },
    ipv6: ipv6.toJSON(),
  };
}

/** The three settings in one transaction, changed or not: the router checks them against each other. */
export class WanWrite implements Saveable {
  readonly #drafts: WanDrafts;
  #sent: ReturnType<typeof requestsOf> | undefined;

  constructor(drafts: WanDrafts) {
    this.#drafts = drafts;
  }

  async save(): Promise<void> {
    // All three are replaced whole, so the edits are laid over what the router holds now.
    await Promise.all(sharedWanModels.map((model) => model.reread())).catch(refuseSave);
    for (const draft of Object.values(this.#drafts)) draft.rebase();
    this.#sent = requestsOf(this.#drafts);
    const { timeoutDelayWANCheck } = vrex.getOptions();
    if (this.#drafts.ipv6.hasEdits) vrex.setOptions({ timeoutDelayWANCheck: ipv6Patience });
    await vrex
      .transaction()
      .add("/router/SetWANSettings", this.#sent.wan)
      .add("/router/SetMACAddressCloneSettings", this.#sent.mac)
      .add("/router/SetIPv6Settings", this.#sent.ipv6)
      .send()
      .finally(() => vrex.setOptions({ timeoutDelayWANCheck }));
  }

  async readBack(): Promise<boolean> {
    await Promise.all(sharedWanModels.map((model) => model.reread()));
    const held = { wan: WanSettings.draft(), mac: macSettings.draft(), ipv6: iPv6SettingsModel.draft() };
    return isEqual(requestsOf(held), this.#sent);
  }

  /** The shared models take what the router has accepted, in case it cannot be read again. */
  commit(): void {
    const { wan } = this.#drafts;
    wan.set("wanTaggingSettings.isEnabled", this.#sent?.wan.wanTaggingSettings.isEnabled ?? false);
    for (const draft of Object.values(this.#drafts)) draft.commit();
  }
}
