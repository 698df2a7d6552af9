import { vrex } from "../../../../corvex-lib/corvex-vrex";
import { checkedDeletion } from "../../../../extensions/models/account/checkedDeletion";
import { isUnanswered } from "../../../../extensions/models/requests";
import { cannotTell } from "../../../../extensions/saving/checkedWrite";
import type { Parts } from "../../../../runtime/machine";
import { local } from "../../../../runtime/store";
import { t } from "../../../../runtime/text/translate";
import { cloud } from "../../../../vrex-js/cloud-rest";
import { firmwareUpdateMachine } from "../../firmwareUpdateMachine";
import { keepWaitingChildren } from "../../postSetupMachine/record";
import { setupMachine } from "../../setupMachine";
import { splunkMachineLogging } from "../../splunkMachineLogging";
import { readAccountNetworks } from "../accountNetworks";
import type { SetupContext } from "../context";
import type { SetupEvent } from "../events";
import { waitForRouter } from "../reach";
import { run } from "../run";

export const ending = {
  actions: {
    runFirmwareUpdate: (_context, _data, machine) => run(machine, firmwareUpdateMachine),
    tellOldNetworkStays: (_, failure: unknown) =>
      void setupMachine.sandbox.dialog.alert({
        ...(isUnanswered(failure)
          ? { message: cannotTell() }
          : {
              title: t("Your old network was not removed"),
              message: t("You can remove it from your account later."),
            }),
        buttonLabels: { cancel: t("OK") },
      }),
  },

  guards: {
    /** The phone and the devices stay with the old router while that runs. A second network replaces none. */
    hasOldName: ({ currentWifi, newNetwork, parent }) =>
      Boolean(currentWifi) && !newNetwork && parent?.ssid === currentWifi,
  },

  requests: {
    isOldNetworkInAccount: async ({ nid, parent }) => {
      if (!nid || !parent?.networkID || nid === parent.networkID) return false;
      const old = (await readAccountNetworks()).find(({ networkId }) => networkId === nid);
      // Still on, it would be offered to the account that it has just left.
      if (old) local.set("replacedRouter", old.routerSerialNumber);
      return old !== undefined;
    },
    removeOldNetwork: ({ nid = "" }) =>
      checkedDeletion(
        nid,
        cloud.send(`/device-service/rest/networks/${encodeURIComponent(nid)}`, "DELETE", undefined, {
          omitNetworkId: true,
        }),
      ),

    enableAutoUpdate: async () => {
      // The phone has left the old router, and may not be on the new one's Wi-Fi yet.
      if (!(await waitForRouter(40_000))) return;
      const { output } = await vrex.send("/firmwareupdate/GetFirmwareUpdateSettings");
      await vrex.send("/firmwareupdate/SetFirmwareUpdateSettings", {
        updatePolicy: "AutomaticallyCheckAndInstall",
        autoUpdateWindow: output.autoUpdateWindow,
      });
    },

    isPowerTableSelectable: async ({ parent = {} }) => {
      if (!vrex.isServiceSupported("/powertable/PowerTable")) return false;
      const { output } = await vrex.send("/powertable/GetPowerTableSettings");
      parent.isPowerTableSelectable = output.isPowerTableSelectable;
      return output.isPowerTableSelectable;
    },

    /** The new credentials stay, and are in the secure store before the app restarts. */
    complete: async (context) => {
      const { connectivity } = setupMachine.sandbox;
      keepWaitingChildren(context);
      setupMachine.dropSavedSetup();
      connectivity.dropOriginalCredentials();
      // A child's join has left `isChild` set, also in the setup of a new mesh.
      context.isChild = context.isAddingNodes;
      splunkMachineLogging.finishTimer(context);
      await connectivity.setCredentials();
      setupMachine.event.emit("SETUPCOMPLETE");
    },
  },
} satisfies Parts<SetupContext, SetupEvent>;
