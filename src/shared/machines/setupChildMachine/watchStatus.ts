import { vrex } from "../../../corvex-lib/corvex-vrex";
import type { SlaveSetupStatus } from "../../../corvex-lib/corvex-vrex/actions/nodes/plyvo";
import { sleep } from "../../../runtime/sleep";
import { Failure } from "../../../vrex-js/failure";
import { send } from "../bluetoothSendMachine";
import type { SetupContext } from "../setup/context";
import { splunkMachineLogging } from "../splunkMachineLogging";

const action = "/nodes/plyvo/GetSlaveSetupStatus";

/** Milliseconds between two reads, for which a status may stay the same, and that the backhaul phase is given */
const wait = { poll: 5000, hang: 180_000, backhaul: 30_000, backhaulThroughParent: 60_000 };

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
  const read = () =>
    isEnabled ? send(device, action) : vrex.send(action, { deviceID: device.deviceID ?? "" });
  let last = { status: "", since: 0 };
  for (;;) {
    const {
      slaveSetupState: state,
      slaveSetupProgress: progress,
      slaveSetupLastError,
    } = (await read()).output;
    const status = `${state} ${progress}`;
    onStatus(state, progress);
    if (progress === "Failed") throw new Failure("refused", { error: slaveSetupLastError ?? status });
    if (status === "BackhaulPerformance Success") return;
    if (status === "ConnectivityOptimization Success") {
      // The status cannot be read during the last phase, so the node is given its time unwatched.
      onStatus("BackhaulPerformance", "Running");
      return sleep(commType ? wait.backhaulThroughParent : wait.backhaul);
    }
    if (status !== last.status) last = { status, since: Date.now() };
    else if (Date.now() - last.since >= wait.hang) throw new Failure("lost", { error: "timeout" });
    await sleep(wait.poll);
  }
}
