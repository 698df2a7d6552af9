import { associatedNetworks, type NetworkAssociation } from "../../../extensions/models/account/networks";

type Network = NetworkAssociation["networkAccountAssociation"]["network"];

/** The account's networks as the cloud lists them now. The machines report a failure themselves. */
export async function readAccountNetworks(): Promise<Network[]> {
  await associatedNetworks.fetch({ isQuiet: true });
  return associatedNetworks.map((model) => model.get("networkAccountAssociation.network"));
}
