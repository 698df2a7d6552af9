/*
 * Renames the network in the cloud if a network id is known and `tmpWifiSetup` is null, then gives
 * the node its Wi-Fi settings. Both steps run in `withRetries`, which makes at most four attempts
 * each. A `NodeSetupFailure` thrown by `save` passes that loop at once; the loop throws one itself
 * when the retries are used up, and `retryTimeout` tells the two apart.
 */
import { vrex } from "../../../corvex-lib/corvex-vrex";
import type { SimpleWiFiSettings } from "../../../corvex-lib/corvex-vrex/actions/nodes/setup";
import { sleep } from "../../../runtime/sleep";
import { session } from "../../../runtime/store";
import { cloud } from "../../../vrex-js/cloud-rest";
import { hasMemberResult, isFailure } from "../../../vrex-js/failure";
import { services } from "../../services";

class NodeSetupFailure extends Error {
  /** What ended the last attempt */
  readonly error: unknown;
  /** The retries are used up. */
  readonly retryTimeout: boolean;

  constructor(error: unknown, retryTimeout = false) {
    super("the node has not confirmed its Wi-Fi settings");
    this.error = error;
    this.retryTimeout = retryTimeout;
  }
}

const retries = 3;
const retryPause = 15_000;
/** A rename that is still under way would make the transaction time out. */
const renameTime = 5000;
const startUpTime = 10_000;

export const renameNetwork = (networkId: string, friendlyName: string): Promise<unknown> =>
  cloud.send(`/device-service/rest/networks/${encodeURIComponent(networkId)}`, "PUT", {
    network: { friendlyName },
  });

export async function applyWifiSettings(settings: SimpleWiFiSettings, ssid: string): Promise<void> {
  const networkId = services().connectivity?.getCredentials().networkId;
  if (networkId && session.get("tmpWifiSetup") === null) {
    await withRetries(() => renameNetwork(networkId, ssid));
    await sleep(renameTime);
  }
  await withRetries(() => save(settings));
}

async function withRetries(attempt: () => Promise<unknown>): Promise<unknown> {
  // `tries` runs from 0 to 3: the fourth failure is thrown, after three pauses of 15 seconds.
  for (let tries = 0; ; tries++) {
    try {
      // Without this `await` a rejection would leave the loop instead of reaching the `catch`.
      return await attempt();
    } catch (error) {
      if (error instanceof NodeSetupFailure) throw error;
      if (tries >= retries) throw new NodeSetupFailure(error, true);
    }
    await sleep(retryPause);
  }
}

/** Any failure but a `NodeSetupFailure` is worth another attempt. */
async function save(settings: SimpleWiFiSettings): Promise<unknown> {
  const transaction = vrex.transaction();
  if (session.get("completedBasicMasterSetup") !== "true") {
    transaction.add("/nodes/smartmode/SetDeviceMode", { mode: "Master" });
    transaction.add("/core/SetUnsecuredWiFiWarning", { enabled: false });
  }
  try {
    return await transaction.add("/nodes/setup/SetSimpleWiFiSettings", settings).send({ noRetries: true });
  } catch (error) {
    if (!isFailure(error)) throw error;
    if (error.result === "failed_to_reconnect_to_router") throw new NodeSetupFailure(error);
    // A node that is the master already can still take the Wi-Fi, so the settings are then sent
    // alone. After `_ErrorNotReady` the same happens if the node reports "Master" ten seconds
    // later.
    if (!hasMemberResult(error, "ErrorAlreadyMaster")) {
      if (!hasMemberResult(error, "_ErrorNotReady"))
        throw error.responses ? new NodeSetupFailure(error) : error;
      await sleep(startUpTime);
      const { output } = await vrex.send("/nodes/smartmode/GetDeviceMode", {}, { noCaching: true });
      if (output.mode !== "Master") throw error;
    }
    // If this write fails, `withRetries` starts again with the whole transaction.
    return vrex.send("/nodes/setup/SetSimpleWiFiSettings", settings);
  }
}
