import { lookupChannelDataByChannel } from "../../../corvex-lib/corvex-util/channels";
import type { Band, RadioInfo } from "../../../corvex-lib/corvex-vrex/actions/wirelessap";
import type { Radio } from "../../../extensions/models/wireless/radio";
import { channel, channelWidths, networkMode, securityModes } from "../../../extensions/stringsMap/wireless";
import { decimalText } from "../../../runtime/text/formats";
import { t } from "../../../runtime/text/translate";

/** The router's own word stands for what nobody has named yet. */
const labelOf = (table: Readonly<Record<string, string>>, id: string): string => t(table[id] ?? id);

/** "Mixed" says less once a radio also offers a newer mixed mode. */
function getNetworkModeId(radio: Radio, mode: string): string {
  const isOlderMix = /^802\.11(bgn|an|anac)$/.test(mode);
  const hasNewer = radio.get("supportedModes").some((each) => each === "802.11mixed" || each.includes("ax"));
  return isOlderMix && hasNewer ? `${mode}WithMixed` : mode;
}

export const modeLabel = (radio: Radio, mode: string): string =>
  labelOf(networkMode, getNetworkModeId(radio, mode));

export const widthLabel = (width = ""): string => labelOf(channelWidths, width);

/** The channel with its frequency. 0 leaves the choice to the router. */
export function channelLabel(radio: Radio, number: string | number): string {
  if (Number(number) === 0) return t(channel.Auto);
  const { frequency } = lookupChannelDataByChannel(Number(number), radio.get("band"));
  return t(channel.template, { channel: number, frequency: decimalText(frequency, 3) });
}

export const securityLabel = (type: string): string =>
  t((securityModes as Readonly<Record<string, { label: string }>>)[type]?.label ?? type);

/** The router chooses mode, width and channel of radios that it steers. */
export function isRadioSteered(
  { isBandSteeringEnabled, bandSteeringMode }: Partial<RadioInfo>,
  band: Band,
): boolean {
  return isBandSteeringEnabled === true && (bandSteeringMode !== "Basic" || band === "5GHz");
}
