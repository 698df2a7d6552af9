/*
 * Puts the question about notifications to the user, stores the answer and carries a yes through
 * to the cloud. The answer lies in the sandbox's storage under a key made of account and network,
 * while a marker in web storage holds the same key as long as a yes is unfinished.
 * `checkOptInNotifications` looks for the stored answer: without one it asks, with one it goes on
 * to `#finishOptIn`, which runs `confirmOptIn` again if the marker matches.
 */
import * as v from "valibot";
import { messageOf } from "../../runtime/failures";
import { globalEvent } from "../../runtime/globalEvent";
import type { Sandbox } from "../../runtime/sandbox";
import { local } from "../../runtime/store";
import { t } from "../../runtime/text/translate";
import { failureOf } from "../../vrex-js/failure";
import { type EventType, NOTIF_TYPE, TOGGLE_STATE, UNFINISHED_OPTIN } from "./notificationStrings";
import { returnPushTarget, type Subscriptions } from "./subscriptions";

/** Asks each user once for each network whether the phone is to get its notifications. */
export class OptIn {
  readonly #sandbox: Sandbox;
  readonly #subscriptions: Subscriptions;

  constructor(sandbox: Sandbox, subscriptions: Subscriptions) {
    this.#sandbox = sandbox;
    this.#subscriptions = subscriptions;
  }

  async checkOptInNotifications(): Promise<void> {
    const { dialog, nativeCommunicationsManager, notifications, storage } = this.#sandbox;
    const isOffered = notifications.notificationFunctions.isRouterStatusSupportedAndAllowed();
    // Only a "missing" failure counts as unanswered. Another read error is treated like an answer,
    // so a storage that fails does not bring up the question.
    const isUnanswered = await storage.get(this.#key, v.unknown()).then(
      () => false,
      (error) => failureOf(error).kind === "missing",
    );
    if (!isOffered) return;
    await returnPushTarget(this.#sandbox).catch((error) =>
      console.warn("the phone is not back on the account's list", messageOf(error)),
    );
    if (!isUnanswered) return this.#finishOptIn();
    // The iPhone's host asks by itself, and sends `notificationToggle`.
    if (Number(nativeCommunicationsManager.getVersion()) >= 1) return;
    // The dialog is not awaited: the check ends once the question is put, not when it is answered.
    void dialog.alert({
      title: t("Get notified of connectivity issues and network updates from Vantrel"),
      allowNotNowPopup: true,
      buttonLabels: { confirm: t("Allow"), cancel: t("Not Now") },
      confirmCallback: () => void this.confirmOptIn(),
      cancelCallback: () => this.cancelOptIn(),
    });
  }

  /** Does what the last run has left undone of a yes, once the dashboard has its answers. */
  async #finishOptIn(): Promise<void> {
    if (!this.#sandbox.notifications.afterTransaction)
      await new Promise<void>((resolve) => globalEvent.once("afterTransactionFinish", resolve));
    // The marker must name the present account and network. A yes left over from another home is
    // not carried out here.
    if (local.get(UNFINISHED_OPTIN) === this.#key) await this.confirmOptIn();
  }

  /**
   * The answer is stored first, so that a failure does not bring the question back: the next start does the rest.
   * Never rejects.
   */
  async confirmOptIn(): Promise<void> {
    this.#storeAnswer(true);
    const functions = this.#sandbox.notifications.notificationFunctions;
    try {
      if (!(await this.#processOptIn())) return;
      // Reached only after the subscriptions have reported ON. A failure before this line leaves
      // the marker for the next start; one in the permission check below does not.
      local.remove(UNFINISHED_OPTIN);
      if (!(await functions.checkPushNotificationsPermission())) functions.showNotificationPermissionsAlert();
    } catch (error) {
      console.warn("Failed initializing notifications on opt-in:", messageOf(error));
    }
  }

  cancelOptIn(): void {
    this.#storeAnswer(false);
  }

  async #processOptIn(): Promise<boolean> {
    const { connectivity, notifications } = this.#sandbox;
    const { networkId } = connectivity.getCredentials();
    if (!networkId) return false;
    const types: EventType[] = [NOTIF_TYPE.ROUTER_OFFLINE, NOTIF_TYPE.REBOOT, NOTIF_TYPE.PRECURSOR];
    if (connectivity.isNode()) types.push(NOTIF_TYPE.DEVICE_LEFT_NETWORK);
    // Subscribing needs the id that a registration issues. If `init` rejects, the catch in
    // `confirmOptIn` takes it and the marker stays.
    if (!notifications.notificationFunctions.mayISubscribeToNotifications()) await notifications.init();
    return (
      (await this.#subscriptions.enableNotificationsSingleNetwork({ networkId }, types)) === TOGGLE_STATE.ON
    );
  }

  get #key(): string {
    const { username, networkId } = this.#sandbox.connectivity.getCredentials();
    return `optin-${username}${networkId}`;
  }

  #storeAnswer(optedForNotifications: boolean): void {
    this.#sandbox.storage.set(this.#key, { optinShown: true, optedForNotifications });
    if (optedForNotifications) local.set(UNFINISHED_OPTIN, this.#key);
    else local.remove(UNFINISHED_OPTIN);
  }
}
