import type { Device } from "./device";
import type { DeviceManager, ListChanges } from "./deviceManager";

type Callback = (changes: ListChanges) => void;

/** The nodes of a mesh, and who is connected to them */
export class Nodes {
  readonly #manager: DeviceManager;
  readonly #polls = new Map<Callback, ReturnType<typeof setInterval>>();

  constructor(manager: DeviceManager) {
    this.#manager = manager;
  }

  getAll(): Device[] {
    return this.#manager.devices.filter(({ nodeType }) => nodeType !== "");
  }

  /** The parent node; of a single router, the router itself */
  getMaster(): Device | undefined {
    return (
      this.getAll().find(({ nodeType }) => nodeType === "Master") ?? this.#manager.getCurrentAuthorityDevice()
    );
  }

  getSlaves(): Device[] {
    return this.getAll().filter(({ nodeType }) => nodeType === "Slave");
  }

  /** No node has the name, but for the one that is being renamed. */
  isNameUnique(name: string, ownID?: string): boolean {
    const wanted = name.trim().toLowerCase();
    return this.getAll().every(
      ({ deviceID, deviceName }) => deviceID === ownID || deviceName.toLowerCase() !== wanted,
    );
  }

  /** Looks who is connected to which node, and how well, until it is stopped for the same callback. */
  startNetworkConnectionsPolling(callback: Callback, interval: number): void {
    this.stopNetworkConnectionsPolling(callback);
    const look = async () => {
      const changes = await this.#manager.readConnections().catch(() => undefined);
      if (changes && this.#polls.get(callback) === timer) callback(changes);
    };
    const timer = setInterval(() => void look(), interval);
    this.#polls.set(callback, timer);
  }

  stopNetworkConnectionsPolling(callback: Callback): void {
    clearInterval(this.#polls.get(callback));
    this.#polls.delete(callback);
  }
}
