import type { GuestRadio as WireRadio } from "../../../corvex-lib/corvex-vrex/actions/guestnetwork";
import type { Band } from "../../../corvex-lib/corvex-vrex/actions/wirelessap";
import { ruleSetInterop } from "../../../corvex-lib/validation";
import { type FieldConfig, mergeFields } from "../../../corvex-lib/vrex-field-config/field";
import { guestFields } from "../../../corvex-lib/vrex-field-config/wireless";
import { t } from "../../../runtime/text/translate";
import { radios } from "../../stringsMap/wireless";
import { VantrelModel } from "../vantrelModel";

export type GuestRadioForm = Omit<WireRadio, "radioID"> & {
  radioID: string;
  /** The main radios as they were last read: the names must differ. */
  wirelessap?: object;
};

const mask = "●";
export const maskedFields: FieldConfig = mergeFields(guestFields, {
  guestPassword: { display: { mask } },
  guestWPAPassphrase: { display: { mask } },
});

/** The guest network of one main radio */
export class GuestRadio extends VantrelModel<GuestRadioForm> {
  override idAttribute = "radioID";
  override defaults = (): GuestRadioForm => ({
    radioID: "",
    isEnabled: true,
    broadcastGuestSSID: true,
    guestSSID: "",
    guestPassword: "",
    guestWPAPassphrase: "",
    canEnableRadio: true,
  });
  override validation = { guestSSID: ruleSetInterop.guestSsid("computeValue") };
  override fieldConfig = maskedFields;
  override formBuilderExtend = (): FieldConfig => {
    const band = t(radios[this.get("radioID") as keyof typeof radios] ?? "");
    return { guestSSID: { label: this.getLabel("guestSSID", band) } };
  };

  /** That of its main radio. Only the id tells it, and a router with two 5 GHz radios may number them. */
  get band(): Band {
    return this.get("radioID").replace(/^RADIO_|_\d$/g, "") as Band;
  }

  addWirelessObj(wirelessap: object): void {
    this.keepCopy("wirelessap", wirelessap);
  }
}
