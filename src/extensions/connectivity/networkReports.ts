import { vrex } from "../../corvex-lib/corvex-vrex";
import { hasNetworkManager, type NetworkRecord, networkManager } from "../../plugins/network-manager";
import { host } from "../../runtime/device";
import { Failure } from "../../vrex-js/failure";

/** A network change, as the phone reports it. */
export interface NetworkChangeInfo extends Partial<NetworkRecord> {
  ssid: string;
  /** The report differs from the one before. */
  hasChanged?: boolean;
}

type Hear = (report: NetworkChangeInfo) => void;

const hostEvent = "connectionStatus";

/** The phone's reports: from the iPhone's host, or from Android's network manager. */
export class NetworkReports {
  readonly #hear: Hear;
  #isListening = false;
  #isSubscribed = false;
  #hasReported = false;
  #waiting: Hear[] = [];
  /** The iPhone's host does not repeat what it has told while the app was away. */
  #missed: NetworkChangeInfo | undefined;

  constructor(hear: Hear) {
    this.#hear = hear;
  }

  get isListening(): boolean {
    return this.#isListening;
  }

  start(): void {
    if (this.#isListening) return;
    // The first report may come at once.
    this.#isListening = true;
    this.#isListening = this.#subscribe();
    if (!this.#isListening) console.log("Could not start listenToWiFiChanges");
    if (this.#missed) this.#hear(this.#missed);
    this.#missed = undefined;
  }

  stop(): void {
    this.#isListening = false;
    this.#release();
  }

  /** Resolves with the next report, also while not listening. Rejects on a phone without reports. */
  next(): Promise<NetworkChangeInfo> {
    return new Promise((resolve, reject) => {
      if (this.#subscribe()) this.#waiting.push(resolve);
      else reject(new Failure("missing", { error: "no reports" }));
    });
  }

  #subscribe(): boolean {
    if (this.#isSubscribed) return true;
    this.#isSubscribed = true;
    if (host()) document.addEventListener(hostEvent, this.#takeFromHost);
    else if (hasNetworkManager()) {
      // A pause has ended it, and not every return to the app comes further than this.
      networkManager.registerNetworkCallback();
      networkManager.listenToWiFiChanges(this.#take);
    } else this.#isSubscribed = false;
    return this.#isSubscribed;
  }

  #release(): void {
    if (!this.#isSubscribed || this.#isListening || this.#waiting.length > 0 || host()) return;
    this.#isSubscribed = false;
    void networkManager.stopListenToWiFiChanges();
  }

  readonly #take = (report: NetworkChangeInfo): void => {
    // Android's first report only says where the phone is. If that is news, the client is paused, which forgets too.
    if (this.#hasReported || !this.#isListening || host()) vrex.identities.forget();
    this.#hasReported = true;
    const waiting = this.#waiting.splice(0);
    for (const resolve of waiting) resolve(report);
    if (this.#isListening) this.#hear(report);
    else if (host() && waiting.length === 0) this.#missed = report;
    this.#release();
  };

  /** The host's events carry their fields themselves. */
  readonly #takeFromHost = (event: Event): void => {
    const { ssid, ipAddress, networkType, connected } = event as Event & NetworkRecord;
    this.#take({ ssid: ssid ?? "", ipAddress, networkType, connected });
  };
}
