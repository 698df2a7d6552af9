import type { Answer } from "../../corvex-lib/corvex-vrex";
import type { ActionPath, OutputOf, RequestOf } from "../../corvex-lib/corvex-vrex/actions";
import { bleFace } from "../../extensions/ble";
import { bluetoothLe } from "../../plugins/bluetooth-le";
import { create } from "../../runtime/create";
import { Model } from "../../runtime/mvc/model";
import { navigateUnchecked } from "../../runtime/navigate";
import type { Path, PathValue } from "../../runtime/paths";
import { type NavigationOptions, shown } from "../../runtime/screens";
import { local } from "../../runtime/store";
import { isFailure } from "../../vrex-js/failure";
import { send } from "../machines/bluetoothSendMachine";
import type { Optional } from "../machines/setup/context";
import { setupMachine } from "../machines/setupMachine";
import { setupState } from "../setupState";
import { willChildNodeRestart } from "../util";

/** "D2N": from the phone; "N2N": through the parent node */
type Method = "D2N" | "N2N";

export interface ConnectionTracking
  extends Optional<{
    requestedScanMethod: Method;
    btConnectionType: Method;
    /** The last transmission succeeded. */
    canSend: boolean;
    isScanning: boolean;
    isconnected: boolean;
    isConnected: boolean;
    address: string;
  }> {
  /** The names of the steps that failed, oldest first */
  setupHelperStepFailure?: string[];
}

type Fields = Optional<{
  /** A further node is being added to a mesh. */
  nth: boolean;
  /** The new node is reached over its setup Wi-Fi. */
  noBluetooth: boolean;
  hasPermission: boolean;
  isEnabled: boolean;
  declinedBT: boolean;
  tempWifi: boolean;
  /** The node's MAC address and version have been read. */
  connectComplete: boolean;
  address: string;
  _isScanning: boolean;
  isConnecting: boolean;
  isConnected: boolean;
  isiOS: boolean;
  isAndroid: boolean;
  setupHasLaunched: boolean;
  /** While it is set, the store does not navigate. */
  isChildNodeRestarting: boolean;
  slaveSetupState: string;
  /** What the parent's radio has found, strongest first, and the MAC addresses to skip */
  N2NNodeCache: { macAddress: string; rssi: number }[];
  N2NBlacklistCache: Record<string, true>;
  bleConnectionTracking: ConnectionTracking;
  /** Computed: the next screen of setup, where the store's state decides it */
  computedPath: string;
}> & {
  /** Computed: a scan runs, or a connection is being made or open. */
  isActive: boolean;
};

const screen = (name: string) => `vantrel_nodes_setup/${name}`;
const isShown = (...names: string[]) => names.map(screen).includes(shown.path);

/** Screens that stay when a node falls silent */
const patientScreens = ["nodeBlinkStepsPopup", "restartModemStep3", "checkWiring", "restartModem"];
/** Milliseconds in which a silent child may turn out to be restarting */
const restartNotice = 10_000;

/** The Bluetooth state that the screens and helpers of setup share. */
class NodeStore extends Model<Fields> {
  override defaults = (): Fields => ({
    noBluetooth: true,
    hasPermission: false,
    isChildNodeRestarting: false,
    slaveSetupState: "",
    isActive: false,
  });

  override get<P extends Path<Fields>>(path: P): PathValue<Fields, P> {
    const { _isScanning, isConnecting, isConnected } = this.attributes;
    if (path === "isActive")
      return Boolean(_isScanning || isConnecting || isConnected) as PathValue<Fields, P>;
    return path === "computedPath" ? (this.#computedPath() as PathValue<Fields, P>) : super.get(path);
  }

  navigate(path = this.#computedPath()): void {
    if (path) this._navigate(path);
  }

  _navigate(path: string, options: NavigationOptions = {}): void {
    if (this.attributes.isChildNodeRestarting) console.log("The child node restarts; not opening", path);
    else navigateUnchecked(path, options);
  }

  /** Closes an open connection and forgets everything but what is known of the phone. Never rejects. */
  async reset(startOver = false): Promise<this> {
    if (this.attributes.isConnected) await this.#close();
    const { hasPermission, isEnabled, isiOS, isAndroid, setupHasLaunched, nth, noBluetooth, declinedBT } =
      this.attributes;
    const choice = nth && !startOver ? { noBluetooth, declinedBT } : { noBluetooth: true, declinedBT: false };
    this.attributes = {} as Fields;
    return this.set({
      ...this.defaults(),
      hasPermission,
      isEnabled,
      isiOS,
      isAndroid,
      setupHasLaunched,
      ...choice,
    });
  }

  /** One request to the node at `address`. A node that stays silent may also lead to another screen. */
  async send<Action extends ActionPath>(
    action: Action,
    payload: RequestOf<Action>,
  ): Promise<Answer<OutputOf<Action>>> {
    try {
      return await send({ address: this.attributes.address }, action, { auth: "admin", payload });
    } catch (failure) {
      if (isFailure(failure) && failure.error === "timeout") this.timeoutNavigate();
      throw failure;
    }
  }

  timeoutNavigate(): void {
    const startOver = () => this.navigate(screen("startOver"));
    const isJoining =
      setupState.get("onboarding") === "complete" || this.attributes.slaveSetupState?.includes("onboarding");
    if (willChildNodeRestart(setupMachine.sandbox)) setTimeout(startOver, restartNotice);
    else if (!isJoining && !isShown(...patientScreens)) startOver();
  }

  /** Without options the record starts anew. A failed step is appended, and comes alone. */
  updateBleConnectionTracking(
    options?: Omit<ConnectionTracking, "setupHelperStepFailure"> & { setupHelperStepFailure?: string },
  ): void {
    const record = options ? this.attributes.bleConnectionTracking : { setupHelperStepFailure: [] };
    const { setupHelperStepFailure: step, ...fields } = options ?? {};
    const changes = step
      ? { setupHelperStepFailure: [...(record?.setupHelperStepFailure ?? []), step] }
      : fields;
    this.set({ bleConnectionTracking: { ...record, ...changes } });
  }

  getBleConnectionTracking(): ConnectionTracking {
    return { ...this.attributes.bleConnectionTracking, isConnected: this.attributes.isConnected };
  }

  #computedPath(): string | undefined {
    const { declinedBT, tempWifi, hasPermission, isEnabled, connectComplete } = this.attributes;
    if (!declinedBT && !tempWifi) {
      if (!hasPermission) return screen("grantPermissions");
      if (!isEnabled) return screen("turnOnBluetooth");
    }
    if (!local.get("agreedEULA")) return screen("termsAndConditions");
    return connectComplete && isShown("searchNode", "termsAndConditions") ? screen("nodeBlink") : undefined;
  }

  async #close(): Promise<void> {
    const { address = "", isiOS } = this.attributes;
    this.set({ isConnected: false, isConnecting: false });
    // iOS closes only a connection that was ended before.
    if (isiOS) await bluetoothLe.disconnect(address).catch(() => {});
    await bluetoothLe.close(address).catch(() => {});
  }
}

export const ble = create(NodeStore);
bleFace.store = ble;
