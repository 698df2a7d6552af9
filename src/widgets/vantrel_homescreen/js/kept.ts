/*
 * Picks the collections that are still empty but have an answer in the vrex cache, reads those
 * side by side, then has the radios split per node where the router supports it.
 */
import { vrex } from "../../../corvex-lib/corvex-vrex";
import { guestNetworksCollection } from "../../../extensions/models/guestNetwork";
import { radioCollection } from "../../../extensions/models/wireless/radioCollection";

/** Tiles begin with what the last run has kept. No request leaves for it. */
export async function showKept(): Promise<void> {
  const reads = [
    { collection: radioCollection, action: "/wirelessap/GetRadioInfo", read: () => radioCollection.fetch() },
    {
      collection: guestNetworksCollection,
      action: "/guestnetwork/GetGuestNetworkSettings",
      read: () => guestNetworksCollection.init(),
    },
  ];
  // A collection that holds entries is left as it is; one without a cached answer would need a
  // request.
  const missing = reads.filter(
    ({ collection, action }) => collection.length === 0 && action in vrex.cache.data,
  );
  // One failed read neither rejects showKept nor keeps the other from filling its collection.
  await Promise.allSettled(missing.map(({ read }) => read()));
  if (vrex.isFeatureSupported("Node")) radioCollection.setDoSplitNodesRadios();
}
