import { pluginOr } from "../shell";
import { webGlobalization } from "./web";

export type * from "./definitions";

export const globalization = pluginOr("GlobalizationPlugin", webGlobalization);
