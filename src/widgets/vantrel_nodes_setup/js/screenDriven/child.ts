import { deviceManager } from "../../../../corvex-lib/device-manager";
import { navigate } from "../../../../runtime/navigate";
import { pollUntil } from "../../../../runtime/poll";
import type { Sandbox } from "../../../../runtime/sandbox";
import { ble } from "../../../../shared/bluetooth";
import { setupHelper } from "../../../../shared/setupHelper";
import { setupState } from "../../../../shared/setupState";
import { drive } from "./drive";
import { succeeds } from "./networkReview";
import { sharedFunctions } from "./sharedFunctions";
import { endSetup } from "./steps";

/** Milliseconds between two reads of the device list, and the least that a joined child is given to appear in it */
const listing = { pause: 10_000, least: 60_000 };

/** Finds the new node and adds it. `signal` aborts when the search screen is left. */
export async function searchNode(sandbox: Sandbox, signal: AbortSignal): Promise<void> {
  if (signal.aborted) return;
  const isChild = sharedFunctions.getNthNodeSetup() || ble.get("nth") || setupState.get("opts");
  if (!isChild) {
    // Only the machines scan with the phone's radio.
    navigate("vantrel_nodes_setup/connectToNetworkInitial", {
      navigateTowards: "vantrel_nodes_setup/checkConnection",
    });
    return;
  }
  setupHelper.reset();
  setupHelper.setComm("vrex");
  const isConnected =
    (await succeeds(setupHelper.scan())) && !signal.aborted && (await succeeds(setupHelper.connect()));
  if (signal.aborted) {
    if (isConnected) setupHelper.disconnect().catch(() => {});
  } else if (isConnected) joinChild(sandbox);
  else startOver();
}

function startOver(): void {
  navigate("vantrel_nodes_setup/startOver", { next: () => navigate("vantrel_nodes_setup/searchNode") });
}

function joinChild(sandbox: Sandbox): void {
  const follow = (remaining = 0) => void followChild(sandbox, remaining);
  drive("newNodeConnect", {});
  setupHelper.startPlyvo(follow).then(() => follow(), startOver);
}

/** Ends setup once the parent lists the child that has joined. `remaining` in milliseconds. */
export async function followChild(sandbox: Sandbox, remaining: number, signal?: AbortSignal): Promise<void> {
  const isListed = async () => {
    await deviceManager.getDevices(true);
    return deviceManager.getDeviceByID(setupState.get("opts")?.uuid)?.isOnline === true;
  };
  const limit = Math.max(remaining, listing.least);
  if (await pollUntil(isListed, { pause: listing.pause, limit, ...(signal && { signal }) }))
    endSetup(sandbox);
  else if (!signal?.aborted) navigate("vantrel_nodes_setup/restartNode");
}
