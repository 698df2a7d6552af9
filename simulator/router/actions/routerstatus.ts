/*
 * Answers with the stored heartbeat interval and replaces it with the requested one.
 */
import type { Family } from "../call";

export const routerstatus: Family = {
  "/routerstatus/GetHeartbeatInterval": ({ settings }) => ({ heartbeatInterval: settings.heartbeatInterval }),
  "/routerstatus/SetHeartbeatInterval": ({ settings }, { heartbeatInterval }) => {
    settings.heartbeatInterval = heartbeatInterval;
  },
};
