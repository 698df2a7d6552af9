import * as v from "valibot";
import { create } from "../../../runtime/create";
import { type Infer, lenientArray, oneOf } from "../../../runtime/schema";
import { VantrelCollection } from "../vantrelCollection";
import { VantrelModel } from "../vantrelModel";

/** A network of the account, as the cloud lists it */
const NetworkAssociation = v.object({
  networkAccountAssociation: v.object({
    network: v.object({
      networkId: v.string(),
      // The cloud leaves out what it does not know.
      friendlyName: v.optional(v.string()),
      routerSerialNumber: v.optional(v.string()),
      routerModelNumber: v.optional(v.string()),
      routerHardwareVersion: v.optional(v.string()),
    }),
  }),
  /** Whether its router is online, once somebody has asked */
  status: v.optional(oneOf<"online" | "offline">()),
});
export type NetworkAssociation = Infer<typeof NetworkAssociation>;

class AssociatedNetworkModel extends VantrelModel<NetworkAssociation> {
  override idAttribute = "networkAccountAssociation.network.networkId";
}

class AssociatedNetworksCollection extends VantrelCollection<AssociatedNetworkModel> {
  override model = AssociatedNetworkModel;
  override isCloud = true;
  override readonly getUrl = "/device-service/rest/accounts/self/networks";
  override schema = v.object({ networkAccountAssociations: lenientArray(NetworkAssociation) });
  override outputKey = "networkAccountAssociations";
  override cache = { id: "associatedNetworks" };
}

export const associatedNetworks = create(AssociatedNetworksCollection);
