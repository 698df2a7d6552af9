import { vrex } from "../../../corvex-lib/corvex-vrex";
import { failuresOf, type RuleSet, ruleSetInterop } from "../../../corvex-lib/validation";
import type { Radio } from "../../../extensions/models/wireless/radio";

/** What a radio offers for one setting: what goes with its other settings, and what does not. */
export interface Choices<Value extends string | number = string> {
  compatible: Value[];
  incompatible: Value[];
}

type RuleName = "networkMode" | "channel" | "channelWidth" | "wirelessSecurity";

function sort<Value extends string | number>(
  radio: Radio,
  values: readonly Value[],
  rule: RuleName,
): Choices<Value> {
  const rules: RuleSet = ruleSetInterop[rule]("computeValue");
  const fits = (value: Value) => failuresOf(rules, value, "", radio.attributes).length === 0;
  return { compatible: values.filter(fits), incompatible: values.filter((value) => !fits(value)) };
}

/** The newest mode first. A mesh knows only its own mix. */
export function modesOf(radio: Radio, isMesh: boolean): Choices {
  const { compatible, incompatible } = sort(radio, radio.get("supportedModes"), "networkMode");
  const ownMix = isMesh ? radio.get("defaultMixedMode") : undefined;
  return { compatible: ownMix ? [ownMix] : compatible.reverse(), incompatible };
}

export const securityTypesOf = (radio: Radio): Choices =>
  sort(radio, radio.get("supportedSecurityTypes"), "wirelessSecurity");

export const widthsOf = (radio: Radio): Choices => sort(radio, radio.getChannelWidths(), "channelWidth");

/** Routers that list the channels of each width have said all; for others the rules decide. */
export function channelsOf(radio: Radio): Choices<number> {
  const offered = channelsOfWidth(radio, radio.get("settings.channelWidth"));
  if (!vrex.isServiceSupported("/wirelessap/WirelessAP4")) {
    const { incompatible } = sort(radio, allChannels(radio), "channel");
    return { compatible: offered.filter((channel) => !incompatible.includes(channel)), incompatible };
  }
  const listed = radio.get("supportedChannelsForChannelWidths") ?? [];
  const all = new Set(listed.flatMap(({ channels }) => channels));
  return { compatible: offered, incompatible: [...all].filter((channel) => !offered.includes(channel)) };
}

const numbers = (channels: readonly string[]): number[] => channels.map(Number);

const allChannels = (radio: Radio): number[] => [
  ...new Set([...numbers(radio.get("supportedChannels")), ...numbers(radio.get("supportedWideChannels"))]),
];

function channelsOfWidth(radio: Radio, width = "Auto"): number[] {
  const listed = radio
    .get("supportedChannelsForChannelWidths")
    ?.find(({ channelWidth }) => channelWidth === width);
  if (listed) return listed.channels;
  if (width === "Auto") return allChannels(radio);
  if (width === "Wide") return numbers(radio.get("supportedWideChannels"));
  if (width === "Wide80" || width === "Standard") return numbers(radio.get("supportedChannels"));
  console.warn("no channels are known for the width", width);
  return [];
}
