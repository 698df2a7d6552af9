import { vrex } from "../../corvex-lib/corvex-vrex";
import { externalStorage, getNodesPartitions, getPartitions } from "../../extensions/models/externalStorage";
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
  drive: StorageDevice;
  retries: number;
  isSending: boolean;
}

type State = "idle" | "send" | "poll" | "retryPoll" | "finish" | "error" | "missing" | "reread";
type Event = "SEND" | "DISMISS" | "LISTED";
export type EjectMachine = MachineHandle<Context, Event>;

const maxRetries = 6;

/** The list says nothing about the drives of a node that has dropped out of it: they may still be mounted. */
function isNodeUnlisted({ deviceID }: StorageDevice): boolean {
  return deviceID !== undefined && !getNodesPartitions.find((node) => node.get("deviceID") === deviceID);
}

const isListed = ({ deviceID, deviceName }: StorageDevice): boolean =>
  getPartitions().drives.some(
    (drive) =>
      drive.deviceID === deviceID &&
      (drive.deviceName === deviceName ||
        drive.partitions.some(({ storageDeviceName }) => storageDeviceName === deviceName)),
  );

const parts = {
  actions: {
    count: (context) => void context.retries++,
    announce: () => globalEvent.emit("showEjectHerald"),
  },
  guards: {
    isUnknownDevice: (_, error) => failureOf(error).result === "ErrorUnknownStorageDevice",
    isLost: (_, error) => failureOf(error).kind === "lost",
    isGone: ({ router, drive }) =>
      router === currentRouter() && getPartitions().isRead && !isNodeUnlisted(drive) && !isListed(drive),
  },
  requests: {
    remove: ({ drive: { deviceID, deviceName: storageDeviceName } }) =>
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
      failed: [
        { target: "missing", guard: "isUnknownDevice" },
        // A request whose answer was lost may have taken effect: the list will tell.
        { target: "poll", guard: "isLost" },
        { target: "error" },
      ],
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
    error: {
      set: { isSending: false },
      on: {
        SEND: { target: "send" },
        DISMISS: { target: "idle" },
        // The next drive on this port must not inherit the message.
        LISTED: { target: "idle", guard: "isGone" },
      },
    },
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

/** Drives whose node has left the list in the middle of an eject. They are shown until its outcome has been seen. */
export const strandedDrives = (): StorageDevice[] =>
  [...machines.values()]
    .filter(({ context, currentState }) => context.router === currentRouter() && currentState !== "idle")
    .map(({ context }) => context.drive)
    .filter(isNodeUnlisted);

/** Has the router unmount the drive, and polls until it has left the list. Ignored while that is under way. */
export function eject(drive: StorageDevice): void {
  const machine = ejectMachineOf(drive) ?? startMachine(drive);
  machine.context.drive = drive;
  machine.send("SEND");
}

function startMachine(drive: StorageDevice): EjectMachine {
  const context: Context = { router: currentRouter(), drive, retries: 0, isSending: false };
  const machine: EjectMachine = machineHandle(table, { ...parts, context });
  machine.follow(({ currentState }) => {
    console.log("EJECT Machine output:", drive.deviceName, currentState);
    globalEvent.emit("externalStorage:sync");
  });
  externalStorage.on("complete", () => machine.can("LISTED") && machine.send("LISTED"));
  machines.set(keyOf(drive), machine);
  return machine;
}
