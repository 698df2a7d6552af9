import type { Phone } from "./phone";

/** The iPhone's native host: it keeps every message that it gets in the log and can be made to send any event. */
export class NativeHost {
  readonly #phone: Phone;
  /** It has screens of its own, and says itself when the web view is to move. */
  hasScreens = false;

  constructor(phone: Phone) {
    this.#phone = phone;
  }

  receive(action: string, message: unknown): void {
    this.#phone.world.log.add("host", action, message);
    if (action === "navigateNativeView" && !this.hasScreens) {
      this.send("navigateFromNative", { path: (message as { path: string }).path });
    }
  }

  send(name: string, fields: Record<string, unknown> = {}): void {
    this.#phone.events.emit("hostEvent", name, fields);
  }
}
