import { isArdentMesh } from "../../../../corvex-lib/corvex-util/nodes";
import { vrex } from "../../../../corvex-lib/corvex-vrex";
import { isRefusedPassword } from "../../../../corvex-lib/corvex-vrex/answer";
import { requestTo } from "../../../../extensions/discoveredRouters/requestTo";
import type { Parts } from "../../../../runtime/machine";
import { Failure, isFailure } from "../../../../vrex-js/failure";
import { closeBluetoothConnection, send } from "../../bluetoothSendMachine";
import { contactSupportMachine } from "../../contactSupportMachine";
import { internetCheckMachine } from "../../internetCheckMachine";
import { scanMachine } from "../../scanMachine";
import { setupMachine } from "../../setupMachine";
import { wiringMachine } from "../../wiringMachine";
import type { SetupContext } from "../context";
import type { SetupEvent } from "../events";
import { findOnWifi, reportLocalRouter, searchNetwork, turnToNode } from "../reach";
import { hasEndedIn, run } from "../run";

export const findingNode = {
  actions: {
    runParentScan: (context, _, machine) =>
      run(machine, scanMachine, {
        fields: { isChild: false, device: {}, parent: undefined, children: [], childCount: 0 },
        afterwards: () => {
          context.pendingChildren = [...context.children];
        },
      }),
    runContactSupport: (_context, _data, machine) => run(machine, contactSupportMachine),
    runWiring: (_context, _data, machine) => run(machine, wiringMachine),
    runInternetCheck: (_context, _data, machine) =>
      run(machine, internetCheckMachine, { fields: { eventKey: "setupTransition" } }),
    closeBluetooth: () => void closeBluetoothConnection(),
    checkLocalRouter: (context) => void searchNetwork().finally(() => reportLocalRouter(context)),
  },

  guards: {
    hasNoDevice: ({ device }) => !device.macAddress,
    canOnlyBeChild: ({ device }) => device.modeLimitation === 4,
    isLegacySetup: hasEndedIn("legacySetup"),
    isPasswordRefused: (_, error: unknown) => isFailure(error) && isRefusedPassword(error),
    /** Over Bluetooth a node takes no settings for its line. */
    needsSetupWifi: ({ isBluetoothSetup, finishLocally, device }) =>
      Boolean(isBluetoothSetup && (finishLocally || device.wanSetting || device.detectedWANType === "PPPoE")),
  },

  requests: {
    /** Fails when the phone is not on the node's Wi-Fi. False: the node is there, but somebody has set it up. */
    findNodeOnWifi: async ({ device, hasRouterPassword }) => {
      const node = await findOnWifi(device.serialNumber);
      if (!node?.info.isNodes) throw new Failure("lost", { error: "the node is not on the phone's network" });
      const { serialNumber, modelNumber, hardwareVersion, firmwareVersion, services } = node.info;
      Object.assign(device, { serialNumber, modelNumber, hardwareVersion, firmwareVersion, services });
      if (hasRouterPassword) return true;
      // An older node does not know the question, and has no limitation.
      const limit = await vrex
        .send("/nodes/smartmode/GetModeLimitation", {}, requestTo(node))
        .catch(() => undefined);
      device.modeLimitation = limit?.output.modeLimitation;
      return !node.service.isConfigured;
    },

    /** While its warning is on, the node lets the phone reach no cloud. */
    unblockSetupWifi: async (context) => {
      context.parent = context.device;
      await turnToNode(context);
      // One refusal by a busy node would pass for a phone that is not on its Wi-Fi.
      const patiently = { maxRetries: 3 };
      await vrex.send("/core/SetUnsecuredWiFiWarning", { enabled: false }, { timeout: 10_000 }, patiently);
    },

    /** The scan ignores a failure of these two requests. */
    identifyParent: async (context) => {
      const { device } = context;
      if (!device.serialNumber) await send(device, "/nodes/setup/GetSerialNumber", { auth: "admin" });
      if (!device.modelNumber) await send(device, "/nodes/setup/GetVersionInfo", { auth: "admin" });
      device.isArdentMesh = isArdentMesh(device.modelNumber);
      context.parent = device;
      setupMachine.sandbox.productConfig.init(device.modelNumber, device.hardwareVersion);
    },
  },
} satisfies Parts<SetupContext, SetupEvent>;
