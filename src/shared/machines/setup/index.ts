import type { Emitter } from "../../../runtime/emitter";
import { globalEvent } from "../../../runtime/globalEvent";
import type { MachineTransition } from "../../../runtime/machine";
import { setupMachine } from "../setupMachine";
import { subMachine } from "../subMachine";
import type { SetupContext } from "./context";
import { parts } from "./parts";
import { reportLocalRouter } from "./reach";
import type { SetupHandle } from "./run";
import { saveSetup } from "./saved";
import { table } from "./table";
import { views } from "./views";

const waitingForBluetooth = ["howToEnableBluetooth", "turnOnBluetooth", "askForBluetooth"];

export function startSetupMachine(): SetupHandle {
  const { context, event } = setupMachine;
  const machine = subMachine(table, { ...parts, context, event: event as unknown as Emitter }, views);

  event.on("setRouterPassword", (adminPassword) => machine.send("setRouterPassword", adminPassword));
  globalEvent.on("EXITSETUP", () => machine.send("EXITSETUP"));
  globalEvent.on(
    "setupTransition",
    (transition) => machine.currentState !== "idle" && follow(context, transition),
  );
  globalEvent.on("setupNetworkChange", () => machine.currentState !== "idle" && reportLocalRouter(context));
  let looks: ReturnType<typeof setInterval> | undefined;
  machine.follow(({ currentState }) => {
    clearInterval(looks);
    if (waitingForBluetooth.includes(currentState)) looks = setInterval(lookForBluetooth, 1000, machine);
  });
  return machine;
}

/** The user may switch it on in a panel over the app, which then hears of no return from the phone's settings. */
async function lookForBluetooth({ context, send }: SetupHandle): Promise<void> {
  const bluetooth = await parts.requests.readBluetooth().catch(() => undefined);
  if (bluetooth && parts.guards.isBluetoothUsable(context, bluetooth)) send("DONE");
}

/** Hears every machine of setup. */
function follow(context: SetupContext, { id, currentState, service, context: own }: MachineTransition): void {
  // No screen asks the user about a node that the parent has found.
  if (id === "vrexScanMachine" && currentState === "confirmDevice") service.send("CONFIRM");
  // From here on the node joins by itself, so a resumed setup only has to watch it.
  if (id === "setupChildMachine" && currentState === "monitorSetupStatus") {
    Object.assign(context, { resumePoint: "MONITOR", device: (own as SetupContext).device });
  }
  saveSetup(context);
}
