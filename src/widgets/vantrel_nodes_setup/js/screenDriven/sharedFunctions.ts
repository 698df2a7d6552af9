/*
 * Keeps the facts that the screens of one setup share and offers the checks, sign-ins and route
 * choices between those screens, through a single exported object. Nothing is subscribed until
 * setView supplies a view; before that, sandbox reads fall back to the one of setupMachine. A
 * connectToTempWifi event then stores the name of the setup Wi-Fi and starts the online and
 * offline watch, which opens or clears one reconnect popup. The review methods answer through
 * callbacks, whereas the later methods change credentials or open the next screen.
 */
import { vrex } from "../../../../corvex-lib/corvex-vrex";
import { requestTo } from "../../../../extensions/discoveredRouters/requestTo";
import { checkAdminPasswordModel } from "../../../../extensions/models/adminPasswordModels";
import { Alert } from "../../../../extensions/ui/dialogs/alert";
import { globalEvent } from "../../../../runtime/globalEvent";
import { navigate } from "../../../../runtime/navigate";
import type { Sandbox } from "../../../../runtime/sandbox";
import { shown } from "../../../../runtime/screens";
import { settings } from "../../../../runtime/settings";
import { sleep } from "../../../../runtime/sleep";
import { local, session } from "../../../../runtime/store";
import { t } from "../../../../runtime/text/translate";
import { ble } from "../../../../shared/bluetooth";
import { testCloudAvailability } from "../../../../shared/machines/iceMachine/cloudTests";
import { setupMachine } from "../../../../shared/machines/setupMachine";
import { setupHelper } from "../../../../shared/setupHelper";
import { setupState, usualModel } from "../../../../shared/setupState";
import { Failure } from "../../../../vrex-js/failure";
import { pleaseWait } from "../dialogs";
import {
  checkIfUnconfiguredAdminPassword,
  connectedToNewNetwork,
  refreshRouter,
  reviewNode,
  succeeds,
  turnWarningOff,
} from "./networkReview";
import { endSetup, openStep } from "./steps";

declare module "../../../../runtime/globalEvent" {
  interface GlobalEvents {
    /** The phone has reached an unconfigured node over its setup Wi-Fi. */
    connectToTempWifi: [];
    /** A child node is being set up. */
    nthNodeSetup: [];
  }
}

declare module "../../../../runtime/sandbox" {
  interface Sandbox {
    /** On the setup widget's sandbox: the node was found with its factory password. */
    setAdminPasswordInTempWifi?: boolean;
  }
}

/**
 * The two flags are written by checkIfTranslateRightToLeft onto the caller's own object, so each
 * view carries its own pair.
 */
type View = { sandbox: Sandbox; translateRightToLeft?: boolean; nthSetup?: boolean };

const connectToNetwork = "vantrel_nodes_setup/connectToNetworkInitial";
/** Milliseconds in which the phone must be back on the main Wi-Fi, and between two checks */
const mainNetwork = { deadline: 9000, pause: 3000 };

/** The facts and operations of a screen-driven setup that belong to no single screen */
class SharedFunctions {
  #view: View | undefined;
  #setupTempWifi = false;
  /**
   * Stays false until a name has been read; an empty name is stored as false too.
   */
  #tempWifiSsid: string | false = false;
  /**
   * Once true it stays true, because nothing in this class sets it back.
   */
  #nthNodeSetup = false;
  #popup: Alert | undefined;
  /**
   * Unsubscribe functions, kept so that a repeated listen call replaces its handlers and does not
   * double them.
   */
  #setupWatch: (() => void)[] = [];
  #onlineWatch: (() => void)[] = [];

  get #sandbox(): Sandbox {
    return this.#view?.sandbox ?? setupMachine.sandbox;
  }

  /**
   * Arrow fields keep their `this` when a screen passes them on as plain functions; the ordinary
   * methods further down do not.
   */
  readonly getSetupTempWifi = () => this.#setupTempWifi;
  readonly getTempWifiSsid = () => this.#tempWifiSsid;
  readonly getNthNodeSetup = () => this.#nthNodeSetup;
  readonly connectedToNewNetwork = () => connectedToNewNetwork(this.#sandbox);
  /**
   * The same function under a second name. It must stay below connectedToNewNetwork, since field
   * initialisers run in order and would otherwise copy undefined.
   */
  readonly isNodeConnectedToNewNetwork = this.connectedToNewNetwork;
  readonly checkIfUnconfiguredAdminPassword = () => checkIfUnconfiguredAdminPassword(this.#sandbox);
  readonly getDeviceMode = () => vrex.send("/nodes/smartmode/GetDeviceMode");
  readonly endSetup = (view: View) => endSetup(view.sandbox);
  readonly mintReport = (name: string, details: Record<string, unknown>) =>
    this.#sandbox.mintReport.logEvent(name, details);

  /** Only the first screen counts. */
  setView(view: View): void {
    if (this.#view) return;
    this.#view = view;
    this.listen();
  }

  listen(stop = false): void {
    // splice(0) empties the list as it hands over the old entries, so no handler is unsubscribed
    // twice.
    for (const unsubscribe of this.#setupWatch.splice(0)) unsubscribe();
    if (stop || !this.#view) return;
    this.#setupWatch = [
      globalEvent.on("connectToTempWifi", () => this.#onTempWifi()),
      globalEvent.on("offlineNodeSetup", () => globalEvent.emit("setupHideErrorMessages")),
      globalEvent.on("onlineNodeSetup", () => globalEvent.emit("setupShowErrorMessages")),
      globalEvent.on("nthNodeSetup", () => {
        this.#nthNodeSetup = true;
      }),
    ];
  }

  /**
   * Separate from listen, so listen(true) leaves the online and offline handlers running; they
   * need their own stop call.
   */
  listenOnlineStatus(stop = false): void {
    for (const unsubscribe of this.#onlineWatch.splice(0)) unsubscribe();
    if (stop || !this.#view) return;
    this.#onlineWatch = [
      globalEvent.on("offline", () => this.offline()),
      globalEvent.on("online", () => void this.online()),
    ];
  }

  #onTempWifi(): void {
    this.#setupTempWifi = true;
    setupHelper.setComm("vrex");
    setupState.set({ modelNumber: session.get("modelNumber") ?? usualModel });
    // Not awaited: the flag is already true while the name may still be false. Until the name
    // arrives, reviewNetworkChange treats the phone as not yet on the setup Wi-Fi.
    void this.updateTempWifiSsid();
    this.listenOnlineStatus();
  }

  /** Connectivity notes a Wi-Fi as good only after a sign-in. */
  get #expectedSsid(): string {
    return this.#tempWifiSsid || (this.#sandbox.connectivity.lastGood.ssid ?? "");
  }

  offline(): void {
    // The former popup is cleared before its reference is overwritten, as nothing here could reach
    // it afterwards. Repeated offline events thus keep to one popup.
    this.#popup?.clear();
    this.#popup = new Alert({
      title: t("Reconnect to {routerName}", { routerName: this.#expectedSsid }),
      message: t(
        "You were disconnected from the temporary Wi-Fi, you will need to reconnect to continue with the setup",
      ),
      nodesPopup: true,
      buttonLabels: { confirm: t("Show Me How") },
      confirmCallback: () => this.show(),
    });
    this.#popup.open();
  }

  async online(): Promise<void> {
    const { connectivity } = this.#sandbox;
    // Without a router change an open popup is left as it is. After a change the name decides: if
    // "Setup" is expected and the phone is on "Home", the popup is opened anew.
    if (!(await connectivity.getRouterChanged())) return;
    if ((await connectivity.getSSID()) === this.#expectedSsid) this.#popup?.clear();
    else this.offline();
  }

  show(): void {
    navigate(connectToNetwork, { navigateTowards: shown.path || "vantrel_nodes_setup/wifiSettings" });
  }

  async updateTempWifiSsid(newSsid?: string): Promise<void> {
    // An empty newSsid counts as none given, so the phone's current name is read instead.
    this.#tempWifiSsid = newSsid || (await this.#sandbox.connectivity.getSSID()) || false;
  }

  async connectedToTmpWifiNode(): Promise<string> {
    const { connectivity } = this.#sandbox;
    const ssid = this.#tempWifiSsid && (await connectivity.getSSID());
    // A different name also passes while isBehindRouter is set. With no stored name, or no current
    // one, the method throws whatever that flag says.
    if (ssid && (ssid === this.#tempWifiSsid || connectivity.isBehindRouter)) return ssid;
    throw new Failure("lost", { error: "not on the setup Wi-Fi" });
  }

  #checking<Result>(isSilent: boolean, work: () => Promise<Result>): Promise<Result> {
    return isSilent
      ? work()
      : this.#sandbox.uiInterface.during({ title: t("Checking connection"), ...pleaseWait() }, work);
  }

  /** Decides whether the phone has reached an unconfigured node after a network change. */
  async reviewNetworkChange(
    successCb?: (isOnlyChild?: false) => void,
    errorCb?: (failure: { error: string }) => void,
    silent = false,
  ): Promise<void> {
    // Read before the first await, so that the test chosen and the argument given to successCb
    // agree even if a connectToTempWifi event arrives meanwhile.
    const wasOnTempWifi = this.#setupTempWifi && this.#tempWifiSsid;
    const reviewWifi = async () =>
      (await succeeds(this.connectedToTmpWifiNode())) ? undefined : 'not "connectedToTmpWifiNode"';
    // An error from refreshRouter wins, and the second test runs only when it returns null or
    // undefined. A phone already on the setup Wi-Fi is tested by name, any other by reviewNode.
    const error = await this.#checking(
      silent,
      async () =>
        (await refreshRouter(this.#sandbox)) ?? (wasOnTempWifi ? reviewWifi() : reviewNode(this.#sandbox)),
    );
    // successCb gets no argument when the phone was already on the setup Wi-Fi, and false when it
    // has only now reached a node.
    if (error) errorCb?.({ error });
    else successCb?.(wasOnTempWifi ? undefined : false);
  }

  /** Waits for the phone to be back on the main Wi-Fi. `errorCb` gets its name when the phone is on another. */
  async reviewMainNetwork(
    successCb?: () => void,
    errorCb?: (name?: string) => void,
    silent = false,
  ): Promise<void> {
    // If each check were instant, they would run at about 0, 3, 6 and 9 seconds, and the last
    // would be final. A check that ends just before the deadline still earns one more after the
    // pause.
    const deadline = Date.now() + mainNetwork.deadline;
    const check = async (): Promise<{ name?: string } | undefined> => {
      // undefined means the phone has arrived, a name means it is on another network, and an empty
      // object means there is no connection, so errorCb then gets undefined.
      const miss = this.#sandbox.connectivity.checkConnection()
        ? await this.connectedToNewNetwork().then(
            () => undefined,
            (name: string) => ({ name }),
          )
        : {};
      return miss && Date.now() < deadline ? sleep(mainNetwork.pause).then(check) : miss;
    };
    const miss = await this.#checking(silent, check);
    if (miss) errorCb?.(miss.name);
    else successCb?.();
  }

  /** Signs in to the node on the phone's network. A password that it refuses never enters the credentials. */
  async nodesSetupLocal(
    credentials: { adminPassword: string } | undefined,
    { hideSpinner }: { hideSpinner?: boolean },
  ): Promise<void> {
    const { connectivity, discoveredRouters, uiInterface } = this.#sandbox;
    const model = checkAdminPasswordModel;
    if (credentials) model.set(credentials);
    // Without new credentials the password already held by the model is tried, or an empty one if
    // it has none.
    const adminPassword = model.get("adminPassword") ?? "";
    const node = discoveredRouters.getLocal();
    const check = () =>
      model.fetch({ isQuiet: true, vrex: requestTo(node, adminPassword), services: node?.info.services });
    const response = await (hideSpinner ? check() : uiInterface.during(t("Logging in..."), check));
    // Must come before setCredentials. The caller's catch receives the answer of the fetch itself.
    if (!model.get("validPassword")) throw response;
    await connectivity.setCredentials({
      adminPassword,
      loginType: "local",
      serialNumber: node?.info.serialNumber,
    });
    await connectivity.checkIfBehindRouter();
    // The classes change last, so a failure in any step above leaves the page in its former login
    // state.
    document.body.classList.remove("cloud-login");
    document.body.classList.add("local-login");
  }

  /** Goes on with an account where the cloud can be reached, else without one. */
  async configMasterNode(path = "vantrel_nodes_setup"): Promise<void> {
    const sandbox = this.#sandbox;
    const { connectivity } = sandbox;
    await sandbox.uiInterface.during(pleaseWait(), async () => {
      await turnWarningOff(sandbox);
      if (await testCloudAvailability()) return openStep(sandbox, "vantrel_nodes_setup/signUp");
      // The default path makes openStep show wifiSettings. Only a node found with its factory
      // password goes on to the lines below.
      if (!sandbox.setAdminPasswordInTempWifi) return openStep(sandbox, path);
      local.set("setup:offline", "true");
      const serialNumber = connectivity.getRouterSerialNumber();
      // Stored before routerPassword opens; that step waits for one setRouterPassword event and
      // then leads to wifiSettings.
      await connectivity.setCredentials({
        adminPassword: settings.factoryAdminPassword,
        loginType: "local",
        serialNumber,
      });
      openStep(sandbox, "vantrel_nodes_setup/routerPassword");
    });
  }

  async unblockNodeAndContinue(): Promise<void> {
    const sandbox = this.#sandbox;
    const { authentication, connectivity } = sandbox;
    // Taken before the steps in goOn, which may clear the credentials.
    const { password } = connectivity.getCredentials();
    const goOn = async () => {
      // The empty handler covers a failed router check only, which merely skips turnWarningOff. A
      // rejection of turnWarningOff still ends goOn.
      await connectivity.checkForVrexRouter({ addToVrexCache: true }).then(
        () => turnWarningOff(sandbox),
        () => {},
      );
      // Without the cloud the credentials are dropped and ble.navigate follows. With it, a stored
      // password must pass the cloud login to get there; a missing or refused one leads to signUp.
      if (!(await testCloudAvailability())) connectivity.clearCredentials();
      else if (password && (await succeeds(authentication.cloudLogin(connectivity.getCredentials(), true))))
        authentication.setLoggedIn(true);
      else return openStep(sandbox, "vantrel_nodes_setup/signUp");
      ble.navigate();
    };
    // The race ends the wait after 60 seconds but does not cancel goOn, whose navigation may still
    // come later.
    await sandbox.uiInterface.during(pleaseWait(), () => Promise.race([goOn(), sleep(60_000)]));
  }

  /** Chooses how the next node is reached. */
  async connectToNode(): Promise<void> {
    // A later node needs the cloud, so the phone is first sent to the main Wi-Fi if that is out of
    // reach. A first node without Bluetooth is reached over Wi-Fi; the other cases search.
    if (this.#nthNodeSetup && !(await testCloudAvailability()))
      navigate(connectToNetwork, { connectToMainWifi: true, afterPlugNthNode: true });
    else if (!this.#nthNodeSetup && ble.get("noBluetooth"))
      navigate(connectToNetwork, { navigateTowards: "vantrel_nodes_setup/checkConnection" });
    else navigate("vantrel_nodes_setup/searchNode");
  }

  checkIfTranslateRightToLeft(view: View): void {
    // During the setup of a child node, the first call for a view gives true and marks nthSetup; a
    // second call on that view gives false.
    view.translateRightToLeft = this.#nthNodeSetup && !view.nthSetup;
    view.nthSetup ||= view.translateRightToLeft;
  }
}

export const sharedFunctions = new SharedFunctions();
