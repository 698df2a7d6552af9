import { globalEvent } from "../../runtime/globalEvent";
import { inTime } from "../../runtime/inTime";
import { navigate } from "../../runtime/navigate";
import type { Sandbox } from "../../runtime/sandbox";
import { sleep } from "../../runtime/sleep";
import { flags } from "../../shared/machines/iceMachine/flags";
import { associatedNetworks } from "../models/account/networks";

/** Milliseconds between two looks: a list or an answer that is wrong for a moment throws nobody out of the home. */
const pause = 10_000;
/** Milliseconds that the list may take */
const patience = 5000;

/**
 * Another phone may have set the router up anew, replaced it or removed the home. Then the app starts once more, with
 * the same router's new network or else with the account's list. Gives whether the stored network is gone.
 */
export async function leaveLostNetwork({
  connectivity,
  nativeCommunicationsManager,
}: Sandbox): Promise<boolean> {
  const { networkId = "", serialNumber } = connectivity.getCredentials();
  if (!networkId) return false;
  const isLost = async () => {
    // A sign-in that has ended gets no list either, and its user is not to wait for it.
    const isListed = await inTime(associatedNetworks.reread(), patience).then(
      () => associatedNetworks.models.some(({ id }) => id === networkId),
      () => true,
    );
    return !isListed && !(await connectivity.isNetworkOnline(networkId));
  };
  if (!(await isLost())) return false;
  await sleep(pause);
  if (!(await isLost())) return false;
  // What is being typed or saved must not be lost with it.
  while (flags.isEditing || flags.isInterrupted) await sleep(1000);
  // The user, or a second call, has left it meanwhile.
  if (connectivity.getCredentials().networkId !== networkId || connectivity.isSetup) return true;
  if (nativeCommunicationsManager.getVersion()) {
    // The iPhone's host has a list of its own, and chooses the network.
    navigate("vantrel_login/networkSelect");
    return true;
  }
  const networks = associatedNetworks.map((model) => model.get("networkAccountAssociation.network"));
  const same = networks.find(({ routerSerialNumber }) => routerSerialNumber === serialNumber);
  await connectivity.setCredentials({ networkId: same?.networkId, serialNumber: same && serialNumber });
  globalEvent.emit("restartApp");
  return true;
}
