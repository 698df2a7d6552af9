import type { DiscoveredNode } from "../../corvex-lib/corvex-vrex/actions/nodes/bluetooth";
import { ble } from "../bluetooth";

const weakestSignal = -127;

/** The nodes that the parent's radio has found, strongest first. The node store holds the list. */
class NimbraList {
  #position = 0;
  #blacklist = ble.get("N2NBlacklistCache") ?? {};

  get length(): number {
    return ble.get("N2NNodeCache")?.length ?? 0;
  }

  set(found: readonly DiscoveredNode[]): void {
    this.#position = 0;
    const nodes = found
      .map(({ address = "", macAddress = address, rssi = weakestSignal }) => ({ macAddress, rssi }))
      .filter(({ macAddress }) => macAddress && !this.#blacklist[macAddress]);
    ble.set({ N2NNodeCache: nodes.sort((a, b) => b.rssi - a.rssi) });
  }

  current() {
    return ble.get("N2NNodeCache")?.[this.#position];
  }

  /** After the last node comes the first again, and every node gets a new chance in later scans. */
  next() {
    this.#position++;
    if (this.#position >= this.length) {
      this.#position = 0;
      if (this.length > 0) ble.set({ N2NBlacklistCache: {} });
    }
    return this.current();
  }

  blacklist(macAddress: string): void {
    const known = ble.get("N2NBlacklistCache") ?? this.#blacklist;
    ble.set({ N2NBlacklistCache: { ...known, [macAddress]: true } });
  }

  refreshBlacklist(): void {
    this.#blacklist = ble.get("N2NBlacklistCache") ?? {};
  }

  reset(): void {
    this.set([]);
  }
}

export const nimbraList = new NimbraList();
