import { vrex } from "../../corvex-lib/corvex-vrex";
import type { DeviceInfo } from "../../corvex-lib/corvex-vrex/actions/core";
import type { DeviceEntry, GetDevicesOutput } from "../../corvex-lib/corvex-vrex/actions/devicelist";
import type { KeptAnswer } from "../../corvex-lib/corvex-vrex/cache";
import { t } from "../../runtime/text/translate";
import { cloud } from "../../vrex-js/cloud-rest";
import { findGroup } from "../models/registry";
import type { ConnectionRecord } from "./connectionRecord";
import type { Situation } from "./situation";

const deviceInfo = "/core/GetDeviceInfo";

/** The router as it was last seen, to name it when it cannot be reached */
export interface LastGood {
  authorityDevice?: DeviceEntry;
  authorityName?: string;
  /** Its model number */
  routerName?: string;
  serialNumber?: string;
  /** Of the cloud account */
  networks?: readonly unknown[];
  ssid?: string;
}

/** A network of the cloud account, as the list of networks holds it */
export interface NetworkModel {
  getAt(path: string): unknown;
  set(path: "status", status: "online" | "offline"): unknown;
}

/** What the app knows of its router without asking it, and two short questions to it. */
export class RouterInfo {
  readonly #situation: Situation;
  readonly #connection: ConnectionRecord;
  readonly lastGood: LastGood = {};

  constructor(situation: Situation, connection: ConnectionRecord) {
    this.#situation = situation;
    this.#connection = connection;
  }

  /** The router on the phone's network is the one in use from now on. */
  take(output: DeviceInfo): void {
    vrex.cache.keep(deviceInfo, { result: "OK", output });
    this.noteIsNodes(output);
    void this.#situation.credentials.merge({ serialNumber: output.serialNumber });
  }

  noteIsNodes(output = vrex.cache.deviceInfo): void {
    this.#situation.isNodesRouter = output !== undefined && vrex.isFeatureSupported("Node", output);
  }

  getCachedDeviceInfo(): KeptAnswer<DeviceInfo> | undefined {
    const answer = vrex.cache.data[deviceInfo] as KeptAnswer<DeviceInfo> | undefined;
    if (answer?.output) {
      const { modelNumber: routerName, hardwareVersion, serialNumber } = answer.output;
      Object.assign(this.lastGood, { routerName, serialNumber });
      // A setup shows the node that it sets up.
      if (!this.#situation.isSetup) this.#situation.sandbox.productConfig.init(routerName, hardwareVersion);
    }
    return answer;
  }

  async getCachedConnectionInfo(): Promise<void> {
    this.lastGood.ssid = await this.#connection.lastName();
  }

  /** After each refresh of the device list: the router's name is to be known before it can no longer be asked. */
  async getRouterInfo(): Promise<void> {
    const list = vrex.cache.data["/devicelist/GetDevices"]?.output as GetDevicesOutput | undefined;
    const { record } = this.#situation.credentials;
    if (list) {
      const authority = list.devices.find(({ isAuthority }) => isAuthority);
      if (authority) this.lastGood.authorityDevice = authority;
      this.lastGood.authorityName = authority?.friendlyName ?? "";
      const routerFriendlyName = this.lastGood.authorityName;
      if (record.routerFriendlyName !== routerFriendlyName) {
        void this.#situation.credentials.merge({ routerFriendlyName });
      }
    } else this.lastGood.authorityName = t("Your Router");
    this.getCachedDeviceInfo();
    await Promise.all([this.getCachedConnectionInfo(), this.#findNetworks()]);
  }

  /** Whether the router of one of the account's networks is online */
  async getRouterStatus(model: NetworkModel, force = false) {
    const networkId = model.getAt("networkAccountAssociation.network.networkId") as string;
    const known = model.getAt("status");
    const isHere = networkId === this.#situation.ownedNetworkId;
    const status = isHere
      ? "online"
      : !force && (known === "online" || known === "offline")
        ? known
        : await this.#askNetwork(networkId);
    model.set("status", status);
    return { status, model } as const;
  }

  /** Fails with the router's answer when it is not connected to the internet. */
  async getWanStatus() {
    const answer = await vrex.send("/router/GetWANStatus");
    const { wanStatus, wanIPv6Status } = answer.output;
    if (wanStatus === "Connected" || wanIPv6Status === "Connected") return answer;
    throw answer;
  }

  /** A router that is online can say whether its password is its first one. */
  async #askNetwork(networkId: string): Promise<"online" | "offline"> {
    const action = "/core/IsAdminPasswordDefault";
    const { token, clientId = "" } = this.#situation.credentials.record;
    const auth = vrex.getAuth(cloud.getAuth(clientId, token, networkId));
    try {
      await vrex.send(action, {}, { auth, noCaching: true, noRetries: true });
      return "online";
    } catch {
      return "offline";
    }
  }

  async #findNetworks(): Promise<void> {
    const { database } = this.#situation.sandbox;
    try {
      const kept = await database.cache.get<KeptNetworks>("associatedNetworks");
      if (kept?.networkAccountAssociations)
        this.lastGood.networks = Object.values(kept.networkAccountAssociations);
      else if (this.#situation.credentials.record.loginType === "cloud") {
        const networks = findGroup("accountModel")?.["associatedNetworks"] as AccountNetworks | undefined;
        const answer = await networks?.fetch();
        if (answer) this.lastGood.networks = answer.networkAccountAssociations;
      }
    } catch {
      // Nothing was ever kept, or the cloud does not answer: the overlays do without.
    }
  }
}

/** A kept list stands under its positions. */
interface KeptNetworks {
  networkAccountAssociations?: Record<string, unknown>;
}

interface AccountNetworks {
  fetch(): Promise<{ networkAccountAssociations: readonly unknown[] }>;
}
