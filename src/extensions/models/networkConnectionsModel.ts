import type { NetworkConnection } from "../../corvex-lib/corvex-vrex/actions/networkconnections";
import { create } from "../../runtime/create";
import { shareModels } from "./registry";
import { VantrelCollection } from "./vantrelCollection";
import { VantrelModel } from "./vantrelModel";

interface Connection {
  macAddress: string;
  negotiatedMbps: number | "";
  /** Empty for a device on a cable */
  wireless: Partial<NonNullable<NetworkConnection["wireless"]>>;
}

class ConnectionModel extends VantrelModel<Connection> {
  override idAttribute = "macAddress";
  override defaults = (): Connection => ({ macAddress: "", negotiatedMbps: "", wireless: {} });
}

/** The devices that are connected to the router now. */
class NetworkConnections extends VantrelCollection<ConnectionModel> {
  override readonly getUrl = "/networkconnections/GetNetworkConnections";
  override outputKey = "connections";
  override model = ConnectionModel;
}

/** Whether a node reaches the internet. Only routers with the node setup service know. */
class InternetConnectionStatus extends VantrelModel<{ connectionStatus: string }> {
  override readonly getCommand = "/nodes/setup/GetInternetConnectionStatus";
  override defaults = () => ({ connectionStatus: "" });
}

export const getNetworkConnectionsCollection = create(NetworkConnections);
const getInternetConnectionStatus = create(InternetConnectionStatus);

const group = { getNetworkConnectionsCollection, getInternetConnectionStatus };

declare module "./registry" {
  interface SharedModels {
    networkConnections: typeof group;
  }
}

shareModels("networkConnections", group);
