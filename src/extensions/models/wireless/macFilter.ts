import type { VrexAnswer } from "../../../corvex-lib/corvex-vrex/actions";
import type { MacFilterSettings } from "../../../corvex-lib/corvex-vrex/actions/macfilter";
import { macFilterFields } from "../../../corvex-lib/vrex-field-config/wireless";
import { create } from "../../../runtime/create";
import { text } from "../../../runtime/text/translate";
import { macFilterMode } from "../../stringsMap/wireless";
import { VantrelModel } from "../vantrelModel";

/** `macAddress`: the address that is being entered */
type MacFilterForm = MacFilterSettings & { macAddress: string };

/** Which devices may use the Wi-Fi. */
export class MacFilterModel extends VantrelModel<MacFilterForm, MacFilterSettings> {
  override readonly getCommand = "/macfilter/GetMACFilterSettings";
  override readonly setCommand = "/macfilter/SetMACFilterSettings";
  override defaults = (): MacFilterForm => ({
    macFilterMode: "Disabled",
    macAddresses: [],
    maxMACAddresses: 0,
    macAddress: "",
  });
  override validation = { macAddress: { macAddress: true } as const };
  override fieldConfig = macFilterFields;
  override formBuilderExtend = () => ({ macAddress: { optionalLink: text("Add a Rule") } });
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

  isMacOnList(macAddress: string): boolean {
    return this.attributes.macAddresses.includes(macAddress);
  }
}

export const macFilterModel = create(MacFilterModel);
