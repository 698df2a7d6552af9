import { oneOf } from "../../../../runtime/schema";
import { type ActionsOf, read, write } from "../../family";

export type DeviceMode = "Master" | "Slave" | "Unconfigured";

export const actions = {
  "/nodes/smartmode/GetDeviceMode": read({ mode: oneOf<DeviceMode>() }),
  /** A change of mode can take the node two minutes. */
  "/nodes/smartmode/SetDeviceMode": write<{ mode: DeviceMode }>(),
};

declare module "../../actions" {
  interface VrexActions extends ActionsOf<typeof actions> {}
}
