import { globalEvent } from "../../runtime/globalEvent";
import type { Sandbox } from "../../runtime/sandbox";
import { sleep } from "../../runtime/sleep";
import { flags } from "../../shared/machines/iceMachine/flags";
import { associatedNetworks } from "../models/account/networks";

/** Milliseconds between two looks: a list or an answer that is wrong for a moment throws nobody out of the home. */
const pause = 10_000;

/**
 * Another phone may have set the router up anew, replaced it or removed the home. Then the app starts once more, with
 * the same router's new network or else with the account's list. Gives whether the stored network is gone.
 */
export async function leaveLostNetwork({
  connectivity,
  nativeCommunicationsManager,
}: Sandbox): Promise<boolean> {
  const { networkId = "", serialNumber } = connectivity.getCredentials();
  // The iPhone's host chooses the network itself.
  if (!networkId || nativeCommunicationsManager.getVersion()) return false;
  const isLost = async () => {
    const isListed = await associatedNetworks.reread().then(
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
  const networks = associatedNetworks.map((model) => model.get("networkAccountAssociation.network"));
  const same = networks.find(({ routerSerialNumber }) => routerSerialNumber === serialNumber);
  await connectivity.setCredentials({ networkId: same?.networkId, serialNumber: same && serialNumber });
  globalEvent.emit("restartApp");
  return true;
}
