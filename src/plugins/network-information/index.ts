import { pluginOr } from "../shell";
import { webNetworkInformation } from "./web";

export type * from "./definitions";

export const networkInformation = pluginOr("NetworkInformationPlugin", webNetworkInformation);
