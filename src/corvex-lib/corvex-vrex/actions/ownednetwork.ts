import * as v from "valibot";
import { type ActionsOf, read, takes } from "../family";

export const actions = {
  "/ownednetwork/IsOwnedNetwork": read({
    isOwnedNetwork: v.boolean(),
    ownedNetworkID: v.optional(v.string()),
  }),
  /** Without an owner there is no id. */
  "/ownednetwork/GetOwnedNetworkID": read({ ownedNetworkID: v.optional(v.string()) }),
  /** Joins the router to the account of the token. */
  "/ownednetwork/SetNetworkOwner": takes<{ ownerSessionToken: string; friendlyName?: string }>().gives({
    ownedNetworkID: v.optional(v.string()),
  }),
};

declare module "../actions" {
  interface VrexActions extends ActionsOf<typeof actions> {}
}
