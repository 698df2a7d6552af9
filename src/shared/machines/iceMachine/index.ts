import { secretName } from "../../../corvex-lib/corvex-vrex/secrets";
import type { CreateIceMachine, IceMachine } from "../../../extensions/connectivity/contract";
import { globalEvent } from "../../../runtime/globalEvent";
import { type MachineTransition, machineHandle } from "../../../runtime/machine";
import { local } from "../../../runtime/store";
import { showIceMachine } from "../../viewManagers/iceMachineViewManager";
import { createActions } from "./actions";
import { type Device, freshContext, type IceMachineContext } from "./context";
import { followFlags } from "./flags";
import { guards } from "./guards";
import { requests } from "./requests";
import { table } from "./table";

export type { IceMachineContext } from "./context";

declare module "../../../runtime/globalEvent" {
  interface GlobalEvents {
    /** The internet-connection machine rests in a state: after every event that it gets. */
    iceMachineConnectivity: [MachineTransition<IceMachineContext>];
  }
}

/** The machine that watches over the signed-in user. It lives as long as the app. */
export const createIceMachine: CreateIceMachine = (sandbox, options) => {
  followFlags();
  showIceMachine(sandbox);
  // One that still loads would open when the loss is over.
  globalEvent.emit("preload", "vantrel_connectivity");
  const context: IceMachineContext = { ...freshContext, ...options };
  const stored = local.read<Device>(options.eventKey);
  if (stored && Object.keys(stored).length > 0) {
    context.device = stored;
    console.log("ICEMACHINE LOADING DEVICE FROM LOCALSTORAGE", stored);
  }
  console.log("ICEMACHINE CREATING MACHINE:", options.eventKey);

  const service = machineHandle(table, { context, actions: createActions(sandbox), guards, requests });
  service.follow((transition) => {
    console.log("ICEMACHINE CHANGING STATE: ", transition.currentState);
    globalEvent.emit(options.eventKey, transition);
    // What a logout has removed must not come back.
    if (!sandbox.connectivity.isLoggingOut) store(options.eventKey, context.device);
  });
  return { context, event: service.event as unknown as IceMachine["event"], service };
};

function store(key: string, device: Device): void {
  if (Object.keys(device).length === 0) return;
  local.set(
    key,
    JSON.stringify(device, (name, value) => (secretName.test(name) ? undefined : value)),
  );
}
