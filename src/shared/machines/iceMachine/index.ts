import { secretName } from "../../../corvex-lib/corvex-vrex/secrets";
import type { Emitter } from "../../../runtime/emitter";
import { globalEvent } from "../../../runtime/globalEvent";
import { type MachineHandle, type MachineTransition, machineHandle } from "../../../runtime/machine";
import type { Sandbox } from "../../../runtime/sandbox";
import { local } from "../../../runtime/store";
import { showIceMachine } from "../../viewManagers/iceMachineViewManager";
import { createActions } from "./actions";
import { type Device, freshContext, type IceMachineContext, type IceMachineEvent } from "./context";
import { followFlags } from "./flags";
import { guards } from "./guards";
import { lastSeenRouter } from "./lastSeen";
import { createRequests } from "./requests";
import { table } from "./table";

export type { IceMachineContext } from "./context";

declare module "../../../runtime/globalEvent" {
  interface GlobalEvents {
    /** The internet-connection machine rests in a state: after every event that it gets. */
    iceMachineConnectivity: [MachineTransition<IceMachineContext, IceMachineEvent>];
  }
}

/** Finds out whether the router or the internet is gone, and helps. */
export interface IceMachine {
  /** The live record: a field written through it is seen by the machine's next guard. */
  readonly context: IceMachineContext;
  /** Tells `finished`, with the context, when a check has found nothing to say. */
  readonly event: Emitter;
  readonly service: MachineHandle<IceMachineContext, IceMachineEvent>;
  /** Opens the offline screens for a network of the account. The sign-in stays with the network that it has. */
  troubleshoot(networkId: string, device: Device): void;
}

/** Names its announcements, and the place where the router's record is stored. */
const eventKey = "iceMachineConnectivity";

/** The machine that watches over the signed-in user. It lives as long as the app. */
export function createIceMachine(
  sandbox: Sandbox,
  known: Pick<IceMachineContext, "device" | "credentials">,
): IceMachine {
  followFlags();
  showIceMachine(sandbox);
  // One that still loads would open when the loss is over.
  globalEvent.emit("preload", "vantrel_connectivity");
  const context: IceMachineContext = { ...freshContext, ...known };
  const stored = lastSeenRouter();
  // The account may have another home by now.
  if (stored && [undefined, known.credentials.serialNumber].includes(stored.serialNumber)) {
    context.device = stored;
    console.log("ICEMACHINE LOADING DEVICE FROM LOCALSTORAGE", stored);
  }
  console.log("ICEMACHINE CREATING MACHINE:", eventKey);

  const [actions, requests] = [createActions(sandbox), createRequests(sandbox)];
  const service = machineHandle(table, { context, actions, guards, requests });
  service.follow((transition) => {
    console.log("ICEMACHINE CHANGING STATE: ", transition.currentState);
    globalEvent.emit(eventKey, transition);
    // What a logout has removed must not come back.
    if (!sandbox.connectivity.isLoggingOut) store(context.otherNetwork?.ownDevice ?? context.device);
  });

  function troubleshoot(networkId: string, device: Device): void {
    // A check under way would drop the event.
    if (service.currentState !== "idle") service.send("PAUSE");
    if (networkId !== context.credentials.networkId)
      context.otherNetwork = { networkId, ownDevice: context.device };
    context.device = device;
    service.send("FORCETROUBLESHOOTING");
  }

  return { context, event: service.event, service, troubleshoot };
}

function store(device: Device): void {
  if (Object.keys(device).length === 0) return;
  const withoutSecrets = (name: string, value: unknown) => (secretName.test(name) ? undefined : value);
  local.set(eventKey, JSON.stringify(device, withoutSecrets));
}
