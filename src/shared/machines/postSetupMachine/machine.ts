/*
 * Waits after a setup until the device list contains the new children, or until the grace period
 * ends. START loads the stored record into the context; without children, for another home or past
 * the deadline the machine goes straight to `finish`. Otherwise it watches the list, and each sync
 * sends CHECK, which drops the children that have arrived. All ways lead through `finish`, which
 * removes the record, and back to `idle`. The context is changed in place, since
 * `postSetupMachine` hands the same object to its readers.
 */
import { vrex } from "../../../corvex-lib/corvex-vrex";
import { deviceManager } from "../../../corvex-lib/device-manager";
import { devicelist } from "../../../extensions/models/devicelist";
import { isFormEdited } from "../../../extensions/models/devicelist/polling";
import { globalEvent } from "../../../runtime/globalEvent";
import { machineHandle, type Parts, type TableOf } from "../../../runtime/machine";
import { local } from "../../../runtime/store";
import { setupKeys } from "../setup/keys";
import type { PostSetupContext } from ".";
import { readWaitingChildren, type WaitingChild } from "./record";

type State = "idle" | "load" | "alertPostSetup" | "finish";
type Event = "START" | "CHECK" | "EXPIRED";

/**
 * Ten minutes, counted from the `finishedAt` of the record, so restarting the app does not prolong
 * the wait.
 */
const gracePeriod = 600_000;
/** The device list's own polling is too slow for somebody who waits. */
const pollPause = 15_000;

/**
 * The ID is tried only when the lookup by MAC address gives null or undefined.
 */
const isListed = ({ macAddress = "", deviceID }: WaitingChild): boolean =>
  Boolean(deviceManager.getDeviceByMACAddress(macAddress) ?? deviceManager.getDeviceByID(deviceID));

/**
 * Replaced by each `watchDeviceList`; does nothing until then.
 */
let stopWatching = () => {};

const parts = {
  actions: {
    announceStart: () => {
      globalEvent.emit("postSetupStarted");
      globalEvent.emit("postSetupWaitingForChildren");
      globalEvent.emit("heralds:postSetupStart");
    },
    watchDeviceList: ({ deadline }, _, machine) => {
      const unsubscribe = devicelist.deviceCollection.on("collectionSync", () => machine.send("CHECK"));
      // Skips a round while a form is being edited.
      const poll = setInterval(() => isFormEdited() || devicelist.refreshDevicelist(), pollPause);
      // For a setup that ended nine minutes ago this leaves 600,000 - 540,000 = 60,000 ms.
      const limit = setTimeout(() => machine.send("EXPIRED"), deadline - Date.now());
      stopWatching = () => {
        unsubscribe();
        clearInterval(poll);
        clearTimeout(limit);
      };
      // The children may be listed already, so this does not wait for a sync. It comes last
      // because CHECK can end the state, and the exit needs the new `stopWatching`.
      machine.send("CHECK");
    },
    // The arrow reads the variable when called; passing the function itself would fix the empty
    // one from above.
    stopWatching: () => stopWatching(),
    dropListedChildren: (context) => {
      context.waitingChildren = context.waitingChildren.filter((child) => !isListed(child));
      globalEvent.emit("postSetupWaitingForChildren");
    },
    forgetChildren: (context) => {
      context.waitingChildren = [];
      context.expectedRouterCount = undefined;
    },
    announceArrival: () => globalEvent.emit("heralds:postSetupFinish"),
    clearHerald: () => globalEvent.emit("heralds:clear"),
    finish: () => {
      local.remove(setupKeys.postSetup);
      globalEvent.emit("postSetupFinished");
    },
  },

  guards: {
    hasNoChildren: ({ waitingChildren }) => waitingChildren.length === 0,
    // An unknown serial number on either side counts as the same home. CHECK asks again, as the
    // router's may become known only later.
    isOtherHome: ({ serialNumber }) => {
      const present = vrex.cache.deviceInfo?.serialNumber;
      return Boolean(serialNumber && present && serialNumber !== present);
    },
    isTooLate: ({ deadline }) => Date.now() >= deadline,
    areAllListed: ({ waitingChildren }) => waitingChildren.every(isListed),
    isAnyListed: ({ waitingChildren }) => waitingChildren.some(isListed),
  },

  requests: {
    load: async (context) => {
      const {
        waitingChildren = [],
        expectedRouterCount,
        finishedAt = 0,
        serialNumber,
      } = readWaitingChildren() ?? {};
      context.waitingChildren = waitingChildren.map((child) => ({
        ...child,
        isWaiting: true,
        onboardingStatus: "Onboarded",
      }));
      // Without a record `finishedAt` is 0, but `hasNoChildren` is tested before the deadline, so
      // this does not count as expired.
      Object.assign(context, { expectedRouterCount, serialNumber, deadline: finishedAt + gracePeriod });
    },
  },
} satisfies Parts<PostSetupContext, Event>;

/**
 * Children still unlisted stay in the context, since `finish` drops only the listed ones.
 */
const expired = { target: "finish", set: { hasGracePeriodExpired: true } } as const;

const table: TableOf<PostSetupContext, State, Event, typeof parts> = {
  id: "postSetupMachine",
  initial: "idle",
  states: {
    idle: { on: { START: { target: "load" } } },
    load: {
      request: "load",
      done: [
        { guard: "hasNoChildren", target: "finish" },
        { guard: "isOtherHome", target: "finish", actions: ["forgetChildren"] },
        { ...expired, guard: "isTooLate" },
        { target: "alertPostSetup" },
      ],
    },
    alertPostSetup: {
      entry: ["announceStart", "watchDeviceList"],
      exit: ["stopWatching"],
      on: {
        CHECK: [
          { guard: "isOtherHome", target: "finish", actions: ["forgetChildren", "clearHerald"] },
          { guard: "areAllListed", target: "finish", actions: ["announceArrival"] },
          { guard: "isAnyListed", actions: ["dropListedChildren"] },
        ],
        EXPIRED: { ...expired, actions: ["clearHerald"] },
      },
    },
    finish: { entry: ["dropListedChildren", "finish"], always: { target: "idle" } },
  },
};

export const startPostSetupMachine = (context: PostSetupContext) =>
  machineHandle(table, { ...parts, context });
