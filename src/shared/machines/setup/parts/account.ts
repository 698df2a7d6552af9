/*
 * Supplies the guards and requests for linking a router to a cloud account, or for going on with a
 * local password instead. The provision request first rereads the stored provision, so an attempt
 * that finished late is checked and not started again. If linking fails, a dialog request answers
 * whether to try again. The requests share the context's device, whose provision is refreshed here
 * and whose networkID is dropped on local sign-in.
 */
import { html, nothing } from "lit-html";
import { bluetoothLe } from "../../../../plugins/bluetooth-le";
import type { Parts } from "../../../../runtime/machine";
import { markup, t } from "../../../../runtime/text/translate";
import { provisionMachine } from "../../provisionMachine";
import { provisionStatus, readProvision } from "../../provisionMachine/provisions";
import { setupMachine } from "../../setupMachine";
import type { SetupContext } from "../context";
import type { SetupEvent } from "../events";
import { turnToNode } from "../reach";
import { hasEndedIn, run } from "../run";

async function isProvisionComplete({ device }: SetupContext): Promise<boolean> {
  if (!device.provisionId) return false;
  // A failed read also clears the provision held on the device, so it counts as incomplete and
  // never rejects.
  device.provision = await readProvision(device.provisionId).catch(() => undefined);
  return device.provision?.status === provisionStatus.complete;
}

const isLinkedButUnreached = hasEndedIn("CONNECTTONEWWIFI");

export const account = {
  guards: {
    isSignedInToCloud: () => {
      const { loginType, token } = setupMachine.sandbox.connectivity.getCredentials();
      // A cloud login with an empty token does not count, nor does a local login.
      return loginType === "cloud" && Boolean(token);
    },
    isLinkedButUnreached,
  },

  requests: {
    isProvisionComplete,

    runProvision: async (context, _, machine) => {
      // The node may have completed an earlier attempt after the app gave up on it.
      const isComplete = await isProvisionComplete(context);
      // The sign-in to the account has dropped the node's password.
      if (context.isWifiSetup && !isComplete) await turnToNode(context);
      // A missing id, a failed read or any other status enters at START.
      run(machine, provisionMachine, { start: isComplete ? "CHECK" : "START" });
    },

    /** Only its own button chooses to go on without the cloud: the back key tries again. */
    askToLinkAgain: async (context) => {
      const isLinked = isLinkedButUnreached(context);
      // The node gets its id over Bluetooth.
      const needsBluetooth = !isLinked && context.isBluetoothSetup;
      // If the Bluetooth query fails, it counts as on, so the Settings hint needs a clear "off". A
      // linked router skips the query.
      const isCutOff = needsBluetooth && !(await bluetoothLe.isEnabled().catch(() => true));
      // Stays true unless the cancel callback runs, so closing the dialog any other way means
      // another try.
      let triesAgain = true;
      await setupMachine.sandbox.dialog.alert({
        title: isLinked ? t("We can't reach your router") : t("We couldn't link your router"),
        message: isCutOff
          ? markup("Make sure Bluetooth is on. Go to your device's <b>Settings > Bluetooth</b>")
          : isLinked
            ? t("Your router is linked to your account, but it doesn't answer over the internet yet.")
            : html`
                <p>${t("Your router hasn't been added to your account. You can also finish with a router password and add it later.")}</p>
                ${needsBluetooth ? html`<p>${t("Keep your phone near the router you're setting up.")}</p>` : nothing}
              `,
        nodesPopup: true,
        buttonLabels: {
          confirm: t("Try Again"),
          cancel: isLinked ? t("Continue on its Wi-Fi") : t("Continue without an account"),
        },
        onlyClose: true,
        cancelCallback: () => {
          triesAgain = false;
        },
      });
      return triesAgain;
    },

    signInLocally: async (context, adminPassword: string) => {
      const { authentication, connectivity } = setupMachine.sandbox;
      context.device.networkID = undefined;
      connectivity.clearCredentials();
      // The old credentials must be cleared before this call. Its promise is held while the login
      // state changes, then awaited, so a rejection skips the router check.
      const stored = connectivity.setCredentials({
        loginType: "local",
        adminPassword,
        serialNumber: context.device.serialNumber,
      });
      authentication.setLoggedIn("local");
      await stored;
      await connectivity.checkIfBehindRouter();
    },
  },
} satisfies Parts<SetupContext, SetupEvent>;
