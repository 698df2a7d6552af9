import { create } from "../../../runtime/create";
import { VantrelCollection } from "../vantrelCollection";
import { VantrelModel } from "../vantrelModel";

/** A network of the account, as the cloud lists it */
export interface NetworkAssociation {
  networkAccountAssociation: {
    network: {
      networkId: string;
      friendlyName: string;
      routerSerialNumber: string;
      routerModelNumber: string;
      routerHardwareVersion: string;
    };
  };
  /** Whether its router is online, once somebody has asked */
  status?: "online" | "offline";
}

class AssociatedNetworkModel extends VantrelModel<NetworkAssociation> {
  override idAttribute = "networkAccountAssociation.network.networkId";
}

class AssociatedNetworksCollection extends VantrelCollection<AssociatedNetworkModel> {
  override model = AssociatedNetworkModel;
  override isCloud = true;
  override readonly getUrl = "/device-service/rest/accounts/self/networks";
  override outputKey = "networkAccountAssociations";
  override cache = { id: "associatedNetworks" };
}

export const associatedNetworks = create(AssociatedNetworksCollection);
