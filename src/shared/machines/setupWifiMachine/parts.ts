/*
 * Holds what the Wi-Fi machine does to the router: it either saves the settings the user typed or
 * carries over those of the router being replaced. Each save is one transaction that
 * `becomeParent` opens and a request completes. When a transfer fails, the guards look up the
 * results of its members by position, so the order in which members are added and the flag
 * `transfersGuests` must match what was sent. The typed settings live in `nodeSettings` and are
 * copied to `device` before they are saved.
 */
import * as v from "valibot";
import { isCaptivePortal } from "../../../corvex-lib/corvex-util/guestAccess";
import { vrex } from "../../../corvex-lib/corvex-vrex";
import { GuestRadio } from "../../../corvex-lib/corvex-vrex/actions/guestnetwork";
import { renameNetwork } from "../../../extensions/models/wireless/applyWifiSettings";
import { nodeSettings } from "../../../extensions/models/wireless/nodeSettings";
import type { Parts } from "../../../runtime/machine";
import { local, session } from "../../../runtime/store";
import { hasMemberResult, isFailure } from "../../../vrex-js/failure";
import type { SetupContext } from "../setup/context";
import { setupMachine } from "../setupMachine";
import { transferGuests, transferRadios } from "./transfer";

export type WifiEvent = "START" | "TEST" | "SAVE" | "RETRY" | "TRANSFERWIFISETTINGS";

/**
 * Counted from 0, a router that is not ready is asked again at 0, 1 and 2 retries. `canAskToRetry`
 * looks one ahead, because entering `retry` counts as well, so it holds at 0 and 1 only.
 */
const mostRetries = 3;
const StoredGuests = v.object({ serialNumber: v.string(), radios: v.array(GuestRadio) });
const noSettings = { simpleWiFiSettings: [] };

/** What comes before the Wi-Fi in each transaction */
function becomeParent(isParent = false) {
  const transaction = vrex.transaction();
  // Left out for a node that is the parent already, which would answer with `ErrorAlreadyMaster`
  // and fail the transaction.
  if (!isParent) transaction.add("/nodes/smartmode/SetDeviceMode", { mode: "Master" });
  return transaction.add("/core/SetUnsecuredWiFiWarning", { enabled: false });
}

/** The results of a failed transfer's radio and guest members, which are its last */
function transferResults(error: unknown, hasGuests: boolean | undefined) {
  // Counting from the end works with or without the mode member in front. With mode, warning,
  // radios and guests there are four results: -2 is the radios and -1 the guests. Without guests,
  // -1 is the radios. An error without responses gives undefined, which the guards take for "OK".
  const results = ((isFailure(error) && error.responses) || []).map(({ result }) => result);
  return { radios: results.at(hasGuests ? -2 : -1), guests: hasGuests ? results.at(-1) : undefined };
}

export const parts = {
  actions: {
    /** The model is empty in a resumed setup. */
    recoverWifiSettings: ({ device: { ssid = "", passphrase = "" } }) => {
      // Only an empty model is filled, so a name the user has typed is kept.
      if (!nodeSettings.get("ssid")) nodeSettings.set({ ssid, passphrase });
    },
    renameToStoredName: ({ device: { networkID }, storedWifi }) => {
      const ssid = storedWifi?.radios[0]?.settings.ssid;
      // The transfer does not wait for this, and a failure to rename does not stop it.
      if (networkID && ssid) renameNetwork(networkID, ssid).catch(() => {});
    },
    removeStoredWifi: () => setupMachine.sandbox.storage.remove("wifi"),
    keepError: (context, error: unknown) => {
      context.error = error;
    },
    countRetry: (context) => {
      context.retries += 1;
    },
    setConnectToNewWifi: ({ device }) => {
      device.ssid = nodeSettings.get("ssid");
      // The run still ends in `finished`, so this flag and the stored name are what tells that the
      // phone was cut off.
      device.didFailToReconnect = true;
      session.set("newNetworkName", device.ssid);
    },
  },

  guards: {
    hasStoredWifiAndConfirmedUpgrade: ({ storedWifi, confirmUpgrade }) =>
      Boolean(confirmUpgrade && storedWifi?.radios.length),
    hasNetworkIDAndInternet: ({ device, isWithoutInternet }) =>
      Boolean(device.networkID) && !isWithoutInternet,
    didFailToReconnect: (_, error: unknown) =>
      isFailure(error) && error.result === "failed_to_reconnect_to_router",
    isAlreadyMaster: (_, error: unknown) => hasMemberResult(error, "ErrorAlreadyMaster"),
    isNotReady: (_, error: unknown) => hasMemberResult(error, "_ErrorNotReady"),
    isNotReadyYet: ({ retries }, error: unknown) =>
      retries < mostRetries && hasMemberResult(error, "_ErrorNotReady"),
    canAskToRetry: ({ retries }) => retries + 1 < mostRetries,
    haveRadiosFailed: ({ transfersGuests }, error: unknown) =>
      (transferResults(error, transfersGuests).radios ?? "OK") !== "OK",
    // False once the guests are left out, so the transfer is repeated without them only once.
    haveGuestsFailed: ({ transfersGuests }, error: unknown) =>
      (transferResults(error, transfersGuests).guests ?? "OK") !== "OK",
  },

  requests: {
    createWifiSettings: async ({ device }) => {
      // The settings are made first and the name and passphrase copied after, so `device` holds
      // what will be saved.
      device.wifiSettings = await nodeSettings.createSimpleWifiSettings();
      const { ssid, passphrase } = nodeSettings.attributes;
      Object.assign(device, { ssid, passphrase });
      local.set("mainWiFiSsid", ssid);
    },
    renameNetwork: ({ device: { networkID = "", ssid = "" } }) => renameNetwork(networkID, ssid),
    saveAllSettings: ({ device: { wifiSettings = noSettings } }) =>
      becomeParent().add("/nodes/setup/SetSimpleWiFiSettings", wifiSettings).send(),
    saveWifiSettings: ({ device: { wifiSettings = noSettings } }) =>
      becomeParent(true).add("/nodes/setup/SetSimpleWiFiSettings", wifiSettings).send(),

    // Not through the shared models: their reads overwrite the stored settings of the old router.
    getRadioInfo: async ({ device }) =>
      Object.assign(device, (await vrex.send("/wirelessap/GetRadioInfo", {}, { noCaching: true })).output),
    getGuestNetworkInfo: async ({ device }) => {
      const { output } = await vrex.send("/guestnetwork/GetGuestNetworkSettings", {}, { noCaching: true });
      device.guestNetwork = output;
    },
    transferAllSettings: async (context) => {
      const { device, storedWifi, isAlreadyParent, transfersGuests } = context;
      const transaction = becomeParent(isAlreadyParent);
      transaction.add(
        "/wirelessap/SetRadioSettings",
        transferRadios(device.radios ?? [], storedWifi?.radios ?? []),
      );
      // A failed read from storage counts as no guest settings, and the main Wi-Fi is still
      // transferred.
      const stored =
        transfersGuests &&
        (await setupMachine.sandbox.storage.get("gn", StoredGuests).catch(() => undefined));
      // The password of a sign-in page is none for the Wi-Fi, which would open with the factory's.
      const isUsable =
        stored &&
        stored.serialNumber === storedWifi?.serialNumber &&
        isCaptivePortal(stored) === isCaptivePortal(device.guestNetwork ?? {});
      const guests = isUsable && stored.radios;
      // Written back before sending, so that `transferResults` knows whether the last result
      // belongs to the guests or to the radios.
      context.transfersGuests = Boolean(guests);
      if (guests) {
        // Must stay the last member, after the radios, since the results are found by counting
        // from the end.
        transaction.add(
          "/guestnetwork/SetGuestNetworkSettings",
          transferGuests(device.guestNetwork?.radios ?? [], guests),
        );
      }
      return transaction.send();
    },
  },
} satisfies Parts<SetupContext, WifiEvent>;
