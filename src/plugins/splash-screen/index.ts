import { pluginOr } from "../shell";
import { webSplashScreen } from "./web";

export type * from "./definitions";

export const splashScreen = pluginOr("SplashScreenPlugin", webSplashScreen);
