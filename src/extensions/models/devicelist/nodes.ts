import type { Answer } from "../../../corvex-lib/corvex-vrex/contract";
import {
  type ConnectionData,
  type Device,
  type DeviceData,
  deviceManager,
  preferredOf,
} from "../../../corvex-lib/device-manager";
import { deviceListFields } from "../../../corvex-lib/vrex-field-config/deviceList";
import { create } from "../../../runtime/create";
import { Collection } from "../../../runtime/mvc/collection";
import { t } from "../../../runtime/text/translate";
import { Failure } from "../../../vrex-js/failure";
import { firmwareUpdateCheck } from "../firmwareUpdateModel";
import { VantrelModel } from "../vantrelModel";

export interface NodeAttributes
  extends Pick<
    DeviceData,
    "deviceID" | "isAuthority" | "deviceName" | "model" | "unit" | "deviceIcon" | "isOnline" | "backhaulInfo"
  > {
  /** The first one; empty while the node is offline */
  connection: Partial<ConnectionData>;
  preferredConnection: ConnectionData | undefined;
  /** The entry of the update check that is for this node; empty without an update */
  availableUpdate: object | "";
}

/** A node of the mesh. Its name is also the place where it stands. */
export class NodeModel extends VantrelModel<NodeAttributes> {
  override idAttribute = "deviceID";
  override getCommand = async () => answerOf(this.#latest());
  override setCommand = () => this.#write();
  override fieldConfig = { deviceName: deviceListFields["deviceName"] ?? {} };
  override validation = {
    deviceName: {
      required: true,
      noSurroundWhitespace: true,
      fn: (name: unknown) =>
        name && !deviceManager.nodes.isNameUnique(String(name), this.id)
          ? t("The name has already been used, try another one!")
          : undefined,
    } as const,
  };

  get #device(): Device | undefined {
    return deviceManager.getDeviceByID(this.id);
  }

  override async reread(): Promise<void> {
    await deviceManager.getDevices(true);
    await super.reread();
  }

  /** A save whose answers were lost has ended before the location. */
  override async readBack(): Promise<boolean> {
    const isNamed = await super.readBack();
    if (isNamed) this.#device?.setUserDefinedLocation(this.get("deviceName")).catch(() => {});
    return isNamed;
  }

  /** Another phone may have removed the node: then its screen keeps what it shows. */
  #latest(): NodeAttributes {
    const device = this === masterNode ? deviceManager.nodes.getMaster() : this.#device;
    if (!device) throw notListed();
    return attributesOf(device);
  }

  async #write(): Promise<Answer> {
    const device = this.#device;
    if (!device) throw new Failure("refused", { result: "ErrorUnknownDevice" });
    const name = this.get("deviceName");
    await device.setUserDefinedNameAndIcon(name);
    await device.setUserDefinedLocation(name);
    return answerOf({});
  }
}

function attributesOf({ data }: Device): NodeAttributes {
  const { deviceID, isAuthority, deviceName, model, unit, deviceIcon, isOnline } = data;
  const { connections, backhaulInfo } = data;
  return {
    ...{ deviceID, isAuthority, deviceName, model, unit, deviceIcon, isOnline },
    connection: connections[0] ?? {},
    availableUpdate: updateOf(deviceID),
    preferredConnection: preferredOf(connections),
    backhaulInfo,
  };
}

function updateOf(deviceID: string): object | "" {
  const nodes = firmwareUpdateCheck.get("firmwareUpdateStatus") || [];
  return nodes.find((node) => node.deviceUUID === deviceID && node.availableUpdate) ?? "";
}

/** It names no error: there is nothing to tell the user. */
const notListed = () => new Failure("refused");

const answerOf = (output: object): Answer => ({ result: "OK", output });

const byName = (a: Device, b: Device): number =>
  a.deviceName < b.deviceName ? -1 : a.deviceName > b.deviceName ? 1 : 0;

/** The parent node, then its child nodes by name */
class NodesCollection extends Collection<NodeModel> {
  override model = NodeModel;

  /** Follows the device library. Rejects while that knows no router. */
  async fetch(): Promise<Answer<NodeAttributes[]>> {
    const authority = deviceManager.getCurrentAuthorityDevice();
    if (!authority) throw notListed();
    const nodes = [authority, ...deviceManager.nodes.getSlaves().sort(byName)].map(attributesOf);
    this.merge(nodes);
    for (const node of this.models) node.preserveState();
    const answer = { result: "OK", output: nodes } as const;
    this.emit("collectionSync", this, answer);
    this.emit("sync", this, answer);
    return answer;
  }

  getSlaveBySerialNumber(serialNumber: string): NodeModel | undefined {
    return this.find((node) => node.get("unit.serialNumber") === serialNumber);
  }

  /** From now on the nodes show which update waits for them. */
  listenToFirmwareUpdateCheck(): void {
    firmwareUpdateCheck.on("change", this.#markUpdates, this);
    this.#markUpdates();
  }

  #markUpdates(): void {
    for (const node of this.models) {
      const update = updateOf(node.get("deviceID"));
      node.set("availableUpdate", update, { silent: true });
      node.emit("change:availableUpdate", node, update);
    }
  }
}

export const nodesCollection = create(NodesCollection);
export const masterNode: NodeModel = create(NodeModel);
