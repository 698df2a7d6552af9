/*
 * Takes the locale name from the browser's own language setting.
 */
import type { GlobalizationPlugin } from "./definitions";

export const webGlobalization: GlobalizationPlugin = { getLocaleName: async () => navigator.language };
