import { pluginOr } from "../shell";
import { webDisplayCutout } from "./web";

export type * from "./definitions";

export const displayCutout = pluginOr("DisplayCutoutPlugin", webDisplayCutout);
