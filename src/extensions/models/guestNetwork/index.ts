/*
 * Collects the guest network's models and collections into one group, adds its type to the
 * registry's `SharedModels` and shares it under the key `guestNetwork`.
 */
import { shareModels } from "../registry";
import { clientCollection } from "./clients";
import { guestNetworksCollection, guestNetworksModel, sharedSettings } from "./guestNetwork";

const group = { clientCollection, guestNetworksCollection, guestNetworksModel, sharedSettings };

declare module "../registry" {
  interface SharedModels {
    guestNetwork: typeof group;
  }
}

shareModels("guestNetwork", group);

export { clientCollection, guestNetworksCollection, guestNetworksModel, sharedSettings };
