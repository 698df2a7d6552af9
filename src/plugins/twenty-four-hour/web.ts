/*
 * Answers false, meaning a twelve-hour clock, when the plugin cannot say.
 */
import type { TwentyFourHourPlugin } from "./definitions";

export const webTwentyFourHour: TwentyFourHourPlugin = { is24Hour: async () => false };
