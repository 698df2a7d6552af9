import * as v from "valibot";
import { oneOf } from "../../../../runtime/schema";
import { type ActionsOf, read, write } from "../../family";

export type DeviceMode = "Master" | "Slave" | "Unconfigured";

export const actions = {
  "/nodes/smartmode/GetDeviceMode": read({ mode: oneOf<DeviceMode>() }),
  /** 0: any role; 4: only a child; 8: only the parent. Older nodes do not know the action. */
  "/nodes/smartmode/GetModeLimitation": read({ modeLimitation: v.number() }),
  /** A change of mode can take the node two minutes. */
  "/nodes/smartmode/SetDeviceMode": write<{ mode: DeviceMode }>(),
};

declare module "../../actions" {
  interface VrexActions extends ActionsOf<typeof actions> {}
}
