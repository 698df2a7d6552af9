import { scheduleTypeOf, scheduleTypes } from "../../../corvex-lib/corvex-util/week";
import type { DhcpReservation } from "../../../corvex-lib/corvex-vrex/actions/router";
import type { Answer } from "../../../corvex-lib/corvex-vrex/contract";
import {
  type ConnectionData,
  type Device,
  type DeviceData,
  deviceManager,
  preferredOf,
  shownName,
} from "../../../corvex-lib/device-manager";
import { type RuleMap, ruleSet } from "../../../corvex-lib/validation";
import { deviceListFields } from "../../../corvex-lib/vrex-field-config/deviceList";
import { markupText } from "../../../runtime/text/translate";
import { cloud } from "../../../vrex-js/cloud-rest";
import { Failure, failureOf } from "../../../vrex-js/failure";
import { cache } from "../../database";
import type { ErrorTable } from "../../errorHandler/errorTable";
import { services } from "../../services";
import { isSameDevice } from "../parentalControls/rules";
import { parentalControlSettings } from "../parentalControls/settings";
import { qosSettingsModel } from "../qos";
import { VantrelModel } from "../vantrelModel";
import { presentSurroundings, type Surroundings } from "./surroundings";

export interface ShownConnection extends Omit<ConnectionData, "wireless"> {
  /** Its place in the list */
  index: number;
  /** `ssid` and `radioSSID`: the network's name */
  wireless?: ConnectionData["wireless"] & { ssid?: string; radioSSID?: string };
  dhcpReservation?: DhcpReservation | undefined;
}

export interface DeviceAttributes extends Omit<DeviceData, "connections"> {
  connections: readonly ShownConnection[];
  preferredConnection: ShownConnection | undefined;
  /** The beginning of `deviceName` */
  shortFriendlyName: string;
  /** The main address */
  macAddress: string;
  isNodesRouter: boolean;
  /** The node on which the device hangs, in a mesh */
  parentName: string | undefined;
  isParentalControlled: boolean;
  isPrioritized: boolean;
  /** Other entries of the list that are the same device */
  multipleInterfaces: boolean;
  matchedDeviceIDs: readonly string[];
  /** Of the router itself: the update that waits for it; else empty */
  availableUpdate: object | "";
}

const failedReservation = { message: markupText("The reservation did not complete successfully.") };

/** One device of the home, or a node of the mesh. What is written goes through the device library. */
export class DeviceModel extends VantrelModel<DeviceAttributes> {
  override idAttribute = "deviceID";
  override setCommand = () => this.#write();
  override fieldConfig = deviceListFields;
  override validation = { deviceName: { required: true, noSurroundWhitespace: true } as const };
  override errorHandlerConfig: ErrorTable = {
    ErrorReservationDescriptionInvalid: failedReservation,
    ErrorReservationDescriptionTooLong: failedReservation,
    ErrorReservationsOverlap: {
      message: markupText("A reservation already exists for a device with this IP or MAC address."),
    },
  };
  #source: DeviceData | undefined;
  #surroundings: Surroundings | undefined;

  override initialize(attributes: Partial<DeviceAttributes> = {}): void {
    super.initialize({
      ...{ multipleInterfaces: false, matchedDeviceIDs: [], availableUpdate: "" },
      ...attributes,
    });
    this.preserveState();
    this.on("change:deviceName", this.#shorten, this);
  }

  /** The library's object for the device; nothing when the device has left the list. */
  getDevice(): Device | undefined {
    return deviceManager.getDeviceByID(this.id);
  }

  /** Shows the device as it is now. */
  follow(source: DeviceData, surroundings: Surroundings): void {
    const isNew = source !== this.#source;
    if (!isNew && surroundings === this.#surroundings) return;
    const placed = placedIn(source, surroundings);
    this.#show(isNew ? { ...source, deviceName: shownName(source.deviceName), ...placed } : placed);
    this.#source = source;
    this.#surroundings = surroundings;
  }

  /** Notes the other entries of the list that are the same device. */
  match(matchedDeviceIDs: readonly string[]): void {
    const isSame = isSameDevice(matchedDeviceIDs, this.attributes.matchedDeviceIDs);
    if (!isSame) this.#show({ matchedDeviceIDs, multipleInterfaces: matchedDeviceIDs.length > 0 });
  }

  /** Works out what the rules of other settings say about the device. */
  secondaryInit(): void {
    this.setControlled();
    this.setPrioritized();
  }

  setControlled(): void {
    const { rules, maxRuleMACAddresses } = parentalControlSettings.attributes;
    const addresses = (this.attributes.knownMACAddresses ?? []).slice(0, maxRuleMACAddresses);
    const rule = rules.find(({ macAddresses }) => isSameDevice(macAddresses, addresses));
    const isFiltering =
      rule !== undefined &&
      (scheduleTypeOf(rule.wanSchedule, rule.blockedURLs) !== scheduleTypes.free ||
        (rule.urlBlockedCategoryIDs ?? []).length > 0 ||
        !["default description", "Off"].includes(rule.description));
    this.#show({ isParentalControlled: isFiltering });
  }

  setPrioritized(): void {
    const { knownMACAddresses } = this.attributes;
    const isPrioritized = qosSettingsModel
      .get("deviceRules")
      .some(({ macAddress }) => knownMACAddresses.includes(macAddress));
    this.#show({ isPrioritized });
  }

  /** Keeps an address for the device; without one given, the present address of the connection. */
  reserve(index: number, ipAddress?: string): Promise<DhcpReservation> {
    return this.#handled(async () => (await this.#connection(index)).reserveDHCPAddress(ipAddress));
  }

  removeReservation(index: number): Promise<void> {
    return this.#handled(async () => (await this.#connection(index)).removeDHCPReservation());
  }

  /** Labels the device of the phone on which the app runs. */
  async setExtraInfo(): Promise<void> {
    const device = this.getDevice();
    const { labelPhone } = await import("./phone");
    if (device) await labelPhone(device);
  }

  /** The device has no read of its own: it comes with the list. */
  override async reread(): Promise<void> {
    await deviceManager.getDevices(true);
    const device = this.getDevice();
    if (device) this.follow(device.data, presentSurroundings());
  }

  override async readBack(): Promise<boolean> {
    const isSaved = await super.readBack();
    if (isSaved) this.#renameNetwork(this.get("deviceName"));
    return isSaved;
  }

  #show(attributes: Partial<DeviceAttributes>): void {
    const names = Object.keys(attributes) as (keyof DeviceAttributes)[];
    if (names.every((name) => attributes[name] === this.attributes[name])) return;
    this.set(attributes);
    this.preserveState();
    this.clearChanged();
  }

  #shorten(): void {
    this.set("shortFriendlyName", this.get("deviceName").slice(0, 19));
  }

  async #write(): Promise<Answer> {
    const { originalState: before, attributes } = this;
    const { deviceName, deviceIcon } = attributes;
    const device = await this.#known();
    // What was not edited here may have been changed on another phone, or be a stand-in for a name.
    await device.setUserDefinedNameAndIcon(
      deviceName === before?.deviceName ? undefined : deviceName,
      deviceIcon === before?.deviceIcon ? undefined : deviceIcon,
    );
    this.#renameNetwork(deviceName);
    return { result: "OK", output: {} };
  }

  /** A single router stands for its network, so the account shows the same name. */
  #renameNetwork(friendlyName: string): void {
    const { connectivity, authentication } = services();
    const { networkId } = connectivity?.getCredentials?.() ?? {};
    const isOwn = this.get("isAuthority") && !this.get("isNodesRouter");
    if (!isOwn || authentication?.loggedIn !== "cloud" || !networkId) return;
    const path = `/device-service/rest/networks/${encodeURIComponent(String(networkId))}`;
    cloud.send(path, "PUT", { network: { friendlyName } }).then(
      () => {
        void cache.remove("associatedNetworks");
        this.shared.emit("change:deviceName", this.shared, friendlyName);
      },
      // The next rename brings the two together again.
      () => {},
    );
  }

  /** A list from an earlier run is shown before the library knows the devices. */
  async #known(): Promise<Device> {
    if (!this.getDevice()) await deviceManager.getDevices();
    const device = this.getDevice();
    if (!device) throw new Failure("refused", { result: "ErrorUnknownDevice" });
    return device;
  }

  async #connection(index: number) {
    const connection = (await this.#known()).connections[index];
    if (!connection) throw new Failure("refused", { result: "ErrorDeviceOffline" });
    return connection;
  }

  async #handled<T>(action: () => Promise<T>): Promise<T> {
    try {
      return await action();
    } catch (failure) {
      this.errorHandler.receive(failureOf(failure), this, { source: "deviceListModel", method: "POST" });
      throw failure;
    }
  }
}

type Placed = "connections" | "preferredConnection" | "macAddress" | "isNodesRouter" | "parentName";

/** What a device shows of its surroundings */
function placedIn(
  { connections, knownMACAddresses }: DeviceData,
  { isNodesRouter, nodeNames, networkNames, reservations }: Surroundings,
): Pick<DeviceAttributes, Placed> {
  const shown = connections.map(({ wireless, ...connection }, index): ShownConnection => {
    const ssid = wireless && (networkNames[wireless.bssid] ?? networkNames[wireless.band]);
    const dhcpReservation = reservations.find(({ macAddress }) => macAddress === connection.macAddress);
    return {
      ...connection,
      index,
      ...(wireless && { wireless: { ...wireless, ...(ssid && { ssid, radioSSID: ssid }) } }),
      ...(dhcpReservation && { dhcpReservation }),
    };
  });
  const preferredConnection = preferredOf(shown);
  const parent = preferredConnection?.parentDeviceID;
  return {
    connections: shown,
    preferredConnection,
    macAddress: knownMACAddresses[0] ?? "",
    isNodesRouter,
    parentName: isNodesRouter && parent ? nodeNames[parent] : undefined,
  };
}

/** One reservation that is being edited */
export class DhcpModel extends VantrelModel<Partial<DhcpReservation> & { index?: number }> {
  override fieldConfig = deviceListFields;
  override validation: RuleMap = { ipAddress: ruleSet.ipAddress };
}
