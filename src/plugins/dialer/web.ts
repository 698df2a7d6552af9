/*
 * Opens a `tel:` address in the current window.
 */
import type { DialerPlugin } from "./definitions";

export const webDialer: DialerPlugin = {
  // "(030) 12-34" becomes "tel:0301234"; plus signs stay.
  dial: async (number) => void window.open(`tel:${number.replace(/[^\d+]/g, "")}`, "_self"),
};
