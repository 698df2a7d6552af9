import type { AppExitPlugin } from "./definitions";

/** A browser's page cannot be left by itself. */
export const webAppExit: AppExitPlugin = { exitApp: async () => {} };
