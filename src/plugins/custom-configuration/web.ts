/*
 * Knows no parameters, so `appGitCommitInfo` yields an empty text.
 */
import type { CustomConfigurationPlugin } from "./definitions";

export const webCustomConfiguration: CustomConfigurationPlugin = { getParameters: async () => ({}) };
