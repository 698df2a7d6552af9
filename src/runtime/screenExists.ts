import { declaredPaths, type ScreenPath } from "./screenPaths";

/** Whether this build has the screen. A row, tile, link or button whose screen is missing is not shown. */
export const screenExists = (path: ScreenPath): boolean => declaredPaths.has(path);
