import { vrex } from "../../corvex-lib/corvex-vrex";
import { hasNetworkManager, networkManager } from "../../plugins/network-manager";
import { shown } from "../../runtime/screens";
import { session } from "../../runtime/store";
import { cloud } from "../../vrex-js/cloud-rest";
import { network } from "../utils/shared";
import type { ConnectionRecord } from "./connectionRecord";
import type { Connectivity } from "./connectivity";
import { type NetworkChangeInfo, NetworkReports } from "./networkReports";
import type { Situation } from "./situation";

declare module "../../runtime/globalEvent" {
  interface GlobalEvents {
    /** The phone has no connection, or has one again. */
    offline: [];
    online: [];
    networkChangeStarted: [];
    /** The phone has moved, and the way to the router is known again. */
    networkChange: [change?: NetworkChangeInfo];
    networkChangeFinished: [];
    /** The same while the app itself has cut the phone off */
    networkChangeDuringInterruption: [change: NetworkChangeInfo];
  }
}

/** An address on the new network takes a moment. */
const settleTime = 2000;
const longestSearch = 15_000;
/** One move often brings several reports. */
const burst = 1500;
const announceTime = 2000;

/** Follows the phone from network to network: finds the router again, then tells the rest of the app. */
export class NetworkChange {
  readonly #situation: Situation;
  readonly #manager: Connectivity;
  readonly #connection: ConnectionRecord;
  readonly reports: NetworkReports;
  #last: NetworkChangeInfo = { ssid: "", ipAddress: "", networkType: "" };
  /** The latest move. An older one has nothing more to say. */
  #move = {};
  #search: ReturnType<typeof setTimeout> | undefined;
  #cap: ReturnType<typeof setTimeout> | undefined;
  #announcement: ReturnType<typeof setTimeout> | undefined;

  constructor(situation: Situation, manager: Connectivity, connection: ConnectionRecord) {
    this.#situation = situation;
    this.#manager = manager;
    this.#connection = connection;
    this.reports = new NetworkReports((report) => void this.hear(report));
  }

  /** Whether a report differs from the one before, whose place it takes. A phone that names no network has moved. */
  isNew(report: NetworkChangeInfo): boolean {
    const last = this.#last;
    this.#last = { ...last, ...report };
    const { ssid, ipAddress, networkType } = report;
    const isOther = ssid !== last.ssid;
    if (isOther && this.#connection.radios.some(({ settings }) => settings.ssid === ssid)) {
      this.#connection.setSSID(ssid);
    }
    return (
      !ssid ||
      isOther ||
      (!!ipAddress && ipAddress !== last.ipAddress) ||
      (!!networkType && networkType !== last.networkType)
    );
  }

  async hear(report: NetworkChangeInfo): Promise<void> {
    const { sandbox, isInterrupted, isSetup } = this.#situation;
    const { device, setupConnectivity } = sandbox;
    await this.#manager.setNavigatorConnectionType();
    // Before the first screen there is nothing to lay a message over.
    if (!isInterrupted && shown.path) this.#manager.checkConnection();
    setupConnectivity.forcedTempWifi = false;
    if (!this.#manager.appHasStarted) return;
    if (device.os === "android") {
      setupConnectivity.forcedTempWifi = report.forced === true && report.connected === true;
    }

    report.hasChanged = this.isNew(report);
    // Android reports at every start where the phone is.
    const isFirst = !this.#situation.hasSettled && device.os !== "ios";
    const isWhereItWas = isFirst && (report.ssid || null) === (this.#manager.getLastSsid() || null);
    if (isWhereItWas) await this.#stay(report);
    else if (report.hasChanged && isSetup) await setupConnectivity.networkChange(report);
    else if (report.hasChanged) this.#follow(report);
  }

  /** The search that began with the app is for this very network. */
  async #stay(report: NetworkChangeInfo): Promise<void> {
    const move = this.#begin();
    const { discoveredRouters } = this.#situation.sandbox;
    if (discoveredRouters.discoveryStarted) await discoveredRouters.search();
    await this.#arrive(move, report);
  }

  /** Nothing leaves until it is clear where the phone is. */
  #follow(report: NetworkChangeInfo): void {
    const { sandbox, credentials } = this.#situation;
    const move = this.#begin();
    const arrive = () => this.#arrive(move, report);
    const isLocal = credentials.record.loginType === "local";
    vrex.pause();
    cloud.pause();
    this.#cap = setTimeout(arrive, longestSearch);
    this.#search = setTimeout(() => {
      const options = { networkChange: true, ...(isLocal && { useCache: false }) };
      void sandbox.discoveredRouters.clearAndSearch(options).then(arrive);
    }, settleTime);
  }

  #begin(): object {
    clearTimeout(this.#cap);
    clearTimeout(this.#search);
    this.#move = {};
    return this.#move;
  }

  async #arrive(move: object, report: NetworkChangeInfo): Promise<void> {
    if (this.#move !== move) return;
    clearTimeout(this.#cap);
    await this.#manager.checkForVrexRouter().catch(() => {});
    if (this.#move !== move) return;
    vrex.resume();
    cloud.resume();
    if (this.#situation.isInterrupted) {
      this.#situation.sandbox.globalEvent.emit("networkChangeDuringInterruption", report);
    } else this.announceSoon(report);
  }

  /** Of a burst, the last report is announced. */
  readonly announceSoon = (report: NetworkChangeInfo): void => {
    clearTimeout(this.#announcement);
    this.#announcement = setTimeout(() => void this.announce(report), burst);
  };

  async announce(report: NetworkChangeInfo): Promise<void> {
    const { sandbox, hasSettled, isSetup } = this.#situation;
    const { globalEvent, mintReport } = sandbox;
    mintReport?.leaveBreadcrumb(`Network Change: ${JSON.stringify(report)}`);
    console.log("Network Change", report);
    if (shown.path === "vantrel_setup") {
      const mustStartOver = report.hasChanged && !isSetup && hasSettled;
      globalEvent.emit(mustStartOver ? "restartApp" : "uiInterruptionStarted");
    }
    if (hasNetworkManager()) {
      void networkManager.getSSID().then((ssid) => ssid && session.set("ssid", ssid));
    }
    if (!this.#manager.appHasStarted) return;
    globalEvent.emit("networkChangeStarted");
    await new Promise((resolve) => setTimeout(resolve, announceTime));
    this.#finish(report);
  }

  #finish(report: NetworkChangeInfo): void {
    const { sandbox, credentials, isSetup, hasSettled } = this.#situation;
    const { authentication, globalEvent } = sandbox;
    if (report.hasChanged) {
      network.setId();
      vrex.setOptions({ callUUID: String(network.id) });
    } else if (report.connected && hasSettled) this.#manager.endReconnect();
    this.#manager.clearAlerts();

    if (this.#manager.loggedIn) this.#manager.iceMachine?.service.send("START");
    else if (hasSettled && !isSetup && shown.path !== "vantrel_login/createNodePassword") {
      // Without a stored sign-in there is nothing to take up, and somebody may be typing one.
      if (credentials.record.loginType) void authentication?.authorize();
    }
    this.#situation.hasSettled = true;
    globalEvent.emit("networkChange", report);
    globalEvent.emit("networkChangeFinished");
  }

  /** The web view has lost its connection. */
  readonly offline = (): void => this.#report("offline", "FORCEOFFLINE");
  readonly online = (): void => this.#report("online", "FORCEONLINE");

  #report(state: "offline" | "online", force: string): void {
    const { sandbox, isSetup } = this.#situation;
    sandbox.mintReport?.leaveBreadcrumb(`Device has changed to ${state}`);
    if (isSetup) {
      sandbox.setupConnectivity[state]();
      return;
    }
    sandbox.globalEvent.emit(state);
    const { iceMachine } = this.#manager;
    // Said before the machine was there, it is not the machine's to take back.
    if (state === "online") this.#manager.clearOffline();
    if (iceMachine) iceMachine.service.send(force);
    else if (state === "offline") this.#manager.failOffline();
    else this.#manager.closeTroubleshooting();
  }
}
