import { vrex } from "../../corvex-lib/corvex-vrex";
import { hasNetworkManager, networkManager } from "../../plugins/network-manager";
import type { Sandbox } from "../../runtime/sandbox";
import { shown } from "../../runtime/screens";
import { sleep } from "../../runtime/sleep";
import { session } from "../../runtime/store";
import { setupMachine } from "../../shared/machines/setupMachine";
import { cloud } from "../../vrex-js/cloud-rest";
import { interruptSaves } from "../errorHandler/runningSaves";
import { network } from "../utils/shared";
import { type NetworkChangeInfo, NetworkReports } from "./networkReports";
import { type Phone, unknownName } from "./phone";
import type { ConnectivityState } from "./state";

/** Time for the phone to get an address on the new network */
const settleTime = 2000;
const longestSearch = 15_000;
/** One network change often causes several reports within this time. */
const burst = 1500;
const announceTime = 2000;
const secondSearch = 20_000;

/**
 * Searches for the router after a network change. `arrive` runs when the search ends or times out; after a timeout
 * it runs again at the search's end. Returns the function that cancels it.
 */
function searchAgain(search: () => Promise<void>, arrive: () => void): () => void {
  const cap = setTimeout(arrive, longestSearch);
  const end = () => {
    clearTimeout(cap);
    arrive();
  };
  const start = setTimeout(() => void search().then(end), settleTime);
  return () => {
    clearTimeout(cap);
    clearTimeout(start);
  };
}

/** Finds the router again after a network change during a setup, without showing anything. */
export function searchDuringSetup(sandbox: Sandbox, change?: NetworkChangeInfo): Promise<void> {
  const { connectivity, discoveredRouters, globalEvent } = sandbox;
  vrex.pause();
  return new Promise((resolve) => {
    searchAgain(discoveredRouters.clearAndSearch, async () => {
      await connectivity.checkForVrexRouter().catch(() => {});
      vrex.resume();
      globalEvent.emit("setupNetworkChange", change);
      resolve();
    });
  });
}

/** Handles the phone's network changes: finds the router again, then notifies the rest of the app. */
export class NetworkChange {
  readonly #state: ConnectivityState;
  readonly #phone: Phone;
  readonly reports: NetworkReports;
  /** The Wi-Fi on which the phone was when the app started */
  readonly startedOn: Promise<string | null | undefined>;
  #last: NetworkChangeInfo = { ssid: "", ipAddress: "", networkType: "" };
  /** The start-up is over, including the network report that every start brings. */
  #hasSettled = false;
  /** Identifies the latest network change; the results of older ones are ignored. */
  #move = {};
  #callOff = () => {};
  #isHolding = false;
  #announcement: ReturnType<typeof setTimeout> | undefined;

  constructor(state: ConnectivityState, phone: Phone) {
    this.#state = state;
    this.#phone = phone;
    this.reports = new NetworkReports((report) => void this.#hear(report));
    this.startedOn = phone.getSSID();
  }

  /** Remembers a report, and returns whether it differs from the last. A report without a name counts as new. */
  #isNew(report: NetworkChangeInfo): boolean {
    const last = this.#last;
    this.#last = { ...last, ...report };
    const { ssid, ipAddress, networkType } = report;
    const isOther = ssid !== last.ssid;
    if (isOther && this.#phone.isOnOurs(ssid)) this.#phone.setSSID(ssid);
    return (
      !ssid ||
      isOther ||
      (!!ipAddress && ipAddress !== last.ipAddress) ||
      (!!networkType && networkType !== last.networkType)
    );
  }

  /** Whether the phone's current Wi-Fi differs from the last report. */
  async hasMoved(): Promise<boolean> {
    return this.#isNew({ ssid: (await this.#phone.getSSID()) ?? "" });
  }

  async #hear(report: NetworkChangeInfo): Promise<void> {
    report.hasChanged = this.#isNew(report);
    if (report.hasChanged && !this.#state.isInterrupted) interruptSaves();
    const { sandbox, isInterrupted, isSetup } = this.#state;
    const { connectivity, device, setupConnectivity } = sandbox;
    await connectivity.setNavigatorConnectionType();
    // No overlay before the first screen.
    if (!isInterrupted && shown.path) connectivity.checkConnection();
    setupConnectivity.forcedTempWifi =
      device.os === "android" && report.forced === true && report.connected === true;
    if (!connectivity.appHasStarted) return;

    if (await this.#isStart(report)) await this.#stay(report);
    else if (report.hasChanged && isSetup) await searchDuringSetup(sandbox, report);
    else if (report.hasChanged) this.#follow(report);
  }

  /** Whether this is the report that Android sends at every start. Some phones withhold the network's name. */
  async #isStart({ ssid }: NetworkChangeInfo): Promise<boolean> {
    if (this.#hasSettled || this.#state.sandbox.device.os === "ios") return false;
    const name = (told: string | null | undefined) => (told === unknownName ? "" : (told ?? ""));
    return name(ssid) === name(await this.startedOn);
  }

  /** The start-up search covers this network, unless the phone joined it after that search began. */
  async #stay(report: NetworkChangeInfo): Promise<void> {
    const move = this.#begin();
    const { discoveredRouters } = this.#state.sandbox;
    if (discoveredRouters.discoveryStarted) await discoveredRouters.search();
    const wasOnWifi = discoveredRouters.connectedIpAddress !== "" || discoveredRouters.isBehindRouter();
    if (wasOnWifi || !discoveredRouters.getConnection().wifi) await this.#arrive(move, report);
    else if (this.#move === move) this.#follow(report);
  }

  /** Holds all requests until the route on the new network is known. */
  #follow(report: NetworkChangeInfo): void {
    const { sandbox, credentials } = this.#state;
    const move = this.#begin();
    // An iPhone reports a change at every start; on other phones the first change ends the start-up.
    this.#hasSettled ||= sandbox.device.os !== "ios";
    const isLocal = credentials.record.loginType === "local";
    const options = { networkChange: true, ...(isLocal && { useCache: false }) };
    this.#hold(true);
    this.#callOff = searchAgain(
      () => sandbox.discoveredRouters.clearAndSearch(options),
      () => void this.#arrive(move, report),
    );
  }

  #begin(): object {
    this.#callOff();
    this.#move = {};
    return this.#move;
  }

  async #arrive(move: object, report: NetworkChangeInfo): Promise<void> {
    const { connectivity, globalEvent } = this.#state.sandbox;
    if (this.#move !== move) return;
    await connectivity.checkForVrexRouter().catch(() => {});
    if (this.#move !== move || connectivity.isLoggingOut) return;
    this.#hold(false);
    if (this.#state.isInterrupted) {
      globalEvent.emit("networkChangeDuringInterruption", report);
      return;
    }
    this.announceSoon(report);
    const timer = setTimeout(() => void this.lookAgain(), secondSearch);
    this.#callOff = () => clearTimeout(timer);
  }

  /** A router that was slow to answer when the phone joined its Wi-Fi must not count as away for good. */
  async lookAgain(): Promise<void> {
    const { sandbox, isSetup } = this.#state;
    const { discoveredRouters } = sandbox;
    const isMissing = discoveredRouters.getConnection().wifi && !discoveredRouters.isBehindRouter();
    if (!isMissing || isSetup || this.#isHolding) return;
    const move = this.#move;
    await discoveredRouters.search();
    if (discoveredRouters.isBehindRouter()) await this.#arrive(move, this.#last);
  }

  /** Pauses or resumes the clients. */
  #hold(isHolding: boolean): void {
    if (this.#isHolding === isHolding) return;
    this.#isHolding = isHolding;
    for (const client of [vrex, cloud]) client[isHolding ? "pause" : "resume"]();
  }

  /** Debounces the announcement: only the last report of a burst is emitted. */
  announceSoon(report: NetworkChangeInfo): void {
    clearTimeout(this.#announcement);
    this.#announcement = setTimeout(() => void this.#announce(report), burst);
  }

  async #announce(report: NetworkChangeInfo): Promise<void> {
    const { sandbox, isSetup } = this.#state;
    const { globalEvent, mintReport } = sandbox;
    mintReport?.leaveBreadcrumb(`Network Change: ${JSON.stringify(report)}`);
    console.log("Network Change", report);
    if (shown.path === "vantrel_setup") {
      const mustStartOver = report.hasChanged && !isSetup && this.#hasSettled;
      globalEvent.emit(mustStartOver ? "restartApp" : "uiInterruptionStarted");
      // The wizard moves the phone between networks for as long as its screen is shown.
      if (!mustStartOver) globalEvent.once("pageChange", () => globalEvent.emit("uiInterruptionFinished"));
    }
    if (hasNetworkManager()) {
      void networkManager.getSSID().then((ssid) => ssid && session.set("ssid", ssid));
    }
    globalEvent.emit("networkChangeStarted");
    await sleep(announceTime);
    this.#finish(report);
  }

  #finish(report: NetworkChangeInfo): void {
    const { connectivity, globalEvent } = this.#state.sandbox;
    if (report.hasChanged) {
      network.setId();
      vrex.setOptions({ callUUID: String(network.id) });
    } else if (report.connected && this.#hasSettled) connectivity.endReconnect();
    connectivity.clearAlerts();
    // The sign-in at start-up needs no help from here.
    if (this.#hasSettled || connectivity.loggedIn) this.#goOn();
    this.#hasSettled = true;
    globalEvent.emit("networkChange", report);
    globalEvent.emit("networkChangeFinished");
  }

  /** Checks the connection of a signed-in user, or tries the stored sign-in. */
  #goOn(): void {
    const { sandbox, credentials, isSetup } = this.#state;
    const { authentication, connectivity } = sandbox;
    const { loggedIn, iceMachine: { service } = {} } = connectivity;
    // The offer to resume a setup comes before setup mode.
    const isAsked =
      isSetup || setupMachine.currentState !== "idle" || shown.path === "vantrel_login/createNodePassword";
    if (!loggedIn && !isAsked && credentials.record.loginType) void authentication?.authorize();
    // A sign-in in progress waits for the machine, so a machine that is not idle checks again too.
    if (loggedIn || service?.currentState !== "idle") service?.send("START");
  }
}
