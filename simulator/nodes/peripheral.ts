import { type ActionPath, baseUrl, type VrexAnswer } from "../../src/corvex-lib/corvex-vrex/actions";
import { type Message, MessageReader, toPieces } from "../../src/shared/bluetooth/gatt";
import type { NewNode } from "./newNode";
import type { ParentRadio } from "./parentRadio";

/** What a node answers over Bluetooth, and whether it wants the admin password for it. */
const wantsPassword: Partial<Record<string, boolean>> = {
  "/core/IsServiceSupported": false,
  "/nodes/setup/GetInternetConnectionStatus": true,
  "/nodes/setup/GetWANDetectionStatus": true,
  "/nodes/setup/GetPortConnectionStatus": true,
  "/nodes/setup/GetMACAddress": true,
  "/nodes/setup/GetSerialNumber": true,
  "/nodes/setup/GetVersionInfo": true,
  "/nodes/setup/StartCloudProvisioning": true,
  "/nodes/setup/SetWANPort": false,
  "/nodes/bluetooth/BTSelfDisconnect": false,
  "/nodes/setup/GetDeviceID": false,
  "/nodes/plyvo/GetPlyvoPIN": false,
  "/nodes/plyvo/StartPlyvoClient": false,
  "/nodes/plyvo/GetSlaveSetupStatus": false,
} satisfies Partial<Record<ActionPath, boolean>>;

/** The phone's end of a link. */
export interface PhoneLink {
  notify(piece: Uint8Array): void;
  disconnected(): void;
}

type Central = PhoneLink | ParentRadio;

/** A node's Bluetooth side. It holds one link at a time. */
export class Peripheral {
  readonly #node: NewNode;
  #link: { central: Central; reader: MessageReader } | undefined;

  constructor(node: NewNode) {
    this.#node = node;
  }

  get central(): Central | undefined {
    return this.#link?.central;
  }

  /** False when the node cannot be heard, or somebody else is connected. */
  connect(central: Central): boolean {
    if (!this.#node.isOnAir || (this.#link && this.central !== central)) return false;
    this.#link = { central, reader: new MessageReader() };
    return true;
  }

  dropLink(): void {
    const { central } = this;
    this.#link = undefined;
    if (central && "disconnected" in central) central.disconnected();
  }

  /** The parent's radio keeps its link. */
  dropPhone(): void {
    if (this.central && "notify" in this.central) this.dropLink();
  }

  /** A piece of a request. After the last one the answer follows, unless the link has gone meanwhile. */
  write(piece: Uint8Array): void {
    const link = this.#link;
    const request = link?.reader.add(piece);
    if (!link || !request) return;
    this.#answer(request).then(
      (body) => {
        const pieces = toPieces({ headers: ["Content-Type:application/json; charset=utf-8"], body });
        if (this.#link === link && "notify" in link.central)
          for (const piece of pieces) link.central.notify(piece);
      },
      // A staged cut
      () => this.#link === link && this.dropLink(),
    );
  }

  async #answer({ headers, body }: Message): Promise<VrexAnswer> {
    const { router, serialNumber } = this.#node;
    const header = (name: string) =>
      headers.find((line) => line.startsWith(`${name}:`))?.slice(name.length + 1);
    const action = header("X-VREX-Action")?.replace(baseUrl, "") ?? "";
    const authorization = header("X-VREX-Authorization");
    router.world.log.add("bluetooth", `${serialNumber} ${action}`, { isSigned: authorization !== undefined });
    if (wantsPassword[action] === undefined) return { result: "_ErrorUnknownAction" };
    return router.answer(action, body, !wantsPassword[action] || router.account.accepts(authorization));
  }
}
