import { vrex } from "../../../../corvex-lib/corvex-vrex";
import { isUnanswered } from "../../../../extensions/models/requests";
import { nodeSettings } from "../../../../extensions/models/wireless/nodeSettings";
import { cannotTell } from "../../../../extensions/saving/checkedWrite";
import { globalEvent } from "../../../../runtime/globalEvent";
import type { Parts } from "../../../../runtime/machine";
import { t } from "../../../../runtime/text/translate";
import { Failure, isFailure } from "../../../../vrex-js/failure";
import { setupLocationMachine } from "../../setupLocationMachine";
import { setupMachine } from "../../setupMachine";
import { setupWifiMachine } from "../../setupWifiMachine";
import type { SetupContext, StoredWifi } from "../context";
import type { SetupEvent } from "../events";
import { searchNetwork, turnToNode } from "../reach";
import { run } from "../run";

function setWifi({ device }: SetupContext, ssid: string, passphrase: string): void {
  Object.assign(device, { ssid, passphrase });
  nodeSettings.set({ ssid, passphrase });
}

/** The new router opens no network. In place of a password that is missing it would keep one that nobody knows. */
const hasPassword = ({ settings }: StoredWifi["radios"][number]): boolean =>
  settings.security.includes("Personal");

export const wifi = {
  actions: {
    /** The question shows the name, and a phone that does not come back by itself needs both. */
    offerStoredWifi: (context) => {
      const { storedWifi } = context;
      // A radio that was off and open has nothing to hand on.
      if (storedWifi) context.storedWifi = { ...storedWifi, radios: storedWifi.radios.filter(hasPassword) };
      const settings = context.storedWifi?.radios[0]?.settings;
      setWifi(context, settings?.ssid ?? "", settings?.wpaPersonalSettings?.passphrase ?? "");
    },
    forgetWifi: (context) => setWifi(context, "", ""),
    /** The phone needs the password to rejoin. */
    announceWifi: () => globalEvent.emit("radioInfo", nodeSettings.getRadios()),

    runWifi: ({ device }, _, machine) => {
      device.didFailToReconnect = false;
      run(machine, setupWifiMachine, { fields: { hasEnteredWifiSettings: true } });
    },

    /** A parent that is linked has replaced the factory password by one of its own, so the way leads through the cloud. */
    useNewParent: ({ parent }) => {
      if (!parent?.networkID) return;
      const { connectivity } = setupMachine.sandbox;
      connectivity.deleteCredential("adminPassword");
      void connectivity.checkIfBehindRouter();
    },

    runLocation: (context, _, machine) => {
      const device = context.isChild ? context.device : (context.parent ?? {});
      device.didFailToReconnect = false;
      run(machine, setupLocationMachine, {
        fields: { device, simpleSetup: false },
        // A node may not have told the parent's radio its model in time.
        afterwards: () => {
          device.modelNumber ??= context.managedDevice?.model.modelNumber;
          device.hardwareVersion ??= context.managedDevice?.model.hardwareVersion;
        },
      });
    },
    forgetName: ({ device }) => {
      device.deviceLocation = undefined;
    },
  },

  guards: {
    canUpgrade: ({ upgradeNetwork, storedWifi: { radios = [] } = {} }) =>
      upgradeNetwork === true &&
      radios.some(hasPassword) &&
      radios.every((radio) => hasPassword(radio) || !radio.settings.isEnabled),
    canReplace: ({ currentWifi, newNetwork }) => Boolean(currentWifi) && !newNetwork,
    didFailToReconnect: ({ device }) => device.didFailToReconnect === true,
    wasAnswerLost: ({ error }) => isFailure(error) && error.kind !== "refused",
    isParent: (_, mode: string) => mode === "Master",
  },

  requests: {
    /** Fails when the node does not answer, at home or through the cloud. */
    readParentMode: async (context) => {
      const { parent = {} } = context;
      await searchNetwork();
      // A node that has not taken its new Wi-Fi lets a phone on its setup Wi-Fi reach no cloud.
      const [node] = setupMachine.sandbox.discoveredRouters.getRouterBySerialNumber(
        parent.serialNumber ?? "",
      );
      if (node && !node.service.isConfigured) await turnToNode(context);
      const options = { noCaching: true };
      const info = await vrex.send("/core/GetDeviceInfo", {}, options);
      if (info.output.serialNumber !== parent.serialNumber) {
        throw new Failure("lost", { error: "another router has answered" });
      }
      setupMachine.sandbox.connectivity.setVrexCache(info);
      parent.didFailToReconnect = false;
      const { mode } = (await vrex.send("/nodes/smartmode/GetDeviceMode", {}, options)).output;
      if (context.resumeAt !== "wifi") return mode;
      // A busy node may have become the parent, and not taken its Wi-Fi.
      const { radios } = (await vrex.send("/wirelessap/GetRadioInfo", {}, options)).output;
      return radios.some(({ settings }) => settings.ssid === parent.ssid) && mode;
    },

    tellNameNotSaved: ({ hasRetried, error }) =>
      setupMachine.sandbox.dialog.alert({
        ...(isUnanswered(error)
          ? { message: cannotTell() }
          : {
              title: t("The name was not saved"),
              message: hasRetried
                ? t("You can name this node later, in Network Administration.")
                : t("Please try again."),
            }),
        buttonLabels: { cancel: t("OK") },
      }),
  },
} satisfies Parts<SetupContext, SetupEvent>;
