import { vrex } from "../../../corvex-lib/corvex-vrex";
import type { VrexAnswer } from "../../../corvex-lib/corvex-vrex/actions";
import type { MacFilterSettings } from "../../../corvex-lib/corvex-vrex/actions/macfilter";
import { macFilterFields } from "../../../corvex-lib/vrex-field-config/wireless";
import { create } from "../../../runtime/create";
import { macFilterMode } from "../../stringsMap/wireless";
import { VantrelModel } from "../vantrelModel";

/** `macAddress`: the address that is being entered */
type MacFilterForm = MacFilterSettings & { macAddress: string };

/** Which devices may use the Wi-Fi. */
export class MacFilterModel extends VantrelModel<MacFilterForm, MacFilterSettings> {
  override readonly getCommand = "/macfilter/GetMACFilterSettings";
  override setCommand = () =>
    this.get("macFilterMode") === "Disabled" ? "/macfilter/SetMACFilterSettings" : this.#writeWithWpsOff();
  override defaults = (): MacFilterForm => ({
    macFilterMode: "Disabled",
    macAddresses: [],
    macAddress: "",
  });
  override validation = { macAddress: { macAddress: true } as const };
  override fieldConfig = macFilterFields;
  override listBuilder = {
    macFilterMode: {
      options: { src: ["Disabled", "Allow", "Deny"] },
      display: { values: macFilterMode },
    },
  };

  /** The router restarts its Wi-Fi for a new filter, whether it says so or not. */
  override overrideVrexResult = (answer: VrexAnswer): VrexAnswer => ({
    ...answer,
    sideEffects: answer.sideEffects ?? ["WirelessInterruption"],
  });

  override toJSON() {
    const { macFilterMode, macAddresses } = this.attributes;
    return { macFilterMode, macAddresses };
  }

  /** Another phone may have changed the list meanwhile. */
  protected override merge(base: MacFilterForm, edited: MacFilterForm, latest: MacFilterForm): MacFilterForm {
    const merged = super.merge(base, edited, latest);
    // Addresses to allow must not end among those to deny.
    const modes = [merged.macFilterMode, latest.macFilterMode];
    if (modes.includes("Allow") && modes.includes("Deny"))
      return { ...merged, macAddresses: edited.macAddresses };
    const [before, mine, now] = [base.macAddresses, edited.macAddresses, latest.macAddresses];
    const kept = now.filter((address) => mine.includes(address) || !before.includes(address));
    const added = mine.filter((address) => !before.includes(address) && !now.includes(address));
    return { ...merged, macAddresses: [...kept, ...added] };
  }

  isMacOnList(macAddress: string): boolean {
    return this.attributes.macAddresses.some((listed) => listed.toUpperCase() === macAddress.toUpperCase());
  }

  /** How many more addresses the router takes; some name no limit. */
  get room(): number {
    const { maxMACAddresses = Infinity, macAddresses } = this.attributes;
    return maxMACAddresses - macAddresses.length;
  }

  addAddresses(addresses: readonly string[]): void {
    this.set("macAddresses", [...this.attributes.macAddresses, ...addresses]);
  }

  /** A filter and WPS exclude each other. */
  async #writeWithWpsOff(): Promise<VrexAnswer> {
    await vrex
      .transaction()
      .add("/macfilter/SetMACFilterSettings", this.toJSON())
      .add("/wirelessap/SetWPSServerSettings", { enabled: false })
      .send({ overrideVrexResult: this.overrideVrexResult });
    return { result: "OK", output: {} };
  }
}

export const macFilterModel = create(MacFilterModel);
