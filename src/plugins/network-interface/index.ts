import { pluginOr } from "../shell";
import { webNetworkInterface } from "./web";

export type * from "./definitions";

export const networkInterface = pluginOr("NetworkInterfacePlugin", webNetworkInterface);
