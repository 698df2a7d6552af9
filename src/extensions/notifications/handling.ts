import * as v from "valibot";
import { treatAsModel } from "../../corvex-lib/corvex-util/nodes";
import { vrex } from "../../corvex-lib/corvex-vrex";
import { globalEvent } from "../../runtime/globalEvent";
import { navigate } from "../../runtime/navigate";
import type { Sandbox } from "../../runtime/sandbox";
import { shown } from "../../runtime/screens";
import { sleep } from "../../runtime/sleep";
import { session } from "../../runtime/store";
import { t } from "../../runtime/text/translate";
import { findChildNode } from "../connectivity/nodes";
import { confirmRestart, hasNotComeBack } from "../connectivity/reboot";
import { nodesCollection } from "../models/devicelist/nodes";
import { NOTIF_TYPE } from "./notificationStrings";
import type { Arrival, NotificationPayload } from "./payload";
import type { Subscriptions } from "./subscriptions";

/** Milliseconds for which the app may settle after a tap before the screen changes */
const navigationDelay = 1000;
const motionDelay = 3000;
const lastMotionKey = "timeSinceLastMotionNotification";
const tapped = { userAction: "tapped" };

/** A setup, the node wizards and the list of networks are not disturbed. */
export const isScreenBlocking = (): boolean =>
  /vantrel_nodes_(setup|(parent|child)_troubleshooting)|vantrel_login\/networkSelect/i.test(shown.path);

/** What each type of notification does */
export class Handling {
  readonly #sandbox: Sandbox;
  readonly #subscriptions: Subscriptions;
  #isRestarting = false;
  #isPageOpen = false;

  constructor(sandbox: Sandbox, subscriptions: Subscriptions) {
    this.#sandbox = sandbox;
    this.#subscriptions = subscriptions;
  }

  async handle({ payload, button }: Arrival): Promise<void> {
    if (button === "turnOffMotionAlerts") this.#turnOffMotionSensingAlerts();
    switch (payload.eventType) {
      case NOTIF_TYPE.ROUTER_OFFLINE:
        return this.#routerOffline(payload);
      case NOTIF_TYPE.DEVICE_LEFT_NETWORK:
        return this.#childNodeOffline(payload);
      case NOTIF_TYPE.MOTION_SENSE:
        return this.#motion(payload);
      case NOTIF_TYPE.WAN_CHANGED:
        return this.#wanChanged(payload);
      case NOTIF_TYPE.PRECURSOR:
        return this.#news(payload);
      case NOTIF_TYPE.REBOOT:
        return this.#restart(button === "reboot");
      case NOTIF_TYPE.WEB:
        return this.#openPage(payload);
      default:
        console.log("a notification of an unknown type was ignored");
    }
  }

  get #mayNavigate(): boolean {
    return !this.#sandbox.notifications.edits.hasUnsavedEdits() && !isScreenBlocking();
  }

  async #routerOffline({ networkDevice = {} }: NotificationPayload): Promise<void> {
    if (!treatAsModel(networkDevice.model)) {
      if (this.#mayNavigate) globalEvent.emit("notifications.routerOffline", { networkDevice });
      return;
    }
    const { friendlyName = t("router") } = networkDevice;
    const message = t("Your {friendlyName} has gone offline.", { friendlyName });
    // The help for an offline parent needs the account, so the user signs in anew.
    if (await this.#offlinePopup(t("Wi-Fi offline"), message).ask()) this.#sandbox.authentication.logout();
  }

  async #childNodeOffline({ networkDevice = {} }: NotificationPayload): Promise<void> {
    const { connectivity } = this.#sandbox;
    const node = await findChildNode(this.#sandbox, networkDevice.serialNumber);
    if (!node || isScreenBlocking()) return;
    const { friendlyName = node.get("deviceName"), ssid = connectivity.lastGood.ssid ?? "" } = networkDevice;
    const popup = this.#offlinePopup(
      t("{friendlyName} node offline", { friendlyName }),
      t("Your {friendlyName} node can't connect to the rest of {ssid}.", { friendlyName, ssid }),
    );
    const stop = globalEvent.on("notifications.childOfflineFromAction", () => popup.clear());
    const wantsHelp = await popup.ask().finally(stop);
    if (wantsHelp) connectivity.routerOfflineFromAction({ networkDevice });
  }

  #offlinePopup(title: string, message: string) {
    const buttonLabels = { confirm: t("Let's Fix It"), cancel: t("Dismiss") };
    return new this.#sandbox.dialog.Alert({ title, message, buttonLabels, nodesPopup: true });
  }

  async #motion({ networkDevice, foreground }: NotificationPayload): Promise<void> {
    await sleep(motionDelay);
    if (!vrex.isServiceSupported("/motionsensing/MotionSensing")) return;
    // The live view switches sensing on, which another home's alert must not do here.
    const { networkId } = this.#sandbox.connectivity.getCredentials();
    const isElsewhere = Boolean(
      networkId && networkDevice?.networkId && networkId !== networkDevice.networkId,
    );
    if (treatAsModel(networkDevice?.model) && !foreground && !isElsewhere && this.#mayNavigate) {
      navigate("vantrel_monitoring", { shouldShowLiveView: true });
    }
    const { storage, mintReport, motionSensingEngineModel: engine } = this.#sandbox;
    const now = Math.floor(Date.now() / 1000);
    const last = await storage.get(lastMotionKey, v.number()).catch(() => undefined);
    storage.set(lastMotionKey, now);
    if (last === undefined) return;
    mintReport.logEvent("Motion: Push Notification Received", {
      userSensitivityLevel: engine?.config.overallSensitivity ?? 0,
      timeSinceLastNotification: now - last,
      userAction: "openApp",
    });
  }

  #turnOffMotionSensingAlerts(): void {
    if (!this.#sandbox.connectivity.getCredentials().networkId) return;
    void this.#subscriptions.disableNotificationsSingleNetwork(null, [NOTIF_TYPE.MOTION_SENSE]);
  }

  #wanChanged({ foreground, status }: NotificationPayload): void {
    if (foreground) return;
    if (status === "UP") this.#sandbox.mintReport.logEvent("Notification: WAN Up", tapped);
    if (status === "DOWN") this.#sandbox.mintReport.logEvent("Notification: WAN Down", tapped);
  }

  async #news({ foreground }: NotificationPayload): Promise<void> {
    if (foreground) return;
    this.#sandbox.mintReport.logEvent("Notification: Precursor Message", tapped);
    await sleep(navigationDelay);
    if (!this.#mayNavigate) return;
    navigate("vantrel_tallyo", { notification: true });
    this.#showWebview();
  }

  /** A notification alone never restarts the router: it takes its button, or a yes to the question. */
  async #restart(isConfirmed: boolean): Promise<void> {
    if (this.#isRestarting) return;
    if (!isConfirmed) {
      this.#showWebview();
      if (!(await confirmRestart(this.#sandbox))) return;
    }
    const { connectivity, mintReport, notifications } = this.#sandbox;
    this.#isRestarting = true;
    try {
      mintReport.logEvent("Notification: Reboot Router", { userAction: "restart_now" });
      await sleep(navigationDelay);
      if (this.#mayNavigate) navigate("vantrel_router_admin");
      this.#showWebview();
      await notifications.notificationFunctions.rebootForce();
      await nodesCollection.fetch();
    } catch (failure) {
      console.warn("the restart that a notification asked for failed", failure);
      const isLocal = connectivity.getCredentials().loginType === "local";
      if (isLocal && hasNotComeBack(failure)) connectivity.sideEffectFailToReconnect();
    } finally {
      this.#isRestarting = false;
    }
  }

  #openPage({ url }: NotificationPayload): void {
    if (this.#isPageOpen || !url) return;
    const browser = this.#sandbox.util.inAppBrowser.open(url);
    this.#isPageOpen = browser !== undefined;
    browser?.once("exit", () => {
      this.#isPageOpen = false;
    });
  }

  #showWebview(): void {
    if (session.get("isNativeView") === "true") this.#sandbox.nativeCommunicationsManager.showWebview();
  }
}
