import { formatMacAddress, taggingOf } from "../../../../corvex-lib/corvex-util/wan";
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

/** Only PPPoE has a field for it. A line of another type keeps the one that it got on the router's own pages. */
function vlanOf(wan: WanSettingsModel): unknown {
  const type = wan.get("wanType");
  if (type === "PPPoE") return wan.get(vlanPath);
  const held = wan.source?.getData();
  return held?.wanType === type ? held.wanTaggingSettings?.vlanTaggingSettings?.vlanID : undefined;
}

function requestsOf({ wan, mac, ipv6 }: WanDrafts) {
  const clone = mac.toJSON();
  return {
    wan: { ...wan.getData(), ...taggingOf(vlanOf(wan)) },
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
    const tagging = this.#sent?.wan.wanTaggingSettings;
    if (tagging) wan.set("wanTaggingSettings.isEnabled", tagging.isEnabled);
    for (const draft of Object.values(this.#drafts)) draft.commit();
  }
}
