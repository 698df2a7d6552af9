declare module "../actions" {
  interface VrexActions {
    /** Seconds between two signs of life to the cloud */
    "/routerstatus/GetHeartbeatInterval": Action<Empty, { heartbeatInterval: number }>;
    "/routerstatus/SetHeartbeatInterval": Action<{ heartbeatInterval: number }, Empty>;
  }
}

export {};
