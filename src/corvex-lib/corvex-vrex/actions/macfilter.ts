export interface SetMacFilterRequest {
  macFilterMode: "Disabled" | "Allow" | "Deny";
  macAddresses: string[];
}

export interface MacFilterSettings extends SetMacFilterRequest {
  maxMACAddresses: number;
}

declare module "../actions" {
  interface VrexActions {
    /** In a transaction always the first member: elsewhere the router deadlocks. */
    "/macfilter/GetMACFilterSettings": Action<Empty, MacFilterSettings>;
    "/macfilter/SetMACFilterSettings": Action<SetMacFilterRequest, Empty>;
  }
}
