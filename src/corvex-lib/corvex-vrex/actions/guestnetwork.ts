import type { RadioID } from "./wirelessap";

export interface GuestRadio {
  /** The main radio that it belongs to */
  radioID: RadioID;
  isEnabled: boolean;
  broadcastGuestSSID: boolean;
  guestSSID: string;
  /** Where guests sign in on a page of the router */
  guestPassword?: string;
  /** Where guests join with a Wi-Fi password */
  guestWPAPassphrase?: string;
  canEnableRadio: boolean;
  unavailableReasons?: string[];
}

export interface GuestNetworkSettings {
  isGuestNetworkEnabled: boolean;
  canEnableGuestNetwork: boolean;
  radios: GuestRadio[];
  /** The guest limit and password rules exist only where guests sign in on a page of the router. */
  maxSimultaneousGuests?: number;
  maxSimultaneousGuestsLimit?: number;
  maxSimultaneousGuestsValues?: number[];
  guestPasswordRestrictions?: { minLength: number; maxLength: number };
}

export interface SetGuestNetworkSettingsRequest {
  isGuestNetworkEnabled: boolean;
  radios: Omit<GuestRadio, "canEnableRadio" | "unavailableReasons">[];
  maxSimultaneousGuests?: number;
}

export interface GuestClient {
  ipAddress: string;
  macAddress: string;
  entryTime: string;
  expiryTime: string;
}

declare module "../actions" {
  interface VrexActions {
    "/guestnetwork/GetGuestNetworkSettings": Action<Empty, GuestNetworkSettings>;
    "/guestnetwork/SetGuestNetworkSettings": Action<SetGuestNetworkSettingsRequest, Empty>;
    "/guestnetwork/GetGuestNetworkClients": Action<Empty, { clients: GuestClient[] }>;
  }
}
