/*
 * Reports no cutout and zero pixels to keep free.
 */
import type { DisplayCutoutPlugin } from "./definitions";

export const webDisplayCutout: DisplayCutoutPlugin = {
  hasCutout: async () => false,
  getCutoutInfo: async () => ({ top: 0 }),
};
