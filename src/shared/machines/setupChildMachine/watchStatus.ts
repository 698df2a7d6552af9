import { vrex } from "../../../corvex-lib/corvex-vrex";
import type { SlaveSetupStatus } from "../../../corvex-lib/corvex-vrex/actions/nodes/plyvo";
import { sleep } from "../../../runtime/sleep";
import { Failure, isFailure } from "../../../vrex-js/failure";
import { send } from "../bluetoothSendMachine";
import type { SetupContext } from "../setup/context";
import { splunkMachineLogging } from "../splunkMachineLogging";
import { isPassing } from "../vrexBluetoothHelper";

const action = "/nodes/plyvo/GetSlaveSetupStatus";

/** Milliseconds between two reads, and that the backhaul phase is given */
const wait = { poll: 5000, backhaul: 30_000, backhaulThroughParent: 60_000 };
/** Three minutes without news. Reads are counted, because a phone that was asleep has not watched. */
const mostSameReads = 36;
/** In a row, from the parent. A phone without a network has a minute to find its way back. */
const mostLostReads = 8;

type Listener = (
  state: SlaveSetupStatus["slaveSetupState"],
  progress: SlaveSetupStatus["slaveSetupProgress"],
) => void;

/** Follows a node's join, and resolves when it has joined. */
export async function watchStatus(context: SetupContext, onStatus: Listener): Promise<void> {
  const log = (sendResult: string) => splunkMachineLogging.logChildConnectionCheck(context, { sendResult });
  log("START");
  try {
    await poll(context, onStatus);
  } catch (failure) {
    log("ERROR");
    throw failure;
  }
  log("FINISH");
}

async function poll({ device, isEnabled, commType }: SetupContext, onStatus: Listener): Promise<void> {
  let asksNode = isEnabled;
  const read = () =>
    asksNode ? send(device, action) : vrex.send(action, { deviceID: device.deviceID ?? "" });
  let last = "";
  let lostReads = 0;
  for (let reads = 0; reads < mostSameReads; reads++) {
    const answer = await read().catch((failure: unknown) => {
      const isLost = isFailure(failure) && failure.kind === "lost";
      // The phone may have been carried away. The parent knows how the join goes, too.
      if (asksNode && isLost) asksNode = false;
      else if (isLost ? ++lostReads >= mostLostReads : !isPassing(failure)) throw failure;
    });
    if (answer) {
      lostReads = 0;
      const { slaveSetupState: state, slaveSetupProgress: progress, slaveSetupLastError } = answer.output;
      const status = `${state} ${progress}`;
      onStatus(state, progress);
      if (progress === "Failed") throw new Failure("refused", { error: slaveSetupLastError ?? status });
      if (status === "BackhaulPerformance Success") return;
      if (status === "ConnectivityOptimization Success") {
        // The status cannot be read during the last phase, so the node is given its time unwatched.
        onStatus("BackhaulPerformance", "Running");
        return sleep(commType ? wait.backhaulThroughParent : wait.backhaul);
      }
      if (status !== last) reads = 0;
      last = status;
    }
    await sleep(wait.poll);
  }
  throw new Failure("lost", { error: "timeout" });
}
