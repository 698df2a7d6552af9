import * as v from "valibot";
import { type Infer, lenientArray, oneOf } from "../../../runtime/schema";
import { type ActionsOf, read, write } from "../family";
import type { RadioID } from "./wirelessap";

export const GuestRadio = v.object({
  /** The main radio that it belongs to */
  radioID: oneOf<RadioID>(),
  /** A single one may leave it to its network. */
  isEnabled: v.optional(v.boolean()),
  broadcastGuestSSID: v.optional(v.boolean()),
  guestSSID: v.string(),
  /** Where guests sign in on a page of the router */
  guestPassword: v.optional(v.string()),
  /** Where guests join with a Wi-Fi password */
  guestWPAPassphrase: v.optional(v.string()),
  canEnableRadio: v.optional(v.boolean()),
  unavailableReasons: v.optional(v.array(v.string())),
});
export type GuestRadio = Infer<typeof GuestRadio>;

export const GuestNetworkSettings = v.object({
  isGuestNetworkEnabled: v.boolean(),
  canEnableGuestNetwork: v.optional(v.boolean()),
  radios: v.array(GuestRadio),
  /** The guest limit and password rules exist only where guests sign in on a page of the router. */
  maxSimultaneousGuests: v.optional(v.number()),
  maxSimultaneousGuestsLimit: v.optional(v.number()),
  maxSimultaneousGuestsValues: v.optional(v.array(v.number())),
  guestPasswordRestrictions: v.optional(
    v.partial(v.object({ minLength: v.number(), maxLength: v.number() })),
  ),
});
export type GuestNetworkSettings = Infer<typeof GuestNetworkSettings>;

export interface SetGuestNetworkSettingsRequest {
  isGuestNetworkEnabled: boolean;
  radios: Omit<GuestRadio, "canEnableRadio" | "unavailableReasons">[];
  maxSimultaneousGuests?: number;
}

export const GuestClient = v.object({
  ipAddress: v.optional(v.string()),
  macAddress: v.string(),
  entryTime: v.optional(v.string()),
  expiryTime: v.optional(v.string()),
});
export type GuestClient = Infer<typeof GuestClient>;

export const actions = {
  "/guestnetwork/GetGuestNetworkSettings": read(GuestNetworkSettings),
  "/guestnetwork/SetGuestNetworkSettings": write<SetGuestNetworkSettingsRequest>(),
  "/guestnetwork/GetGuestNetworkClients": read({ clients: lenientArray(GuestClient) }),
};

declare module "../actions" {
  interface VrexActions extends ActionsOf<typeof actions> {}
}
