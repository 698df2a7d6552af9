/*
 * Starts the push client, brings its token to the cloud and hands arriving messages to the inbox.
 * `init` waits first for a token and then for the cloud's part. A token passes through
 * `#takeToken`, which stores it as the candidate, to `sendToken`, which compares it with the
 * current registration and then registers, updates or does nothing. Both work on that stored pair,
 * so the candidate must be stored before `sendToken` reads it.
 */
import * as v from "valibot";
import { installedApps } from "../../plugins/installed-apps";
import { type PushHandle, type PushMessage, type PushOptions, push } from "../../plugins/push";
import { messageOf } from "../../runtime/failures";
import { globalEvent } from "../../runtime/globalEvent";
import { inTime } from "../../runtime/inTime";
import type { Sandbox } from "../../runtime/sandbox";
import { local } from "../../runtime/store";
import { t } from "../../runtime/text/translate";
import { Failure } from "../../vrex-js/failure";
import { smartDeviceRegistrationModel, smartDeviceUpdateModel } from "../models/account/notifications";
import type { Inbox } from "./inbox";
import { NOTIF_TYPE, TOKEN_TYPE } from "./notificationStrings";
import { type Button, readPayload } from "./payload";
import {
  getRegistrationInfo,
  inBackground,
  setRegistrationInfo,
  updateRegistration,
} from "./registrationInfo";

/** Milliseconds that the push client gets for its token */
const tokenTimeout = 30_000;
const channel = { id: "vantrelDefault", description: "Vantrel", importance: 3, vibration: true };
/**
 * Used when the stored registration cannot be read. With `hasVerifiedToken` false, `sendToken`
 * takes the path of a new registration.
 */
const unregistered = { smartDeviceId: "", registrationId: "", deviceSecret: "", hasVerifiedToken: false };
const Registered = v.object({
  smartDevice: v.object({ smartDeviceId: v.string(), deviceSecret: v.string() }),
});

/** Makes the phone reachable: starts the push client and keeps its token known to the cloud. */
export class Registration {
  readonly #sandbox: Sandbox;
  readonly #inbox: Inbox;
  /**
   * Set only while an initialization runs. It is cleared after success and failure alike, so a
   * later `init` starts afresh.
   */
  #initialization: Promise<string | undefined> | undefined;

  constructor(sandbox: Sandbox, inbox: Inbox) {
    this.#sandbox = sandbox;
    this.#inbox = inbox;
  }

  /**
   * Gives the phone's id when it was registered or updated, and nothing when the cloud was up to date. Whoever calls
   * during an initialization waits for the same one.
   */
  init(): Promise<string | undefined> {
    this.#initialization ??= this.#initialize().finally(() => {
      this.#initialization = undefined;
    });
    return this.#initialization;
  }

  async #initialize(): Promise<string | undefined> {
    this.#sandbox.nativeCommunicationsManager.sendStatusToNative("notificationsReady");
    if (!push.isPresent) throw new Failure("missing", { error: "the phone has no push client" });
    // The time limit covers the wait for the token alone. The cloud's part is awaited afterwards
    // without it.
    const { registered } = await inTime(this.#startClient(), tokenTimeout);
    return registered;
  }

  /** Registers the phone, or updates its token, unless the cloud has verified the newest one. */
  async sendToken(): Promise<string | undefined> {
    try {
      const { candidate, current } = await getRegistrationInfo(this.#sandbox);
      // A token that was never verified is registered anew, even if the phone already has an id.
      if (!current.smartDeviceId || !current.hasVerifiedToken) return await this.#register(candidate);
      if (current.registrationId === candidate) return undefined;
      const { smartDeviceId, deviceSecret } = current;
      const smartDevice = { deviceToken: candidate, deviceSecret };
      // The cloud comes first, the stored token second. If the save fails, the stored token still
      // differs from the candidate and the next attempt sends the update again.
      await smartDeviceUpdateModel({ smartDeviceId }).save({ smartDevice }, inBackground);
      await updateRegistration(this.#sandbox, { registrationId: candidate });
      return smartDeviceId;
    } finally {
      // Emitted after a failure too, and when there was nothing to send, so listeners learn of the
      // end in every case.
      globalEvent.emit("notifications.endStartNotifications");
    }
  }

  /** Resolves at the first token, with the cloud's part still under way. Later tokens are sent too. */
  #startClient(): Promise<{ registered: Promise<string | undefined> }> {
    const { os, version } = this.#sandbox.device;
    // Other systems count as version 0 and so fail both version checks. On Android "8.1.0" gives
    // 8.1, which is enough for a channel.
    const androidVersion = os === "android" ? Number.parseFloat(version) : 0;
    const handle = push.init(clientOptions(androidVersion));
    this.#receiveFrom(handle);
    if (androidVersion >= 8) push.createChannel(channel).catch(logged("no notification channel"));

    return new Promise((resolve, reject) => {
      handle.on("registration", ({ registrationId }) => {
        const registered = this.#takeToken(registrationId);
        // Later tokens have nobody waiting for them, so a rejection is logged here. `init` still
        // sees the failure of the first one, as it awaits the same promise.
        registered.catch(logged("the push token did not reach the cloud"));
        // The promise is wrapped in an object because resolving with it directly would wait for
        // the cloud as well, within the time limit for the token.
        resolve({ registered });
      });
      handle.on("error", async ({ message }) => {
        console.warn("the push client failed", message);
        const hasStore =
          os === "android" ? await installedApps.isInstalled("com.android.vending") : undefined;
        if (hasStore === false) local.set("googlePlayStoreIsAvailable", "false");
        // Has no effect once a token has resolved the promise; a later error is then only logged
        // and the store looked up.
        reject(new Failure("refused", { error: "Error during init registration process" }));
      });
    });
  }

  #receiveFrom(handle: PushHandle): void {
    const { device, mintReport } = this.#sandbox;
    const finish = () => {
      if (device.os === "ios") push.finish().catch(logged("a push message was not finished"));
    };
    // Builds the handler for one kind of tap. `finish` runs even for a message that is malformed
    // or ignored, so that iOS is told of its end.
    const receive = (button?: Button, ignoredType?: string) => (message: PushMessage) => {
      const payload = readPayload(message);
      const isIgnored = ignoredType !== undefined && payload?.eventType === ignoredType;
      if (payload && !isIgnored) this.#inbox.handleNotificationData({ payload, button });
      finish();
    };
    handle.on("notification", receive());
    handle.on("reboot", receive("reboot"));
    handle.on("turnOffMotionAlerts", receive("turnOffMotionAlerts"));
    // A restart request has buttons on an iPhone: a tap beside them only opens the app.
    handle.on("com.apple.UNNotificationDefaultActionIdentifier", receive(undefined, NOTIF_TYPE.REBOOT));
    handle.on("reboot_later", () => {
      mintReport.logEvent("Notification: Reboot Router", { userAction: "do_later" });
      finish();
    });
  }

  async #takeToken(candidate: string | undefined): Promise<string | undefined> {
    this.#sandbox.notifications.initProcessedSuccessfully = true;
    if (candidate) {
      const { current } = await getRegistrationInfo(this.#sandbox).catch(() => ({ current: unregistered }));
      // The old token stays until the cloud has the new one.
      const registrationId = (current.smartDeviceId && current.registrationId) || candidate;
      // With "push-token-1" registered and "push-token-2" arriving, the candidate becomes the
      // second while `registrationId` stays the first. That difference is what makes `sendToken`
      // send an update.
      setRegistrationInfo(this.#sandbox, { candidate, current: { ...current, registrationId } });
    }
    return this.sendToken();
  }

  async #register(deviceToken: string): Promise<string> {
    const tokenType = this.#sandbox.device.os === "ios" ? TOKEN_TYPE.IOS : TOKEN_TYPE.ANDROID;
    await smartDeviceRegistrationModel.save({ smartDevice: { deviceToken, tokenType } }, inBackground);
    // The reply is read from the model after the save. Parsing throws if the id or the secret is
    // absent, so an incomplete reply is never stored, and further fields are dropped.
    const { smartDevice } = v.parse(Registered, smartDeviceRegistrationModel.attributes);
    await updateRegistration(this.#sandbox, smartDevice);
    return smartDevice.smartDeviceId;
  }
}

const logged = (what: string) => (error: unknown) => console.warn(what, messageOf(error));

/**
 * The callbacks "reboot", "reboot_later" and "turnOffMotionAlerts" are the event names that
 * `#receiveFrom` listens for, so both places have to change together.
 */
function clientOptions(androidVersion: number): PushOptions {
  const button = (callback: string, title: string, foreground = true) => ({
    callback,
    title,
    foreground,
    destructive: false,
  });
  const categories = {
    nodes: { yes: button("testConnectivity.routerOfflineFromAction", t("Let's Fix It")) },
    motionSense: { yes: button("turnOffMotionAlerts", t("Turn off motion alerts")) },
    VREX_REBOOT: {
      yes: button("reboot", t("Restart Now")),
      no: button("reboot_later", t("I'll do it later"), false),
    },
  };
  // Below Android 5 the spread of `false` adds nothing, and only the priority is set.
  return {
    android: { priority: 1, ...(androidVersion >= 5 && { icon: "notification_icon", iconColor: "navy" }) },
    ios: { alert: true, badge: true, sound: true, categories },
  };
}
