declare module "../actions" {
  interface VrexActions {
    "/ownednetwork/IsOwnedNetwork": Action<Empty, { isOwnedNetwork: boolean; ownedNetworkID?: string }>;
    /** Without an owner there is no id. */
    "/ownednetwork/GetOwnedNetworkID": Action<Empty, { ownedNetworkID?: string }>;
    /** Joins the router to the account of the token. */
    "/ownednetwork/SetNetworkOwner": Action<
      { ownerSessionToken: string; friendlyName?: string },
      { ownedNetworkID: string }
    >;
  }
}

export {};
