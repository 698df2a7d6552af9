import * as v from "valibot";
import { connectivityMonitor } from "../../corvex-lib/corvex-util/monitors";
import { treatAsModel } from "../../corvex-lib/corvex-util/nodes";
import { vrex } from "../../corvex-lib/corvex-vrex";
import type { BrowserHandle } from "../../plugins/in-app-browser";
import { globalEvent } from "../../runtime/globalEvent";
import { navigate } from "../../runtime/navigate";
import type { Sandbox } from "../../runtime/sandbox";
import { sleep } from "../../runtime/sleep";
import { t } from "../../runtime/text/translate";
import { areNotificationsHeld } from "../connectivity/alertHold";
import { findChildNode, homeWifiName, isOfOtherHome } from "../connectivity/nodes";
import { confirmLogOut } from "../connectivity/overlays/confirmLogOut";
import { confirmRestart } from "../connectivity/reboot";
import { isHostInFront, returnToHost } from "../hostScreen";
import { devicelist } from "../models/devicelist";
import { nodesCollection } from "../models/devicelist/nodes";
import { NOTIF_TYPE } from "./notificationStrings";
import type { Arrival, NetworkDevice, NotificationPayload } from "./payload";
import type { Subscriptions } from "./subscriptions";

/** Milliseconds for which the app may settle after a tap before the screen changes */
const navigationDelay = 1000;
const motionDelay = 3000;
const lastMotionKey = "timeSinceLastMotionNotification";
const tapped = { userAction: "tapped" };

/** What each type of notification does */
export class Handling {
  readonly #sandbox: Sandbox;
  readonly #subscriptions: Subscriptions;
  #isRestarting = false;
  /** The web page that a notification has opened, until it is closed */
  #page: BrowserHandle | undefined;
  /** Counts the popups: only the newest one hands the screen back to the iPhone's host. */
  #questions = 0;

  constructor(sandbox: Sandbox, subscriptions: Subscriptions) {
    this.#sandbox = sandbox;
    this.#subscriptions = subscriptions;
  }

  async handle({ payload, button }: Arrival): Promise<void> {
    if (button === "turnOffMotionAlerts") this.#turnOffMotionSensingAlerts(payload);
    else if (payload.eventType !== NOTIF_TYPE.PRECURSOR && payload.eventType !== NOTIF_TYPE.WEB)
      void this.#showOtherHome(payload);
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
        return this.#restart(payload, button === "reboot");
      case NOTIF_TYPE.WEB:
        return this.#openPage(payload);
      default:
        console.log("a notification of an unknown type was ignored");
    }
  }

  /** A popup would replace the progress bar of a restart or an update, during which nodes are offline anyway. */
  get #isRouterBusy(): boolean {
    return this.#isRestarting || this.#sandbox.connectivity.isInterrupted;
  }

  get #mayNavigate(): boolean {
    const { connectivity, notifications } = this.#sandbox;
    return !notifications.edits.hasUnsavedEdits() && !areNotificationsHeld() && !connectivity.isInterrupted;
  }

  #isAboutOtherNetwork({ networkDevice }: NotificationPayload): boolean {
    return isOfOtherHome(this.#sandbox, networkDevice);
  }

  /** The dashboard says nothing of the home that a tapped alert is about: the list of networks does, and leads there. */
  async #showOtherHome(payload: NotificationPayload): Promise<void> {
    if (payload.foreground || !this.#isAboutOtherNetwork(payload)) return;
    await sleep(navigationDelay);
    if (this.#mayNavigate) navigate("vantrel_login/networkSelectPage");
  }

  /** A push is often tapped hours later. Unless the router itself says that it is back, the push is believed. */
  async #isRouterBack({ serialNumber }: Partial<NetworkDevice>): Promise<boolean> {
    const isOwn = serialNumber === this.#sandbox.connectivity.getCredentials().serialNumber;
    return isOwn && (await connectivityMonitor.testRouterOnline());
  }

  /** A screen of the iPhone's host would hide the question: it steps back, and returns after a no. */
  async #askInFront(ask: () => Promise<boolean>): Promise<boolean> {
    const wasHidden = isHostInFront();
    const question = ++this.#questions;
    this.#showWebview();
    const agrees = await ask();
    const isReplaced = question !== this.#questions;
    if (wasHidden && !agrees && !isReplaced) returnToHost();
    return agrees;
  }

  async #routerOffline({ networkDevice = {}, foreground }: NotificationPayload): Promise<void> {
    if (this.#isRouterBusy || isOfOtherHome(this.#sandbox, networkDevice)) return;
    if (!foreground && (await this.#isRouterBack(networkDevice))) return;
    if (!treatAsModel(networkDevice.model)) {
      if (this.#mayNavigate) globalEvent.emit("notifications.routerOffline", { networkDevice });
      return;
    }
    const { friendlyName } = networkDevice;
    const message = friendlyName
      ? t("Your {friendlyName} has gone offline.", { friendlyName })
      : t("Your router has gone offline.");
    const popup = this.#offlinePopup(t("Wi-Fi offline"), message);
    // The help for an offline parent needs the account, so the user signs in anew.
    const ask = async () => (await popup.ask()) && confirmLogOut(this.#sandbox);
    if (await this.#askInFront(ask)) this.#sandbox.authentication.logout();
  }

  async #childNodeOffline({ networkDevice = {}, foreground }: NotificationPayload): Promise<void> {
    const { connectivity } = this.#sandbox;
    const node = await findChildNode(this.#sandbox, networkDevice.serialNumber);
    const isHeld = () => areNotificationsHeld() || this.#isRouterBusy;
    if (!node || isHeld()) return;
    if (!foreground && ((await isNodeBack(node.get("deviceID"))) || isHeld())) return;
    const { friendlyName = node.get("deviceName"), ssid = homeWifiName(this.#sandbox) } = networkDevice;
    const popup = this.#offlinePopup(
      t("{friendlyName} node offline", { friendlyName }),
      t("Your {friendlyName} node can't connect to the rest of {ssid}.", { friendlyName, ssid }),
    );
    const stop = globalEvent.on("notifications.childOfflineFromAction", () => {
      // The help takes the popup's place, so the web view stays in front.
      this.#questions++;
      popup.clear();
    });
    const wantsHelp = await this.#askInFront(() => popup.ask()).finally(stop);
    if (wantsHelp) connectivity.routerOfflineFromAction({ networkDevice });
  }

  #offlinePopup(title: string, message: string) {
    const buttonLabels = { confirm: t("Let's Fix It"), cancel: t("Dismiss") };
    return new this.#sandbox.dialog.Alert({ title, message, buttonLabels, nodesPopup: true });
  }

  async #motion(payload: NotificationPayload): Promise<void> {
    const { networkDevice, foreground } = payload;
    await sleep(motionDelay);
    if (!vrex.isServiceSupported("/motionsensing/MotionSensing")) return;
    // The live view switches sensing on, which another home's alert must not do here.
    const isElsewhere = this.#isAboutOtherNetwork(payload);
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

  /** For the home that the alert came from: the account may have several. */
  #turnOffMotionSensingAlerts({ networkDevice }: NotificationPayload): void {
    const { networkId } = this.#sandbox.connectivity.getCredentials();
    if (!networkId) return;
    const options = { networkId: networkDevice?.networkId ?? networkId };
    void this.#subscriptions.disableNotificationsSingleNetwork(options, [NOTIF_TYPE.MOTION_SENSE]);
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
  async #restart(payload: NotificationPayload, isConfirmed: boolean): Promise<void> {
    if (this.#isRouterBusy || this.#isAboutOtherNetwork(payload)) return;
    if (!isConfirmed && !(await this.#askInFront(() => confirmRestart(this.#sandbox)))) return;
    const { mintReport, notifications } = this.#sandbox;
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
    } finally {
      this.#isRestarting = false;
    }
  }

  /** A page that was asked for replaces the last one. One that only arrives does not disturb its reader. */
  #openPage({ url, foreground }: NotificationPayload): void {
    if ((this.#page && foreground) || !url) return;
    const page = this.#sandbox.util.inAppBrowser.open(url);
    this.#page = page;
    page?.once("exit", () => {
      if (this.#page === page) this.#page = undefined;
    });
  }

  #showWebview(): void {
    if (isHostInFront()) this.#sandbox.nativeCommunicationsManager.showWebview();
  }
}

/** The same for a child node */
const isNodeBack = (deviceID: string): Promise<boolean> =>
  devicelist.deviceCollection.getSlaveNodeByID(deviceID).then(
    (node) => node?.isOnline === true,
    () => false,
  );
