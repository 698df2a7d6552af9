/*
 * Carries requests to a node over Bluetooth and hands back the answer to each. `connect` has to
 * succeed first, since it subscribes to the control point on which answers arrive. `exchange` then
 * fills the one waiting slot and writes the request piece by piece. Notifications settle that slot
 * through `#read`, while a lost connection, a failed write or the time limit rejects it. A failed
 * exchange closes the link, so going on takes a new `Link`.
 */
import type { VrexAnswer } from "../../corvex-lib/corvex-vrex/actions";
import { bluetoothLe, bytesToEncodedString, encodedStringToBytes } from "../../plugins/bluetooth-le";
import { inTime } from "../../runtime/inTime";
import { Failure, malformed } from "../../vrex-js/failure";
import { CONTROL_POINT, type Message, MessageReader, toPieces, VREX_DATA, VREX_SERVICE } from "./gatt";

/** Milliseconds for which a node may stay silent after a request */
const answerLimit = 15_000;

const notConnected = () => new Failure("lost", { result: "ErrorBTNotConnected" });

/** One Bluetooth connection to a node, for one request at a time. Once lost, it stays closed. */
export class Link {
  readonly address: string;
  /**
   * True from construction on, before `connect` has run: it means not yet lost, not connected.
   */
  isOpen = true;
  readonly #reader = new MessageReader();
  /**
   * Holds one request only. A second `exchange` started before the first has settled would replace
   * it here.
   */
  #waiting: { resolve(answer: VrexAnswer): void; reject(failure: Failure): void } | undefined;

  constructor(address: string) {
    this.address = address;
  }

  async connect(): Promise<void> {
    try {
      await bluetoothLe.connect(this.address);
      await bluetoothLe.discover(this.address);
      // The subscription settles only when a notification comes, so it gets a time limit of its
      // own.
      await inTime(this.#subscribe(), answerLimit);
    } catch (error) {
      console.warn("Bluetooth connection failed:", this.address, String(error));
      this.isOpen = false;
    }
    // The flag decides, not the catch: a disconnection while subscribing resolves without an error
    // but has cleared `isOpen`.
    if (this.isOpen) return;
    await this.close();
    throw notConnected();
  }

  /** Any failure ends the link: a late answer would be taken for that of the next request. */
  async exchange(request: Message, limit = answerLimit): Promise<VrexAnswer> {
    let timer: ReturnType<typeof setTimeout> | undefined;
    try {
      return await new Promise<VrexAnswer>((resolve, reject) => {
        // Filled before the first write, so that a quick answer finds someone waiting. The limit
        // covers writing and waiting together.
        this.#waiting = { resolve, reject };
        timer = setTimeout(() => reject(new Failure("lost", { error: "timeout" })), limit);
        this.#write(request).catch(() => reject(notConnected()));
      });
    } catch (failure) {
      await this.close();
      throw failure;
    } finally {
      clearTimeout(timer);
      this.#waiting = undefined;
    }
  }

  /** Never rejects. Resolves with what the central failed with, if it did. */
  async close(): Promise<unknown> {
    // Comes before the steps below, so that a pending request fails at once. `exchange` also gets
    // here with its promise already settled, and then the second rejection has no effect.
    this.#lose();
    let failure: unknown;
    // The second step runs even if the first fails. If both fail, the later error is returned.
    for (const step of ["disconnect", "close"] as const) {
      await bluetoothLe[step](this.address).catch((error: unknown) => {
        console.warn(`Bluetooth ${step} failed:`, this.address, String(error));
        failure = error;
      });
    }
    return failure;
  }

  #lose(): void {
    this.isOpen = false;
    this.#waiting?.reject(notConnected());
  }

  #subscribe(): Promise<void> {
    const to = { address: this.address, service: VREX_SERVICE, characteristic: CONTROL_POINT };
    return new Promise((resolve) => {
      bluetoothLe.subscribe(to, (notification) => {
        // The callback outlives the promise: data goes to the reader for as long as notifications
        // come, and the first one with another status settles the subscription.
        if (notification.status === "subscribedResult") return this.#read(notification.value);
        if (notification.status === "disconnected") this.#lose();
        resolve();
      });
    });
  }

  async #write(request: Message): Promise<void> {
    const to = { address: this.address, service: VREX_SERVICE, characteristic: VREX_DATA };
    // Each piece waits for the one before it, which keeps them in order.
    for (const piece of toPieces(request)) await bluetoothLe.write(to, bytesToEncodedString(piece));
  }

  #read(value: string): void {
    try {
      const message = this.#reader.add(encodedStringToBytes(value));
      if (!message) return;
      const answer = message.body as VrexAnswer;
      // Thrown only to reach the catch below, so that an answer without a text `result` ends like
      // an unreadable one. When nobody waits, either outcome is dropped.
      if (typeof answer.result !== "string") throw malformed();
      this.#waiting?.resolve(answer);
    } catch {
      this.#waiting?.reject(malformed());
    }
  }
}
