/*
 * Holds the texts of the channel finder for its outcome, its failures and its progress. No changed
 * node gives `sameResult`, one gives `oneResult`, and two or more give `overOneResult`.
 */
import { text } from "../../../runtime/text/translate";

/** What the channel finder reports, by the number of nodes that it changed */
export const results = {
  sameResult: {
    text: text("Your channels are already in the best configuration possible. No changes were made."),
    subText: "",
  },
  oneResult: {
    text: text("We improved your Wi-Fi speed and bandwidth in one area."),
    subText: text("We optimized this node:"),
  },
  overOneResult: {
    text: text("We optimized your Wi-Fi channels to improve your Wi-Fi speed and bandwidth."),
    subText: text("We optimized these nodes:"),
  },
};

/**
 * Neither is an outcome: `isRunning` means another scan is under way, `issue` that this one
 * failed.
 */
export const errors = {
  isRunning: text("Channel finder is already running. Please try again later."),
  issue: text("We ran into a problem running channel finder. Please try it again."),
};

export const progress = {
  headingTitle: text("Scanning Channels"),
  defaultText: text("This may take a few minutes."),
  running: text("We are evaluating the channels."),
  moreTime: text("We need a little more time."),
};
