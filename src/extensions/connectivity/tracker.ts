import { vrex } from "../../corvex-lib/corvex-vrex";
import type { RadioInfo } from "../../corvex-lib/corvex-vrex/actions/wirelessap";
import { hasNetworkManager, networkManager } from "../../plugins/network-manager";
import { HomeRouter } from "./homeRouter";
import { NetworkChange } from "./networkChange";
import { Phone } from "./phone";
import { Rejoin } from "./rejoin";
import type { Routing } from "./routing";
import type { ConnectivityState } from "./state";

/** Tracks the phone's network and the local router. Loads after the first screen. */
export class ConnectionTracker {
  readonly phone: Phone;
  readonly router: HomeRouter;
  readonly change: NetworkChange;
  readonly rejoin: Rejoin;
  readonly #state: ConnectivityState;
  #stopWaiting: (() => void) | undefined;

  constructor(state: ConnectivityState, routing: Routing) {
    this.#state = state;
    this.phone = new Phone(state);
    this.router = new HomeRouter(state, routing);
    this.change = new NetworkChange(state, this.phone);
    this.rejoin = new Rejoin(state);
    state.sandbox.globalEvent.on("radioInfo", this.phone.setRadios);
    void this.#takeWifiName();
  }

  /** After a sign-in: takes the Wi-Fi settings and the router's name from each read of the models. */
  async followModels(): Promise<void> {
    const { devicelist } = this.#state.sandbox.sharedModels;
    devicelist?.deviceCollection.on("collectionSync", this.#takeRouter);
    this.#takeRouter();
    const { radioCollection } = await import("../models/wireless/radioCollection");
    radioCollection.on("collectionSync", this.#takeRadios);
    this.#takeRadios();
    if (this.#state.credentials.record.loginType !== "cloud") return;
    const { associatedNetworks } = await import("../models/account/networks");
    associatedNetworks.on("collectionSync", this.#takeNetworks);
    this.#takeNetworks();
  }

  pause(): void {
    if (hasNetworkManager()) networkManager.unregisterNetworkCallback();
    if (this.#state.isSetup) return;
    this.#stopWaiting?.();
    this.#stopWaiting = undefined;
    this.#poll("stopPolling");
    this.#state.sandbox.connectivity.stopListening();
  }

  /** `isEditing`: fresh data must not disturb a form that is being filled in. */
  resume(options: { isEditing?: boolean }): void {
    const { sandbox, isInterrupted, isSetup } = this.#state;
    const { connectivity, globalEvent, setupConnectivity, uiInterface } = sandbox;
    if (hasNetworkManager()) networkManager.registerNetworkCallback();
    if (isInterrupted) {
      this.#stopWaiting ??= globalEvent.once("uiInterruptionFinished", () => {
        this.#stopWaiting = undefined;
        this.resume(options);
      });
      return;
    }
    if (!connectivity.isListening) connectivity.startListening();
    if (isSetup) {
      void setupConnectivity.onResume();
      return;
    }
    void connectivity.setNavigatorConnectionType().then(() => {
      connectivity.checkConnection();
      void this.change.lookAgain();
    });
    uiInterface.hideSpinner();
    if (!options.isEditing) this.#poll("startPolling");
  }

  /** Starts or stops the polling of the device list. The iPhone's host polls by itself. */
  #poll(operation: "startPolling" | "stopPolling"): void {
    const { connectivity, nativeCommunicationsManager, sharedModels } = this.#state.sandbox;
    const isOurs = connectivity.connectivityMonitorStarted && !nativeCommunicationsManager.getVersion();
    if (isOurs) sharedModels.devicelist?.[operation]();
  }

  /** Remembers the router's name now, for the error screens that need it when the router is unreachable. */
  readonly #takeRouter = (): void => {
    const { connectivity } = this.#state.sandbox;
    if (!connectivity.isListening) return;
    this.router.takeName();
    connectivity.getCachedDeviceInfo();
    void this.#takeWifiName();
  };

  /** Reads the radios from the cache, since another caller may have made the request. */
  readonly #takeRadios = (): void => {
    const kept = vrex.cache.data["/wirelessap/GetRadioInfo"]?.output;
    if (kept) this.phone.setRadios(kept as RadioInfo);
  };

  readonly #takeNetworks = (): void => {
    const { lastGood, sandbox } = this.#state;
    lastGood.networks = sandbox.sharedModels.accountModel?.associatedNetworks.map(
      ({ attributes }) => attributes,
    );
  };

  async #takeWifiName(): Promise<void> {
    this.#state.lastGood.ssid = await this.phone.lastName();
  }
}
