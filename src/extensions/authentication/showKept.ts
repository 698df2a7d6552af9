import { vrex } from "../../corvex-lib/corvex-vrex";
import { guestNetworksCollection } from "../models/guestNetwork";
import { radioCollection } from "../models/wireless/radioCollection";

/** The radios of a mesh may carry one network together. */
function joinRadios(): void {
  if (vrex.isFeatureSupported("Node")) radioCollection.setDoSplitNodesRadios();
}

/** Tiles begin with what the sign-in has read or the last run has kept. No request leaves for it. */
export function showKept(): void {
  const isKept = (action: string) => action in vrex.cache.data;
  if (radioCollection.length > 0) joinRadios();
  else if (isKept("/wirelessap/GetRadioInfo")) {
    radioCollection.once("collectionSync", joinRadios);
    void radioCollection.fetch();
  }
  if (guestNetworksCollection.length === 0 && isKept("/guestnetwork/GetGuestNetworkSettings")) {
    guestNetworksCollection.init().catch(() => {});
  }
}
