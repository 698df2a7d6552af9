import { isSecondaryBandRadio } from "../../../corvex-lib/corvex-util/wireless";
import type { Radio } from "../../../extensions/models/wireless/radio";
import type { RadioCollection } from "../../../extensions/models/wireless/radioCollection";

/** The radios with a network of their own. Where several share one, the first of them stands for all. */
export function networksOf(radios: RadioCollection): Radio[] {
  const { isBandSteeringEnabled, bandSteeringMode } = radios.defaults;
  const isShared = !radios.doSplitRadios || bandSteeringMode === "TriBand";
  return radios.filter(
    (radio) =>
      !(isBandSteeringEnabled && isSecondaryBandRadio(radio.attributes)) &&
      (!isShared || radio.id === "RADIO_2.4GHz"),
  );
}
