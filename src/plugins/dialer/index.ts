import { pluginOr } from "../shell";
import { webDialer } from "./web";

export type * from "./definitions";

export const dialer = pluginOr("DialerPlugin", webDialer);
