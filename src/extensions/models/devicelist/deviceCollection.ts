import { vrex } from "../../../corvex-lib/corvex-vrex";
import { type Device, deviceManager, type ListAnswer } from "../../../corvex-lib/device-manager";
import { create } from "../../../runtime/create";
import { device as phone } from "../../../runtime/device";
import { globalEvent } from "../../../runtime/globalEvent";
import { nextTask } from "../../../runtime/idle";
import { inTime } from "../../../runtime/inTime";
import { Collection } from "../../../runtime/mvc/collection";
import { withTools } from "../../../runtime/settings";
import { sleep } from "../../../runtime/sleep";
import { Failure, failureOf } from "../../../vrex-js/failure";
import { ErrorHandler } from "../../errorHandler/errorHandler";
import { services } from "../../services";
import { startUp } from "../coreTransactions";
import { firmwareUpdateCheck } from "../firmwareUpdateModel";
import { parentalControlSettings } from "../parentalControls/settings";
import { currentRouter, tolerant } from "../requests";
import type { Transaction } from "../transaction";
import { type DeviceAttributes, DeviceModel } from "./deviceModel";
import { listSettings } from "./listSettings";
import { nodesCollection } from "./nodes";
import { oneAtATime } from "./oneAtATime";
import { markOwnPhone } from "./ownPhone";
import { presentSurroundings } from "./surroundings";

declare module "../../../runtime/globalEvent" {
  interface GlobalEvents {
    /** A poll of the device list has failed, of which the user is not told. */
    devicePollFailed: [];
  }
}

/** The whole list as it was shown last, for the next start */
const keptList = "/devicelist/allDevices";
const readLimit = 20_000;
const nodesInterval = 20_000;

const nameOf = ({ attributes }: DeviceModel): string =>
  (attributes.deviceName ?? attributes.friendlyName ?? "").toLowerCase();

/** All devices on the router's network, and the nodes of the mesh. It follows the device library. */
class DeviceCollection extends Collection<DeviceModel> {
  readonly type = "collection";
  readonly errorHandler = new ErrorHandler({ source: this });
  override model = DeviceModel;
  override comparator = (a: DeviceModel, b: DeviceModel) =>
    nameOf(a) < nameOf(b) ? -1 : nameOf(a) > nameOf(b) ? 1 : 0;
  /** A forced read has ended, well or not. */
  isFirstFetchDone = false;
  /** The router whose devices are shown */
  #router = "";
  #starting: Promise<ListAnswer> | undefined;
  /** What was stored last */
  #shown: readonly DeviceAttributes[] = [];

  override initialize(): void {
    super.initialize();
    deviceManager.on("poll", (answer) => void this.#takePoll(answer));
    deviceManager.on("pollFailed", () => globalEvent.emit("devicePollFailed"));
  }

  /**
   * Without a mode: the first read after a sign-in. `true`: a forced read. Any other: the read of a start that has
   * shown kept answers before.
   */
  init(mode?: true | "updateCache" | "cachedStartup"): Promise<ListAnswer> {
    if (mode === true) return this.fetch();
    this.#starting ??= this.#start(mode ? listSettings : startUp).finally(() => {
      this.#starting = undefined;
    });
    return tolerant(this.#starting);
  }

  /** Asks the router for its devices now. The time limit includes the wait for earlier requests. */
  fetch(): Promise<ListAnswer> {
    return tolerant(inTime(this.#nextRead(), readLimit, noAnswer));
  }

  readonly #nextRead = oneAtATime(() => inTime(this.#read(), readLimit, noAnswer));

  forceUpdate(): Promise<ListAnswer> {
    return this.fetch();
  }

  /** Also asks who is connected to which node, and goes on asking. */
  async forceNodesUpdate(): Promise<ListAnswer> {
    vrex.cache.clear("/nodes/networkconnections/GetNodesWirelessNetworkConnections");
    const answer = await this.forceUpdate();
    this.startNodesConnectionPolling();
    return answer;
  }

  startNodesConnectionPolling(): void {
    deviceManager.nodes.startNetworkConnectionsPolling(this.#takeNodes, nodesInterval);
  }

  stopNodesConnectionPolling(): void {
    deviceManager.nodes.stopNetworkConnectionsPolling(this.#takeNodes);
  }

  /** Starts the interval anew. Outside of a setup the iPhone's native host looks at the list itself. */
  setupDeviceManager(): void {
    const isOurs = phone.os !== "ios" || services().connectivity?.isSetup === true;
    deviceManager.setOptions({
      doPolling: isOurs && !(withTools && window.noPolling),
      pollingFrequencyMs: 120_000,
      notifyWithChanges: true,
      notifyOnEveryPoll: true,
      disableRevision: true,
    });
  }

  /** Removes offline devices from the router's list; without ids all of them. Gives the ids of those that went. */
  clear(deviceIDs?: string[]): Promise<string[]> {
    return deviceManager.deleteOfflineDevices(deviceIDs);
  }

  isDeviceCollectionInitialized(): boolean {
    return this.isFirstFetchDone || this.length > 0;
  }

  /** From now on the router's own record shows which update waits for it. */
  listenToFirmwareUpdateCheck(): void {
    firmwareUpdateCheck.on("change", this.#markUpdate, this);
    this.#markUpdate();
  }

  /** By any of its addresses: by cable a device has another one than on Wi-Fi. */
  getByAddress(macAddress: string): DeviceModel | undefined {
    const wanted = macAddress.toUpperCase();
    return this.find((device) =>
      device.get("knownMACAddresses").some((address) => address.toUpperCase() === wanted),
    );
  }

  /** Removes a child node from the list as soon as it is offline. */
  async removeChildNode(deviceID: string): Promise<void> {
    for (let reads = 1; ; reads++) {
      const node = await this.getSlaveNodeByID(deviceID);
      if (!node) return;
      if (!node.isOnline) {
        await deviceManager.deleteOfflineDevices([deviceID]);
        return;
      }
      if (reads > 3) throw new Failure("refused", { error: `child node status::${node.isOnline}` });
      await sleep(20_000);
    }
  }

  async getSlaveNodeByID(deviceID: string): Promise<Device | undefined> {
    await this.look();
    return deviceManager.getDeviceByID(deviceID);
  }

  /** Like `fetch`, but the user is not told of a failure. */
  async look(): Promise<ListAnswer> {
    const answer = await deviceManager.getDevices(true);
    await nextTask();
    this.parse(answer);
    return answer;
  }

  /** The devices and the settings that they show something of are read side by side. */
  async #start(settings: Transaction): Promise<ListAnswer> {
    // The same router's devices stay until its new answer is there.
    if (currentRouter() !== this.#router) deviceManager.reset();
    this.setupDeviceManager();
    this.#showKept();
    const [list, read] = await Promise.allSettled([deviceManager.init(), settings.fetch()]);
    if (list.status === "rejected") {
      if (settings === listSettings) this.#fail(list.reason);
      throw list.reason;
    }
    const isTaken = this.parse(list.value);
    const step = settings === listSettings ? "cachedStartup" : "parseInitialDevicelist";
    if (!isTaken) console.warn(`DeviceCollection :: Got 0 devices on ${step}, Omitting response`);
    if (read.status === "rejected") throw read.reason;
    if (!isTaken && settings === listSettings) throw new Failure("refused", { result: "ErrorNoDevices" });
    return list.value;
  }

  /** What the last run has shown is on the screen at once. Another router's devices go. */
  #showKept(): void {
    const router = currentRouter();
    if (router === this.#router && this.length > 0) return;
    this.#router = router;
    const kept = (vrex.cache.data[keptList]?.output ?? []) as DeviceAttributes[];
    if (kept.length + this.length === 0) return;
    this.reset(kept);
    this.#announce([]);
  }

  /** An answer that comes too late for the one who asked is still news. */
  async #read(): Promise<ListAnswer> {
    try {
      return await this.look().finally(() => {
        this.isFirstFetchDone = true;
      });
    } catch (failure) {
      this.#fail(failureOf(failure));
      throw failure;
    }
  }

  /** In steps: with hundreds of devices each takes its time, and a finger may be on the screen. */
  async #takePoll(answer: ListAnswer): Promise<void> {
    await nextTask();
    globalEvent.emit("refreshCache");
    await nextTask();
    // The transaction tells the user itself when it fails.
    await startUp.fetch().catch(() => {});
    await nextTask();
    this.parse(answer);
  }

  readonly #takeNodes = (answer: ListAnswer): void => {
    globalEvent.emit("refreshCache");
    this.parse(answer);
  };

  /**
   * Brings the list up to what the library knows now. False for an empty answer, which is none: the router itself is
   * always there.
   */
  parse(answer: ListAnswer): boolean {
    if ((Array.isArray(answer) && answer.length === 0) || deviceManager.devices.length === 0) return false;
    this.#follow();
    parentalControlSettings.verifyRuleMatchDevices(this);
    for (const model of this.models) model.secondaryInit();
    this.setMatchDevices();
    this.#keepChanges();
    void this.setExtraDeviceInfo();
    this.#announce(answer);
    if (vrex.isFeatureSupported("Node")) void nodesCollection.fetch().catch(() => {});
    return true;
  }

  /** Known devices are updated in place. */
  #follow(): void {
    const surroundings = presentSurroundings();
    const models = deviceManager.devices.map((device) => {
      const model = this.get(device.deviceID) ?? create(DeviceModel);
      model.follow(device.data, surroundings);
      return model;
    });
    const isSame = models.length === this.length && models.every((model) => this.get(model.id) === model);
    if (isSame) return;
    this.reset(models);
    this.#markUpdate();
  }

  /** A quiet poll sorts and stores nothing. */
  #keepChanges(): void {
    const shown = this.map(({ attributes }) => attributes);
    const isSame = shown.length === this.#shown.length && shown.every((one, at) => one === this.#shown[at]);
    if (isSame) return;
    this.sort();
    this.#shown = this.map(({ attributes }) => attributes);
    vrex.cache.keep(keptList, { result: "OK", output: this.#shown });
  }

  /** A device that is there by cable and on Wi-Fi is listed twice. */
  setMatchDevices(): void {
    const matches = new Map<string, string[]>();
    for (const { deviceID, matchedDeviceIDs } of deviceManager.matchDevices()) {
      const all = [...matchedDeviceIDs, deviceID];
      for (const id of all)
        matches.set(
          id,
          all.filter((other) => other !== id),
        );
    }
    for (const model of this.models) model.match(matches.get(model.get("deviceID")) ?? []);
  }

  setExtraDeviceInfo(): Promise<void> {
    return markOwnPhone(this.models);
  }

  #markUpdate(): void {
    const update = firmwareUpdateCheck.get("availableUpdate") || "";
    const router = this.find((model) => model.get("isAuthority"));
    router?.set("availableUpdate", update, { silent: true });
    router?.emit("change:availableUpdate", router, update);
  }

  #announce(answer: ListAnswer): void {
    this.emit("collectionSync", this, answer);
    this.emit("sync", this, answer);
  }

  #fail(failure: Failure = noAnswer()): void {
    this.errorHandler.receive(failure, this, { source: "deviceListCollection" });
  }
}

const noAnswer = () => new Failure("lost", { result: "_ErrorUnexpected", error: "timeout" });

export const deviceCollection = create(DeviceCollection);
