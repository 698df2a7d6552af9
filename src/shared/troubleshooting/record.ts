import { session } from "../../runtime/store";

/** What the user has checked in this run of the slow-internet wizard. The speed check and the channel finder write it. */
export const recordKeys = {
  speedTest: "troubleshooting_isSpeedTestChecked",
  channelFinder: "troubleshooting_isChannelOptimized",
  channels: "troubleshooting_channelOptimized_channels",
} as const;

type Tool = "speedTest" | "channelFinder";

export const isChecked = (tool: Tool): boolean => session.get(recordKeys[tool]) === "true";

export const markChecked = (tool: Tool): void => session.set(recordKeys[tool], "true");

export function resetRecord(): void {
  session.set(recordKeys.speedTest, "false");
  session.set(recordKeys.channelFinder, "false");
  session.remove(recordKeys.channels);
}
