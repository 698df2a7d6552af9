/*
 * Stands in where no splash screen plugin answers: hiding resolves without doing anything.
 */
import type { SplashScreenPlugin } from "./definitions";

export const webSplashScreen: SplashScreenPlugin = { hide: async () => {} };
