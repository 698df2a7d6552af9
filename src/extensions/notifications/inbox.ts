import * as v from "valibot";
import { treatAsModel } from "../../corvex-lib/corvex-util/nodes";
import { messageOf } from "../../runtime/failures";
import type { Sandbox } from "../../runtime/sandbox";
import { areNotificationsHeld } from "../connectivity/alertHold";
import { isOfOtherHome } from "../connectivity/nodes";
import { verifyTokenModel } from "../models/account/notifications";
import type { Handling } from "./handling";
import { NOTIF_TYPE, NOTIFICATIONS_PAYLOAD, NOTIFICATIONS_STACK } from "./notificationStrings";
import { type Arrival, NetworkDevice, type NotificationPayload, Timestamp } from "./payload";
import { getRegistrationInfo, inBackground, updateRegistration } from "./registrationInfo";

const Processed = v.array(v.object({ utcTimestamp: Timestamp, eventType: v.string() }));
const processedLimit = 5;
const HeldPayloads = v.array(v.object({ networkDevice: NetworkDevice, utcTimestamp: Timestamp }));
/** Far more networks than an account has: a flood of made-up ids must not fill the store. */
const heldLimit = 50;

/** Decides whether an arriving notification is handled, held or dropped. */
export class Inbox {
  readonly #sandbox: Sandbox;
  readonly #handling: Handling;
  /** The one notification that waits until the app is ready; a newer one replaces it. */
  #notificationWaiting: Arrival | undefined;
  #queue: Promise<void> = Promise.resolve();

  constructor(sandbox: Sandbox, handling: Handling) {
    this.#sandbox = sandbox;
    this.#handling = handling;
  }

  handleNotificationData(arrival: Arrival): void {
    const { appHasStarted, appIsPaused, afterTransaction } = this.#sandbox.notifications;
    const { eventType, verificationToken } = arrival.payload;
    const isEarlyRestart = eventType === NOTIF_TYPE.REBOOT && !afterTransaction;
    if (isEarlyRestart || !appHasStarted || appIsPaused) this.#notificationWaiting = arrival;
    // A phone that registers on the sign-up screen would stay unverified until the app's next start.
    else if (!this.#manageNotification(arrival) && verificationToken) this.#notificationWaiting = arrival;
  }

  /** The app's state has changed: the waiting notification may be taken now. */
  release(): void {
    const waiting = this.#notificationWaiting;
    if (waiting && this.#manageNotification(waiting)) this.#notificationWaiting = undefined;
  }

  removePayloadFromStack(networkId: string): void {
    this.#enqueue(async () => {
      const held = await this.#readHeld();
      const others = held.filter(({ networkDevice }) => networkDevice.networkId !== networkId);
      if (others.length === held.length) return;
      if (others.length > 0) this.#sandbox.storage.set(NOTIFICATIONS_PAYLOAD, others);
      else this.#sandbox.storage.remove(NOTIFICATIONS_PAYLOAD);
    });
  }

  /** False: the notification cannot be taken yet. */
  #manageNotification(arrival: Arrival): boolean {
    const { loginType } = this.#sandbox.connectivity.getCredentials();
    const { payload } = arrival;
    if (loginType !== "local" && payload.eventType === NOTIF_TYPE.ROUTER_OFFLINE) {
      if (treatAsModel(payload.networkDevice?.model))
        this.#enqueue(() => this.#storeNotificationPayload(payload));
      if (!isOfOtherHome(this.#sandbox, payload.networkDevice)) return true;
    }
    const isTaken =
      loginType === "local" ||
      payload.eventType === NOTIF_TYPE.WAN_CHANGED ||
      (loginType === "cloud" && this.#isForAccount(payload));
    if (isTaken) this.#enqueue(() => this.#handleNotification(arrival));
    return isTaken;
  }

  #isForAccount({ eventType, verificationToken }: NotificationPayload): boolean {
    if (verificationToken !== undefined) return true;
    if (eventType === NOTIF_TYPE.REBOOT) return this.#sandbox.notifications.afterTransaction;
    return Object.values<string | undefined>(NOTIF_TYPE).includes(eventType);
  }

  /** The stored lists are read and written in steps, so notifications take turns. */
  #enqueue(work: () => Promise<void>): void {
    this.#queue = this.#queue.then(work).catch(logDropped);
  }

  async #handleNotification(arrival: Arrival): Promise<void> {
    await getRegistrationInfo(this.#sandbox);
    const { eventType, utcTimestamp, verificationToken } = arrival.payload;
    if (eventType === undefined) {
      if (verificationToken) this.#verify(verificationToken).catch(logDropped);
      return;
    }
    if (areNotificationsHeld()) return;
    const { storage } = this.#sandbox;
    const processed = await storage.get(NOTIFICATIONS_STACK, Processed).catch(() => []);
    if (processed.some((entry) => entry.eventType === eventType && entry.utcTimestamp === utcTimestamp))
      return;
    storage.set(NOTIFICATIONS_STACK, [...processed, { utcTimestamp, eventType }].slice(-processedLimit));
    // The handling waits for timers and for the user: the next notification does not.
    this.#handling.handle(arrival).catch(logDropped);
  }

  async #verify(verificationToken: string): Promise<void> {
    const verification = { status: "ACCEPTED", type: "SMART_DEVICE" };
    await verifyTokenModel({ verificationToken }).save({ verification }, inBackground);
    await updateRegistration(this.#sandbox, { hasVerifiedToken: true });
  }

  /** Keeps the first notification of each offline mesh for the list of networks. */
  async #storeNotificationPayload({ networkDevice, utcTimestamp }: NotificationPayload): Promise<void> {
    const held = await this.#readHeld();
    if (held.some((entry) => entry.networkDevice.networkId === networkDevice?.networkId)) return;
    this.#sandbox.storage.set(
      NOTIFICATIONS_PAYLOAD,
      [...held, { networkDevice, utcTimestamp }].slice(-heldLimit),
    );
  }

  #readHeld() {
    return this.#sandbox.storage.get(NOTIFICATIONS_PAYLOAD, HeldPayloads).catch(() => []);
  }
}

const logDropped = (error: unknown) => console.warn("a notification was dropped", messageOf(error));
