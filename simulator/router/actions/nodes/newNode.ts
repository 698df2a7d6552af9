/*
 * Answers what setup asks a node about itself, and runs its cloud provisioning. Identity comes
 * from the router's own node and device entry. Provisioning is started by one call and finished by
 * a timer, with `isProvisioning` keeping a second run from starting in between.
 */
import type { DeviceEntry } from "../../../../src/corvex-lib/corvex-vrex/actions/devicelist";
import { newNodeOf } from "../../../nodes/newNodeOf";
import { type Family, Refusal } from "../../call";
import type { Router } from "../../router";

/**
 * The first node in the device list stands for the router itself; the cast relies on that list not
 * being empty.
 */
const ownEntry = ({ devices }: Router) => devices.nodes[0] as DeviceEntry;

/** What setup asks of a node that is fresh from its box. */
export const newNode: Family = {
  "/nodes/setup/GetMACAddress": (router) => ({
    macAddress: ownEntry(router).knownInterfaces[0]?.macAddress ?? "",
  }),
  "/nodes/setup/GetSerialNumber": ({ node }) => ({ serialNumber: node.serialNumber }),
  "/nodes/setup/GetVersionInfo": ({ node }) => ({ modelNumber: node.modelNumber, hardwareVersion: "1" }),
  "/nodes/smartmode/GetModeLimitation": (router) => ({
    modeLimitation: newNodeOf(router)?.modeLimitation ?? 0,
  }),

  /** With a MAC address the parent is asked about the node that its radio is connected to. */
  "/nodes/setup/GetDeviceID": (router, { macAddress }) => {
    // Without an address the router answers about itself and needs no Bluetooth link.
    if (macAddress === undefined) return { deviceID: ownEntry(router).deviceID };
    const node = router.radio.connectedNode;
    if (node.macAddress !== macAddress) throw new Refusal("ErrorBTNotConnected");
    return { deviceID: node.deviceID };
  },

  "/nodes/setup/StartCloudProvisioning": (router, { provisionId }) => {
    if (!provisionId) throw new Refusal("_ErrorInvalidInput");
    if (router.isProvisioning) throw new Refusal("ErrorCloudProvisionAlreadyRunning");
    router.isProvisioning = true;
    // A new node brings its own provisioning time; any other router uses its WAN timing.
    router.world.clock.after(newNodeOf(router)?.timing.provision ?? router.timing.wan, () => {
      router.isProvisioning = false;
      // Whether the router is online is decided at the end of the wait. If it is offline, the
      // provision is not completed, yet the account is still secured and a new attempt may start.
      if (router.isOnline) router.world.cloud.provisions.complete(provisionId, router);
      router.secureAccount();
    });
  },
};
