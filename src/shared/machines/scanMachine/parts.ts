import { isArdentMesh } from "../../../corvex-lib/corvex-util/nodes";
import { bluetoothLe } from "../../../plugins/bluetooth-le";
import { globalEvent } from "../../../runtime/globalEvent";
import type { Parts } from "../../../runtime/machine";
import { sleep } from "../../../runtime/sleep";
import { Failure } from "../../../vrex-js/failure";
import { countChildren } from "../../bluetooth/foundNodes";
import { closeBluetoothConnection, send } from "../bluetoothSendMachine";
import type { SetupContext, SetupDevice } from "../setup/context";
import { splunkMachineLogging } from "../splunkMachineLogging";
import { listenForNodes } from "./listen";
import type { Event } from "./table";

/** Milliseconds that nodes need after `BTSelfDisconnect` until they take a connection again */
const recovery = 35_000;
const admin = { auth: "admin" } as const;

/** The nodes of the latest scan */
let potential: SetupDevice[] = [];

const isBluetoothOn = () => bluetoothLe.isEnabled().catch(() => true);

async function scan(context: SetupContext): Promise<Event> {
  // A node that still holds a link to the phone can't be heard.
  await closeBluetoothConnection();
  potential = await listenForNodes(context.isChild === true);
  const newest = potential.at(-1);
  if (!newest) return "NOTFOUND";
  context.device = newest;
  context.forceNoAutoOnboarding = potential.some(({ isCompanyMorvane }) => isCompanyMorvane);
  context.childCount = potential.length - (context.doQuickScan ? 0 : 1);
  if (context.doQuickScan) return "FINISHED";

  const [wired, ...alsoWired] = potential.filter(({ wanStatus }) => wanStatus === 1);
  if (alsoWired.length > 0 && !context.isChild) return "TOOMANYCABLES";
  if (wired) {
    const children = potential.filter((node) => node !== wired);
    Object.assign(context, { device: wired, parent: wired, children });
    // New children may have cables too. The join of one begins, though it does not stand in `children`.
    if (context.isChild) globalEvent.emit("FOUNDCHILD");
    await send(wired, "/nodes/setup/GetVersionInfo", admin).catch(logFailure);
    await send(wired, "/nodes/setup/GetSerialNumber", admin).catch(logFailure);
    return "FINISHED";
  }
  for (const node of potential) await askNode(context, node).catch(logFailure);
  await sleep(recovery);
  return "NEXT";
}

const logFailure = (failure: unknown) => console.warn("A request to a new node failed:", failure);

/** The answers land on the node's record. */
async function askNode(context: SetupContext, node: SetupDevice): Promise<void> {
  if (!context.isChild) {
    await send(node, "/nodes/setup/GetInternetConnectionStatus", admin);
    await send(node, "/nodes/setup/GetWANDetectionStatus", admin);
  }
  await send(node, "/nodes/setup/GetMACAddress", admin);
  await send(node, "/nodes/setup/GetVersionInfo", admin);
  await send(node, "/nodes/setup/GetSerialNumber", admin);
  await send(node, "/nodes/bluetooth/BTSelfDisconnect", { payload: { duration: 5 } });
  const failure = await closeBluetoothConnection();
  if (failure) context.error = failure;
}

/** The one node that got furthest towards the internet; else all that have a cable, or did not say. */
function possibleParents(): SetupDevice[] {
  const alone = ["InternetConnected", "NoInternetConnection", "NoWANConnection"]
    .map((status) => potential.filter(({ connectionStatus }) => connectionStatus === status))
    .find((nodes) => nodes.length === 1);
  return alone ?? potential.filter(({ connectionStatus }) => connectionStatus !== "NoPortConnected");
}

function takeChildren(context: SetupContext, nodes: SetupDevice[]): void {
  const children = nodes.filter(({ macAddress }) => macAddress !== context.parent?.macAddress);
  Object.assign(context, { children, unsupportedChildren: [], erroredChildren: [] });
  countChildren(context);
}

export const parts = {
  actions: {
    logStart: (context) => splunkMachineLogging.logScan(context, { sendResult: "START" }),
    logNotFound: (context) => splunkMachineLogging.logScan(context, { sendResult: "NOT FOUND" }),
    sendOutcome: (_context, outcome: Event, machine) => machine.send(outcome),

    selectParent(context, _data, machine) {
      const [parent, ...others] = possibleParents();
      if (!parent) return machine.send("NOCABLES");
      if (others.length > 0) return machine.send("TOOMANYCABLES");
      for (const node of potential) node.isChild = node !== parent;
      parent.isArdentMesh = isArdentMesh(parent.modelNumber);
      Object.assign(context, { device: parent, parent });
      takeChildren(context, potential);
      machine.send("NEXT");
    },
    selectChildren(context, _data, machine) {
      takeChildren(context, potential);
      machine.send("NEXT");
    },
  },
  requests: {
    scan: async (context) => {
      const wasOn = await isBluetoothOn();
      const outcome = await scan(context);
      // The nodes could not answer any more, so the outcome says nothing about them.
      if (wasOn && !(await isBluetoothOn()))
        throw new Failure("lost", { error: "Bluetooth was switched off" });
      return outcome;
    },
  },
} satisfies Parts<SetupContext, Event>;
