import type { GuestClient } from "../../../corvex-lib/corvex-vrex/actions/guestnetwork";
import { create } from "../../../runtime/create";
import { VantrelCollection } from "../vantrelCollection";
import { VantrelModel } from "../vantrelModel";

class AuthorizedClient extends VantrelModel<GuestClient> {
  override idAttribute = "macAddress";
  override defaults = (): GuestClient => ({
    ipAddress: "0.0.0.0",
    macAddress: "00:00:00:00:00:00",
    entryTime: "",
    expiryTime: "",
  });
}

/** The guests that are connected now */
class NetworkClients extends VantrelCollection<AuthorizedClient> {
  override readonly getUrl = "/guestnetwork/GetGuestNetworkClients";
  override outputKey = "clients";
  override model = AuthorizedClient;
}

export const clientCollection = create(NetworkClients);
