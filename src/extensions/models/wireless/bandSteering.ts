import type { RadioInfo } from "../../../corvex-lib/corvex-vrex/actions/wirelessap";
import type { Answer } from "../../../corvex-lib/corvex-vrex/contract";
import { create } from "../../../runtime/create";
import { bandSteeringMode } from "../../stringsMap/wireless";
import { VantrelModel } from "../vantrelModel";

const choices = ["TriBand", "Basic", "Off"] as const;

/** Which radios share one network name, so that the router chooses for each device. Saved with the radios. */
export class BandSteeringSettings extends VantrelModel<Partial<RadioInfo>> {
  override readonly getCommand = "/wirelessap/GetRadioInfo";
  override listBuilder = {
    bandSteeringMode: {
      options: { src: choices as readonly string[] },
      display: { values: bandSteeringMode },
    },
  };

  override parse(answer: Answer<Partial<RadioInfo>>): Partial<RadioInfo> | undefined {
    const settings = super.parse(answer);
    return settings && { ...settings, bandSteeringMode: settings.bandSteeringMode || "Off" };
  }

  /** A router in bridge mode, or with a radio off, cannot steer all bands. */
  bridgeModeChange(): void {
    this.#offer(choices.slice(1));
  }

  showFullList(): void {
    this.#offer(choices);
  }

  #offer(src: readonly string[]): void {
    this.listBuilder = { bandSteeringMode: { ...this.listBuilder.bandSteeringMode, options: { src } } };
  }
}

export const bandSteeringSettings = create(BandSteeringSettings);
