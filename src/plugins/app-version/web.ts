/*
 * Supplies a fixed version text for when the shell reports none.
 */
import type { AppVersionPlugin } from "./definitions";

export const webAppVersion: AppVersionPlugin = { text: () => "1.2.3.123456" };
