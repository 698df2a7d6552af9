import { sleep } from "../../../runtime/sleep";
import { refuseSave } from "../requests";
import { associatedNetworks } from "./networks";

/** How long the cloud's list may still hold what was deleted */
export const deletionTime = 3000;

/**
 * Settles a failed deletion by the account's list, and rejects like `checkedWrite`. A refusal is checked too: the
 * client repeats a request whose answer was lost, and the cloud then no longer knows the network.
 */
export async function checkedDeletion(networkId: string, deletion: Promise<unknown>): Promise<void> {
  try {
    await deletion;
  } catch (failure) {
    await sleep(deletionTime);
    await associatedNetworks.reread().catch(() => Promise.reject(failure));
    if (associatedNetworks.models.some(({ id }) => id === networkId)) refuseSave(failure);
  }
}
