import type { Band } from "../corvex-vrex/actions/wirelessap";

export interface ChannelData {
  /** Gigahertz, at the middle of the channel */
  frequency: number;
  /** Shared with radars: a router that hears one has to leave the channel. */
  dfs: boolean;
}

/** Each band counts its channels in steps of 5 MHz from a frequency of its own. */
const starts: Readonly<Record<Band, number>> = { "2.4GHz": 2407, "5GHz": 5000, "6GHz": 5950 };

export function lookupChannelDataByChannel(channel: number, band: Band): ChannelData {
  // The last channel of the lowest band stands apart.
  const megahertz = band === "2.4GHz" && channel === 14 ? 2484 : starts[band] + 5 * channel;
  return { frequency: megahertz / 1000, dfs: band === "5GHz" && channel >= 52 && channel <= 144 };
}
