import { vrex } from "../../../corvex-lib/corvex-vrex";
import type { NodeChannels } from "../../../corvex-lib/corvex-vrex/actions/nodes/setup";
import { deviceManager } from "../../../corvex-lib/device-manager";
import { sleep } from "../../../runtime/sleep";
import { Failure } from "../../../vrex-js/failure";
import { readSelection } from "./channelUtil";

export type Notice = "starting" | "wireless-interruption";

const timePerNode = 60_000;
const readInterval = 5000;
const maxRunningAnswers = 30;
const longestSilence = 180_000;
/** A read with its repeats. What takes longer is a phone that was asleep, and has not asked. */
const longestRound = 60_000;

/** Milliseconds. The parent always counts. */
export const getChannelSelectionDurationEstimate = (): number =>
  timePerNode * (1 + deviceManager.nodes.getSlaves().filter(({ isOnline }) => isOnline).length);

/** Has the router choose new channels, and gives them. Rejects unless the router is seen to finish. */
export async function doAutoChannelSelection(
  existingChannelCount: number,
  notify: (notice: Notice) => void,
): Promise<NodeChannels[]> {
  await vrex.send(
    "/nodes/setup/StartAutoChannelSelection",
    {},
    {
      timeoutDelayWirelessCheck: getChannelSelectionDurationEstimate(),
      // The run outlasts this request, so the caller announces the interruption's start and end.
      uiInterruptionStarted: (sideEffects) => vrex.getOptions().connectToWiFiNetwork?.(sideEffects),
      uiInterruptionFinished: () => {},
    },
  );
  notify("starting");

  let runningAnswers = 0;
  let silence = 0;
  for (;;) {
    const askedAt = Date.now();
    const selection = await readSelection().catch(() => undefined);
    if (selection) {
      const { isRunning, selectedChannels = [] } = selection;
      runningAnswers++;
      // Some routers deny that they are scanning, but list only the nodes that are done. In the end one has gone.
      const awaitedNodes = runningAnswers < maxRunningAnswers ? existingChannelCount : 1;
      if (!isRunning && selectedChannels.length >= awaitedNodes) return selectedChannels;
      silence = 0;
    } else notify("wireless-interruption");
    if (runningAnswers >= maxRunningAnswers || silence >= longestSilence)
      throw new Failure("lost", { error: "The channel selection did not finish" });
    await sleep(readInterval);
    silence += Math.min(Date.now() - askedAt, longestRound);
  }
}
