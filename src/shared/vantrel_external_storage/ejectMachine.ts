import { vrex } from "../../corvex-lib/corvex-vrex";
import { getPartitions } from "../../extensions/models/externalStorage";
import type { StorageDevice } from "../../extensions/models/externalStorage/drives";
import { currentRouter } from "../../extensions/models/requests";
import { globalEvent } from "../../runtime/globalEvent";
import { type MachineHandle, machineHandle, type Parts, type TableOf } from "../../runtime/machine";
import { failureOf } from "../../vrex-js/failure";

declare module "../../runtime/globalEvent" {
  interface GlobalEvents {
    /** The list of drives or the state of an eject has changed. */
    "externalStorage:sync": [];
    /** An ejected drive has left the router's list. */
    showEjectHerald: [];
  }
}

interface Context {
  /** The serial number of the router that lists the drive */
  router: string;
  /** The node; absent on a single router */
  deviceID: string | undefined;
  storageDeviceName: string;
  retries: number;
  isSending: boolean;
}

type State = "idle" | "send" | "poll" | "retryPoll" | "finish" | "error" | "missing" | "reread";
type Event = "SEND" | "DISMISS";
export type EjectMachine = MachineHandle<Context, Event>;

const maxRetries = 6;

const parts = {
  actions: {
    count: (context) => void context.retries++,
    announce: () => globalEvent.emit("showEjectHerald"),
  },
  guards: {
    isUnknownDevice: (_, error) => failureOf(error).result === "ErrorUnknownStorageDevice",
    isGone: ({ router, deviceID, storageDeviceName }) =>
      router === currentRouter() &&
      getPartitions().isRead &&
      !getPartitions().drives.some(
        (drive) =>
          drive.deviceID === deviceID &&
          (drive.deviceName === storageDeviceName ||
            drive.partitions.some((partition) => partition.storageDeviceName === storageDeviceName)),
      ),
  },
  requests: {
    remove: ({ deviceID, storageDeviceName }) =>
      deviceID === undefined
        ? vrex.send("/storage/RemoveStorageDevice", { storageDeviceName })
        : vrex.send("/nodes/storage/RemoveStorageDevice", { deviceID, storageDeviceName }),
    read: () => getPartitions().reread(),
  },
} satisfies Parts<Context, Event>;

const table: TableOf<Context, State, Event, typeof parts> = {
  id: "eject",
  initial: "idle",
  states: {
    idle: { set: { isSending: false }, on: { SEND: { target: "send" } } },
    send: {
      set: { isSending: true, retries: 0 },
      request: "remove",
      done: { target: "poll" },
      failed: [{ target: "missing", guard: "isUnknownDevice" }, { target: "error" }],
    },
    poll: {
      request: "read",
      done: [{ target: "finish", guard: "isGone" }, { target: "retryPoll" }],
      failed: { target: "retryPoll" },
    },
    retryPoll: {
      always: { target: "error", when: { retries: maxRetries } },
      after: { 5000: { target: "poll", actions: ["count"] } },
    },
    finish: { entry: ["announce"], always: { target: "idle" } },
    error: { set: { isSending: false }, on: { SEND: { target: "send" }, DISMISS: { target: "idle" } } },
    // The drive was pulled out. Its entry stays for a while, with the message.
    missing: {
      set: { isSending: false },
      on: { DISMISS: { target: "reread" } },
      after: { 10000: { target: "reread" } },
    },
    reread: { request: "read", done: { target: "idle" }, failed: { target: "idle" } },
  },
};

/** They outlive the screens, so that a screen opened during an eject shows it. */
const machines = new Map<string, EjectMachine>();

/** Another drive on the same port may have another name. */
const keyOf = ({ machineID, deviceName }: StorageDevice) => `${currentRouter()} ${machineID} ${deviceName}`;

export const ejectMachineOf = (drive: StorageDevice): EjectMachine | undefined => machines.get(keyOf(drive));

/** Has the router unmount the drive, and polls until it has left the list. Ignored while that is under way. */
export function eject(drive: StorageDevice): void {
  (ejectMachineOf(drive) ?? startMachine(drive)).send("SEND");
}

function startMachine(drive: StorageDevice): EjectMachine {
  const { deviceID, deviceName: storageDeviceName } = drive;
  const context: Context = {
    router: currentRouter(),
    deviceID,
    storageDeviceName,
    retries: 0,
    isSending: false,
  };
  const machine: EjectMachine = machineHandle(table, { ...parts, context });
  machine.follow(({ currentState }) => {
    console.log("EJECT Machine output:", storageDeviceName, currentState);
    globalEvent.emit("externalStorage:sync");
  });
  machines.set(keyOf(drive), machine);
  return machine;
}
