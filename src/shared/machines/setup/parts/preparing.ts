import { unknownName } from "../../../../extensions/connectivity/phone";
import { bluetoothLe } from "../../../../plugins/bluetooth-le";
import type { PermissionStatus } from "../../../../plugins/permission-diagnostics";
import { globalEvent } from "../../../../runtime/globalEvent";
import type { Parts } from "../../../../runtime/machine";
import { local } from "../../../../runtime/store";
import { permissionsMachine } from "../../permissionsMachine";
import { setupMachine } from "../../setupMachine";
import { hasParentRadio } from "../../vrexBluetoothHelper";
import type { SetupContext } from "../context";
import type { SetupEvent } from "../events";
import { searchNetwork } from "../reach";
import { run } from "../run";

interface Bluetooth {
  isOn: boolean;
  permission: PermissionStatus;
}

const isGranted = (permission: PermissionStatus) => permission.startsWith("authorized");

export const preparing = {
  actions: {
    finishDiscover: () => setupMachine.event.emit("FINISHDISCOVER"),
    runPermissions: (_context, _data, machine) => run(machine, permissionsMachine),
    agreeToEula: () => local.set("agreedEULA", true),
  },

  guards: {
    /** Somebody who is not signed in may only want to add a node to the mesh that is there. */
    isStrangerToMesh: ({ configuredDevice }) => {
      const { authentication, discoveredRouters } = setupMachine.sandbox;
      return Boolean(
        configuredDevice && discoveredRouters.getLocal()?.info.isNodes && !authentication.loggedIn,
      );
    },
    hasAgreedToEula: () => local.get("agreedEULA") !== null,
    isBluetoothUsable: (_, { isOn, permission }: Bluetooth) => isOn && isGranted(permission),
    isBluetoothUnasked: (_, { permission }: Bluetooth) => permission === "not_requested",
    isBluetoothRefused: (_, { permission }: Bluetooth) => !isGranted(permission),
    canDoWithoutBluetooth: ({ isWifiSetup, isAddingNodes }) =>
      isAddingNodes ? hasParentRadio() : isWifiSetup === true,
    isPluggedIn: ({ device }) => device.isNodes === true,
  },

  requests: {
    look: async (context) => {
      const { discoveredRouters } = setupMachine.sandbox;
      // The screen for a router that is set up already ends setup mode, and the user may have come back from it.
      globalEvent.emit("setupStarted");
      // A resumed setup that starts over has nothing left to resume.
      setupMachine.dropSavedSetup();
      await searchNetwork();
      const node = discoveredRouters.getUnconfigured()?.info;
      context.configuredDevice = discoveredRouters.isBehindConfiguredDevice();
      context.isWifiSetup = node?.isNodes === true;
      context.device = node?.isNodes ? { isNodes: true, serialNumber: node.serialNumber } : {};
      if (node?.isNodes) setupMachine.sandbox.productConfig.init(node.modelNumber, node.hardwareVersion);
    },

    readCurrentWifi: async (context) => {
      const ssid = context.isWifiSetup ? undefined : await setupMachine.sandbox.connectivity.getSSID();
      context.currentWifi = ssid && ssid !== unknownName ? ssid : undefined;
    },

    readBluetooth: async (): Promise<Bluetooth> => ({
      permission: await bluetoothLe.getAuthorizationStatus(),
      isOn: await bluetoothLe.isEnabled(),
    }),
    requestBluetooth: async () => isGranted(await bluetoothLe.requestAuthorization()),
    enableBluetooth: async () => {
      await bluetoothLe.enable();
      return bluetoothLe.isEnabled();
    },
  },
} satisfies Parts<SetupContext, SetupEvent>;
