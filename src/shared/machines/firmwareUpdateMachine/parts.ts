import { seriesModel, treatAsModel } from "../../../corvex-lib/corvex-util/nodes";
import { vrex } from "../../../corvex-lib/corvex-vrex";
import { deviceManager } from "../../../corvex-lib/device-manager";
import type { Parts } from "../../../runtime/machine";
import type { SetupContext } from "../setup/context";

export type FirmwareEvent = "START" | "CHECK" | "NEXT" | "SKIP";

interface FirmwareCheck {
  availableUpdate?: unknown;
  firmwareUpdateStatus?: readonly { availableUpdate?: unknown }[] | false;
}

export interface FirmwareEngine {
  check(): Promise<FirmwareCheck>;
  update(onProgress: (percent: number, operation: string) => void): Promise<unknown>;
}

/** A child that is in the device list, but not as a node */
function unlistedChild({ device }: SetupContext) {
  const listed = deviceManager.getDeviceByID(device.deviceID);
  return listed?.nodeType ? undefined : listed;
}

const differ = (values: readonly unknown[]) => new Set(values).size > 1;

export const createParts = (engine: FirmwareEngine) =>
  ({
    guards: {
      isSetup: ({ isWifiSetup, isBluetoothSetup, isChild }) =>
        Boolean(isWifiSetup || isBluetoothSetup || isChild),
      hasUnlistedChild: (context) => unlistedChild(context) !== undefined,
      isMixedNetwork: () => {
        const nodes = deviceManager.nodes.getAll();
        const models = nodes.map(
          ({ model: { modelNumber } }) => seriesModel(treatAsModel(modelNumber)) ?? modelNumber,
        );
        const versions = nodes.map(({ unit }) => unit.firmwareVersion);
        console.log("firmwareUpdateMachine: nodes", models, versions);
        return differ(models) || differ(versions);
      },
      isOnline: (_, isOnline: boolean) => isOnline,
      hasUpdate: (_, { availableUpdate, firmwareUpdateStatus }: FirmwareCheck) =>
        Boolean(availableUpdate) || (firmwareUpdateStatus || []).some((node) => node.availableUpdate),
    },
    requests: {
      getFirmwareVersions: () => deviceManager.getDevices(true),
      /** Some parents list a child as a node only once it has a location. */
      setUserDefinedLocation: async (context) =>
        unlistedChild(context)?.setUserDefinedLocation("temp location"),
      testRouterOnline: async () => {
        const { output } = await vrex.send(
          "/nodes/setup/GetInternetConnectionStatus",
          {},
          { noCaching: true },
        );
        return output.connectionStatus === "InternetConnected";
      },
      checkForAvailableUpdate: () => engine.check(),
      updateFirmware: (_context, _data, { event }) =>
        engine.update((percent, operation) => event.emit("progressUpdate", percent, operation)),
    },
  }) satisfies Parts<SetupContext, FirmwareEvent>;
