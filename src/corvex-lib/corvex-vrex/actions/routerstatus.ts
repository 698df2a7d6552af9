import * as v from "valibot";
import { type ActionsOf, read, write } from "../family";

export const actions = {
  /** Seconds between two signs of life to the cloud */
  "/routerstatus/GetHeartbeatInterval": read({ heartbeatInterval: v.number() }),
  "/routerstatus/SetHeartbeatInterval": write<{ heartbeatInterval: number }>(),
};

declare module "../actions" {
  interface VrexActions extends ActionsOf<typeof actions> {}
}
