import { findRouters } from "./hostSearch";
import type { Phone } from "./phone";

interface Message {
  type?: string;
  key?: string;
  data?: unknown;
  id?: number;
  path?: string;
}

/** The iPhone's native host: it keeps every message that it gets in the log and can be made to send any event. */
export class NativeHost {
  readonly #phone: Phone;
  /** It has screens of its own, and says itself when the web view is to move. */
  hasScreens = false;

  constructor(phone: Phone) {
    this.#phone = phone;
  }

  receive(action: string, message: unknown): void {
    const { type, key = "", data, id, path } = (message ?? {}) as Message;
    // An iPhone has the kit for usage reports in its host.
    if (type === "mint") {
      this.#phone.exec("MintPlugin", key, data as unknown[]).catch(() => {});
      return;
    }
    this.#phone.world.log.add("host", action, message);
    if (this.hasScreens) return;
    if (action === "navigateNativeView") this.send("navigateFromNative", { path });
    // It decides on the first screen.
    else if (message === "deviceReady") this.send("navigateFromNative", { path: "page/vantrel_login" });
    else if (type === "discovery") void this.#search(id);
  }

  async #search(id: number | undefined): Promise<void> {
    const { world, wifi } = this.#phone;
    this.send("discoveryResults", { id, results: await findRouters(world.routersOn(wifi)) });
  }

  send(name: string, fields: Record<string, unknown> = {}): void {
    this.#phone.events.emit("hostEvent", name, fields);
  }
}
