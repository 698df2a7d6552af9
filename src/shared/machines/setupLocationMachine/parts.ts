/*
 * Holds the actions, guards and requests with which the location machine finds a node in the
 * device list and names it. `getDevices` puts the node into `managedDevice`, and `store` needs it
 * there, so no name can be saved before the list was read. The text to save travels in
 * `device.deviceLocation`, whether it was chosen on a screen or by `autosetLocation`. `retries`
 * counts the waits for nodes that are not listed yet.
 */
import { vrex } from "../../../corvex-lib/corvex-vrex";
import { type Device, deviceManager } from "../../../corvex-lib/device-manager";
import { checkedWrite } from "../../../extensions/saving/checkedWrite";
import type { Parts } from "../../../runtime/machine";
import { sleep } from "../../../runtime/sleep";
import { withoutIsolates } from "../../../runtime/text/isolates";
import { t } from "../../../runtime/text/translate";
import type { SetupContext } from "../setup/context";
import { isPassing } from "../vrexBluetoothHelper";

export type LocationEvent = "START" | "SAVE" | "CUSTOM" | "BACK";

/**
 * Each wait for missing children lasts 20 seconds in the table, so 12 of them come to four
 * minutes. After that the children that did arrive are named.
 */
const mostWaits = 12;

const isAutoOnboarding = (context: SetupContext) =>
  Boolean(context.supportsAutoOnboard && !context.forceNoAutoOnboarding);
const childName = (number: number) => withoutIsolates(t("Child node {0}", [number]));

function managed({ managedDevice }: SetupContext): Device {
  if (!managedDevice) throw new Error("the node is not in the device list");
  return managedDevice;
}

/** A node that has just joined keeps the router busy, and a refused list must not cost it its name. */
async function readDevices(tries = 3): Promise<void> {
  try {
    await deviceManager.getDevices(true);
  } catch (failure) {
    // Three tries in all, three seconds apart. A failure that is not a passing one is thrown at
    // once.
    if (tries <= 1 || !isPassing(failure)) throw failure;
    await sleep(3000);
    await readDevices(tries - 1);
  }
}

/** Stores the chosen text in one field of the node's record. */
function store(context: SetupContext, field: "deviceName" | "deviceLocation"): Promise<void> {
  const node = managed(context);
  // Both fields take the same text, so name and location stay equal.
  const text = context.device.deviceLocation ?? "";
  return checkedWrite({
    save: () => (field === "deviceName" ? node.setUserDefinedName(text) : node.setUserDefinedLocation(text)),
    async readBack() {
      // Without this the read back could be answered from the cache and would prove nothing about
      // the save.
      vrex.cache.clear("/devicelist/GetDevices");
      await deviceManager.getDevices(true);
      return deviceManager.nodes
        .getAll()
        .some((one) => one.deviceID === node.deviceID && one[field] === text);
    },
  });
}

export const parts = {
  actions: {
    markUnreachable: ({ device }) => {
      console.log("setupLocationMachine: NO MANAGED DEVICE FOUND");
      device.didFailToReconnect = true;
    },
    autosetLocation: ({ device, isChild }) => {
      // The router is in the list too, hence the 1 taken off: three nodes make this one "Child
      // node 2". With no other node listed, even a child gets the router's name.
      const count = deviceManager.nodes.getAll().length - 1;
      device.deviceLocation = (device.isChild || isChild) && count > 0 ? childName(count) : t("Router");
    },
    keepError: (context, error: unknown) => {
      context.error = error;
    },
    countWait: (context) => {
      context.retries += 1;
    },
  },

  guards: {
    /** Some parents need half a minute. */
    mayBeListedLate: ({ retries }) => retries < 10,
    isUnlisted: (context) => !context.managedDevice && !isAutoOnboarding(context),
    supportsAutoOnboardAndIsChild: (context) => isAutoOnboarding(context) && context.isChild === true,
    // With one child from before and two new ones, the wait goes on until three are listed.
    areChildrenMissing: ({ children, existingChildren = [], retries }) =>
      retries < mostWaits &&
      deviceManager.nodes.getSlaves().length < existingChildren.length + children.length,
  },

  requests: {
    getDevices: async (context) => {
      vrex.cache.clear("/devicelist/GetDevices");
      vrex.cache.clear("/nodes/networkconnections/GetNodesWirelessNetworkConnections");
      deviceManager.reset();
      await readDevices();
      const { deviceID } = context.device;
      // A child without an ID stays unset here, so it is not mistaken for the router and the table
      // can wait for it.
      if (deviceID) context.managedDevice = deviceManager.getDeviceByID(deviceID);
      else if (!context.isChild) context.managedDevice = deviceManager.getCurrentAuthorityDevice();
    },
    saveName: (context) => store(context, "deviceName"),
    saveLocation: (context) => store(context, "deviceLocation"),

    nameOnboardedChildren: async () => {
      const nodes = deviceManager.nodes.getSlaves();
      // Numbers go on from the children already named: with two of them, the next one becomes
      // "Child node 3".
      let count = nodes.filter(({ deviceLocation }) => /child/i.test(deviceLocation ?? "")).length;
      for (const node of nodes.filter(({ deviceLocation }) => !deviceLocation)) {
        const name = childName(++count);
        try {
          await node.setUserDefinedName(name);
          await node.setUserDefinedLocation(name);
        } catch (error) {
          // One node that refuses its name must not keep the others from getting theirs. Its
          // number stays used up.
          console.warn("a child node was not named", error);
        }
      }
    },
  },
} satisfies Parts<SetupContext, LocationEvent>;
