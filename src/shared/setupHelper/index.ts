import { globalEvent } from "../../runtime/globalEvent";
import type { Sandbox } from "../../runtime/sandbox";
import { local, session } from "../../runtime/store";
import { ble } from "../bluetooth";
import { setupState, usualModel } from "../setupState";
import { Join, type KeepMonitoring } from "./join";
import { Monitor } from "./monitor";
import { nimbraList } from "./nimbraList";
import { _startPlyvo } from "./onboarding";
import { startCloudProvisioning } from "./provisioning";
import { connect, disconnect, scan } from "./relay";
import { adminAuthorization, helper, send } from "./transport";

let join: Join | undefined;

/**
 * How a setup that its screens drive talks to a new node: over HTTP, over the phone's Bluetooth, or through the
 * parent's radio. The setup machines do the same work with tables of their own.
 */
export const setupHelper = {
  scan,
  connect,
  disconnect,
  startCloudProvisioning,

  /** Only the first call counts. */
  init(sandbox: Sandbox): void {
    if (helper.sandbox) return;
    helper.sandbox = sandbox;
    globalEvent.on("startOverNodeSetup", () => ble.set({ N2NNodeCache: [], N2NBlacklistCache: {} }));
    globalEvent.on("isChildNodeRestarting", () => join?.handleReboot());
  },

  setComm(method: string): void {
    helper.commtype = method === "bluetooth" ? "bluetooth" : "vrex";
  },

  /** Notes the node's model in the session. Never rejects. */
  async getVersionInfo(): Promise<void> {
    const answer = await send("/nodes/setup/GetVersionInfo", {}, undefined, adminAuthorization()).catch(
      () => {},
    );
    session.set("modelNumber", answer?.output.modelNumber ?? usualModel);
    session.set("hardwareVersion", answer?.output.hardwareVersion ?? "1");
  },

  /** Rejects with false when the node does not answer. */
  isServiceSupported: (serviceName: string): Promise<boolean> =>
    send("/core/IsServiceSupported", { serviceName }).then(
      ({ output }) => output.isServiceSupported,
      () => Promise.reject(false),
    ),

  async setIsPowerTableSupported(): Promise<boolean> {
    local.remove("isPowerTableSupported");
    const isSupported = await setupHelper
      .isServiceSupported("/vrex/powertable/PowerTable")
      .catch(() => false);
    local.set("isPowerTableSupported", String(isSupported));
    return isSupported;
  },

  /** Connects to the next node that the parent has found. */
  next(): Promise<void> {
    nimbraList.next();
    return connect();
  },

  /** Whether the parent's radio scans or is connected for this setup */
  isActive(): boolean {
    const { isconnected, isScanning } = ble.getBleConnectionTracking();
    return isconnected === true || isScanning === true;
  },

  /** Ends the onboarding that is being followed. The node list and the transport stay. */
  reset(): void {
    join?.stop();
    join = undefined;
    session.remove("plyvo running");
    helper.tryCount = 0;
    setupState.set({ onboarding: false });
  },

  /**
   * Joins the connected node to the mesh. The promise stays open when a time limit or the child's restart hands the
   * flow to `keepMonitoring` or to a screen.
   */
  async startPlyvo(keepMonitoring: KeepMonitoring): Promise<void> {
    join?.stop();
    const started = Object.assign(new Join(), { keepMonitoring });
    join = started;
    session.set("plyvo running", "true");
    try {
      await _startPlyvo(started);
      await new Monitor(started).run();
    } finally {
      if (join === started) session.remove("plyvo running");
    }
  },
};
