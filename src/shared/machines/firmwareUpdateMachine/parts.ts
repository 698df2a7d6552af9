import {
  check,
  getNodesFirmwareVersions,
  hasUpdate,
  update,
} from "../../../corvex-lib/corvex-util/firmwareEngine";
import { connectivityMonitor } from "../../../corvex-lib/corvex-util/monitors";
import type { UpdateCheck } from "../../../corvex-lib/corvex-vrex/actions/firmwareupdate";
import { deviceManager } from "../../../corvex-lib/device-manager";
import type { Parts } from "../../../runtime/machine";
import { withTools } from "../../../runtime/settings";
import { t } from "../../../runtime/text/translate";
import { doNodesDiffer } from "../../firmwareUpdate/check";
import type { SetupContext } from "../setup/context";
import { setupMachine } from "../setupMachine";

export type FirmwareEvent = "START" | "CHECK" | "NEXT" | "SKIP";

/** Milliseconds after which a restarting router's Wi-Fi may be back */
const restartTime = 35_000;

/** A child that is in the device list, but not as a node */
function unlistedChild({ device }: SetupContext) {
  const listed = deviceManager.getDeviceByID(device.deviceID);
  return listed?.nodeType ? undefined : listed;
}

export const parts = {
  guards: {
    isSetup: ({ isWifiSetup, isBluetoothSetup, isChild }) =>
      Boolean(isWifiSetup || isBluetoothSetup || isChild),
    hasUnlistedChild: (context) => unlistedChild(context) !== undefined,
    isMixedNetwork: doNodesDiffer,
    isOnline: (_, isOnline: boolean) => isOnline,
    hasUpdate: (_, { output }: { output: UpdateCheck }) => hasUpdate(output),
  },
  requests: {
    getFirmwareVersions: getNodesFirmwareVersions,
    /** Some parents list a child as a node only once it has a location. The name that the user gave it is kept. */
    setUserDefinedLocation: async (context) =>
      unlistedChild(context)?.setUserDefinedLocation(context.device.deviceLocation || "temp location"),
    testRouterOnline: async () =>
      (withTools && window.shouldUseMock) || connectivityMonitor.testRouterOnline(),
    checkForAvailableUpdate: check,
    updateFirmware: (_context, _data, { event }) =>
      update((percent, phase) => {
        event.emit("progressUpdate", percent, phase);
        // The phone may fall to another Wi-Fi meanwhile. Each call replaces the one before.
        if (phase !== "Rebooting") return;
        setupMachine.sandbox.connectivity.reconnectToWiFi({ delay: restartTime }).catch(() => {});
      }),
    tellUpdateFailed: () =>
      setupMachine.sandbox.dialog.alert({
        title: t("The firmware update did not finish"),
        message: t("You can try again later, in Network Administration."),
        buttonLabels: { cancel: t("OK") },
      }),
  },
} satisfies Parts<SetupContext, FirmwareEvent>;
