import { pluginOr } from "../shell";
import { webAppExit } from "./web";

export type * from "./definitions";

export const appExit = pluginOr("AppExitPlugin", webAppExit);
